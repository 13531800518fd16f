/**
 * Calls a text Chinese at a single character of the range, otherwise English.
 */
export const languageOf = (text: string) => (/[\u4e00-\u9fff]/.test(text) ? 'zh' : 'en')
