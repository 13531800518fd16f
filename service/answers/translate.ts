/** Sentences that it can really translate; the examples of the translation capability. */
const KNOWN: [zh: string, en: string][] = [
  ['春眠不觉晓，处处闻啼鸟。', 'Sleeping in spring I missed the break of day; birdsong is everywhere.'],
  ['请在周五之前把修改后的合同发给我。', 'Please send me the revised contract by Friday.'],
  ['这家小店的面条是手工做的。', 'The noodles in this little shop are made by hand.'],
]

/**
 * A given language decides: "zh-CN" leads to Chinese, "en" to English. Without one, a text with
 * any Chinese character goes to English and all others to Chinese.
 */
export function translate(text: string, language: string): string {
  const toChinese = language ? /^(zh|cn)/i.test(language) : !/[\u4e00-\u9fff]/.test(text)
  // A sentence counts in either language and anywhere in the text; what surrounds it isn't
  // returned.
  const pair = KNOWN.find((sentences) => sentences.some((sentence) => text.includes(sentence)))
  if (pair) return toChinese ? pair[0] : pair[1]
  return toChinese
    ? `（本地服务只会翻译几句例句，原文如下）\n\n${text}`
    : `(The local service translates a few sample sentences only. The original:)\n\n${text}`
}
