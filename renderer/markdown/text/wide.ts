/** Chinese, Japanese and Korean letters, and the punctuation that is as wide as they are. */
export const WIDE = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\u3000-\u303f\uff00-\uffef]/u
