/** Characters of a question, wherever it is typed. */
export const COMPOSER_MAX_LENGTH = 7000
