/** What stars, lines and tildes are worth as markup, by what stands beside them. */

const NEVER = -Infinity
/** They set words apart only with a partner that is clearly markup. */
const MAYBE = 0
/** Markup, unless another partner is clearly meant. */
const LIKELY = 0.75
const YES = 1

/** Words that programs write between two lines on either side. */
const NAMES =
  'init|main|name|file|doc|dict|str|repr|len|iter|next|call|new|del|eq|hash|enter|exit|getitem|setitem|getattr|setattr|all|' +
  'slots|class|version|import|proto|dirname|filename|pycache|FILE|LINE|DIR|FUNCTION|CLASS|METHOD|DATE|TIME'

/** A bold word with the blank that belongs behind its marks: "**重点 ", "**120 分钟 ", but not "**先生 与 " or "**年 **月 " */
const EARLY_BLANK = String.raw`(?<!\*)\*\*(?![年月日时分]\s\*\*[年月日时分])(?:[^\p{L}\s*]+ )?[\p{L}\p{N}、:]+\s`

/**
 * Places where marks may stand for themselves, and what they are worth there as a beginning and as an end. In the patterns
 * the marks stand between "‹" and "›": /\d‹\*›\d/ is a star between two digits, and "‹›" means any marks. Where several
 * patterns fit, the least holds.
 */
const PLACES: [place: RegExp, begins: number, ends: number][] = [
  // blanks and punctuation
  [/‹›(?:$|[\s，。、；：？）】》」』”’]|[,;:)\]}](?:\s|$))/, NEVER, YES],
  [new RegExp(`(?:^|(?<!：)\\s|[（【《「『“‘([{])(?<!${EARLY_BLANK})‹›`, 'u'), YES, NEVER], // but "**标题： **内容"
  [new RegExp(`${EARLY_BLANK}‹\\*\\*›`, 'u'), YES, LIKELY], // "**重点 **内容"
  [/[、，；]‹\*(?:\*\*)?›/, YES, NEVER], // "*注：本表截至6月，*号表示估计值"

  // calculations and amounts
  [/[a-zα-ω\p{N}%)）]‹\*›[-\p{L}\p{N}(（]/iu, MAYBE, MAYBE], // "a*b", "2*(a+b)", "A*算法", "长60cm*宽75cm", "200%*天数"
  [/[=＝]\s?[^，。；：\s]{0,20}[\p{L}%]‹\*›[\p{L}\d(（]/u, MAYBE, MAYBE], // "面积=长*宽"
  [/[\p{L})）]‹\*›[\p{L}\d*]{0,20}[\p{L}\d]\s?[=＝]/u, MAYBE, MAYBE], // "长*宽=面积"
  [/\p{L}‹\*›[\p{L}*]{1,20}[/÷]\d/u, MAYBE, MAYBE], // "本金*年利率*天数/365"
  [/‹\*›\d/, YES, NEVER], // "鸡蛋*2"
  [/(?:\d|[-+*/.][^()（）]{1,4}[)）]|[(（]\D[)）]|\b[a-z])‹\*\*›(?:[-−=\d(]|[a-z]\b)/i, MAYBE, MAYBE], // "2**10", "(1+r)**n"
  [/\d‹~~›\d/, MAYBE, MAYBE], // "5~~10"

  // hidden figures and letters
  [/‹\*{6,}›/, NEVER, NEVER], // "110************123"
  [/[-\d\s(（]‹\*{4,}›\d{4}\b/, NEVER, NEVER], // "138****5678", "（****5678）"
  [/(?<!\*\*[\d.:]*)\d‹\*{3,}›\d/, NEVER, NEVER], // "2024****15", but "**2024****5月**"
  [/\d‹\*{3}›\d/, NEVER, YES], // "**12***5=60"
  [/[\p{L}：]‹\*{3,}›\d/u, MAYBE, MAYBE], // "尾号***1234", but "**技术分***60%"
  [/-‹\*+›-/, NEVER, NEVER], // "***-**-6789"
  [/\b[a-z]{1,4}‹\*{3}›/i, MAYBE, MAYBE], // "zh***@mail.test"

  // remarks and legends
  [/\.\d{1,4}‹\*{3}›/, NEVER, MAYBE], // "系数为0.35***和0.21**"
  [/\d‹\*+›\s?[(（](?:[a-z]{1,2}\s?[=<]|-?\d)/i, MAYBE, MAYBE], // "0.35**（t=4.2）"
  [/‹\*+›(?:为?\s?p\s?[^\p{L}\p{N}\p{P}\s]|表示在?\s?[p\d])/iu, MAYBE, MAYBE], // "*p<0.05", "**表示在5%水平上显著"
  [/‹\*+›(?:[的号]|表示|代表)/, MAYBE, YES], // "带*号的是选修课，带**号的是必修课"

  // folders, search patterns, code
  [/\/‹\*+›(?:\/|\.[a-z])/, NEVER, NEVER], // "/home/*/logs", "src/*.ts", but "**src/**"
  [/[.\]]‹\*›/, NEVER, YES], // "192.168.*", "[a-z]*"
  [/‹\*›\./, NEVER, YES], // "*.ts"
  [/\(‹\*›\)/, NEVER, NEVER], // "COUNT(*)"
  [/‹\*\*›kwargs\b/, MAYBE, MAYBE],

  // names with lines, and gaps to fill in
  [/[\p{L}\p{N}\])}+.=/\\$%&#@^~]‹_+›/u, NEVER, YES], // "a_b", "$a_$b"
  [/‹_+›[\p{L}\p{N}/]/u, YES, NEVER], // "__年__月"
  [new RegExp(`‹__›(?:${NAMES}|[a-z]\\w{0,30}(?=__(?:[([/]|\\.[a-z])))__`), NEVER, YES], // "__init__", "__add__(a, b)"
  [/‹_{4,}›/, NEVER, NEVER],
]

/** What stands beside the marks is looked at in its place: to search a piece of the text would take several times as long. */
const places = PLACES.map(([{ source, flags }, begins, ends]) => {
  const [before, marks, after] = source.split(/[‹›]/)
  return {
    marks: new RegExp(`^(?:${marks || '.*'})$`),
    before: new RegExp(`(?<=${before})`, `${flags}y`),
    after: new RegExp(`(?=${after})`, `${flags}y`),
    begins,
    ends,
  }
})

function isAt(pattern: RegExp, text: string, at: number): boolean {
  pattern.lastIndex = at
  return pattern.test(text)
}

/** What the marks at this place are worth as a beginning and as an end. */
export function worthAt(text: string, at: number, marks: string): [begins: number, ends: number] {
  const worth: [number, number] = [YES, YES]
  for (const place of places) {
    if (place.begins >= worth[0] && place.ends >= worth[1]) continue
    if (!place.marks.test(marks) || !isAt(place.after, text, at + marks.length) || !isAt(place.before, text, at))
      continue
    worth[0] = Math.min(worth[0], place.begins)
    worth[1] = Math.min(worth[1], place.ends)
  }
  return worth
}

/** Words between two single stars, in "‹›", that are part of a calculation or a list. */
const NO_PHRASES = [
  /^\p{Script=Han}‹\p{Script=Han}›[\p{Script=Han}\d]$/u, // "长*宽*高"
  /^[\p{L}\p{N})）]‹(?=.*[\p{L}\p{N})）]›[\p{L}\p{N}]$).*[、，；。：,;]/su, // "张*明、李*华"
  /^\p{L}‹\p{L}\**[、，；]/u, // "张*明、李*"
  /^\d‹\d.*[\p{L}\d]›[\p{L}\d]$|^[\p{L}\d]‹.*\d›\d$/su, // "3*4表示长*宽"
]

/** @param phrase comes with the signs beside its stars */
export const isNoPhrase = (before = '', phrase: string, after = ''): boolean =>
  NO_PHRASES.some((pattern) => pattern.test(`${before}‹${phrase}›${after}`))
