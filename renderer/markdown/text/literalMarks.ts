/** Where stars, lines and tildes aren't markup. They are written as "‹*›" here, between what stands beside them. */

/** Below tables of figures: "*p<0.05", "**表示在5%水平上显著". */
const LEGEND = /›(?:为?\s?p\s?[<＜]|\s?(?:分别)?(?:表示|代表)\s?在?\s?[p\d])/i

/** There they may stand for themselves. What is said of three stars holds for more. */
const UNCLEAR: Record<string, RegExp[]> = {
  '*': [
    /[a-zα-ω\d²³)）]‹\*›[a-zα-ω\d(（]/i, // "a*b", "2*(a+b)"
    /[A-Z\d]‹\*›\p{Script=Han}/u, // "A*算法", "5*酒店"
    /[=＝][^，。；：\n的是]*[\p{L}%)）]‹\*›[\p{L}\d(（]/u, // "面积=长*宽"
    /[\p{L})）]‹\*›[\p{L}\d*]*[\p{L}\d]\s?[=＝]/u, // "长*宽=面积"
    LEGEND,
  ],
  '**': [
    /(?:\d|(?:[-+*.][^()]{1,4}|\([a-z])\)|（\D）|(?<![a-z])[a-z])‹\*\*›(?:[-−=\d(]|[a-z](?![a-z]))/i, // "2**10", "(1+r)**n"
    /\d‹\*\*›[(（][t=-]*\d|‹\*\*›kwargs\b/, // "0.35**（2.1）"
    LEGEND,
  ],
  '***': [
    /\d‹\*+›[\d(（]|-‹\*+›-|[\p{L}：]‹\*+›\d{4}(?!\s?年)/u, // "138****5678", "0.35***（t=4.2）", "尾号***1234"
    /(?<![a-z*])[a-z]{1,4}‹\*{3}›/i, // "f***"
    LEGEND,
  ],
  '~~': [/\d‹~~›\d/], // "5~~10"
}

const BEGINS_NOTHING = [
  /›(?:$|[\s，。、；：？）】》」』”’]|[,;:)\]}](?:\s|$))/,
  /[.\]]‹\*›|‹\*›\.|\w‹\*›["=]|\(‹\*›\)/, // "[a-z]*", "192.168.*", "*.ts", "P*=10", "COUNT(*)"
  /(?:^|[\s/])‹\*›\/|\/‹\*\*›\/|›\/\*(?!\*)/, // "*/5 * * * *", "src/**/*.ts"
  /[\p{L}\p{N}\])}+.=/\\$%&#@^~]‹_/u, // "a_b", "$a_$b"
  /‹_{4,}›|(?<![a-z])‹___›(?![a-z])/i, // a gap to fill in
  // "__init__", "__add__(a, b)"
  /‹__›(?:init|main|name|file|doc|dict|str|repr|len|iter|next|call|new|del|eq|hash|enter|exit|getitem|setitem|getattr|setattr|all|slots|class|version|import|proto|FILE|LINE|DIR|FUNCTION|CLASS|METHOD|DATE|TIME|[a-z]\w*(?=__[.([]))__/,
]

const ENDS_NOTHING = [
  /(?:^|(?<!：)\s|[（【《「『“‘([{])‹/, // but "**标题： **内容"
  /[、，]‹\*›|‹\*›\d/, // "*注：本表截至6月，*号表示估计值", "鸡蛋*2"
  /\/‹\*+›\/|=‹\*›[a-z]/, // "/home/*/logs", "t=*a"
  /_›[\p{L}\p{N}]/u,
]

/** Phrases, between "‹" and "›", that are rather part of a calculation or a list. */
const ODD = [
  /^\p{Script=Han}‹\p{Script=Han}›[\p{Script=Han}\d]$/u, // "长*宽*高"
  /^[\p{L}\p{N})）]‹(?=.*[\p{L}\p{N})）]›[\p{L}\p{N}]$).*[、，；。：,;]/su, // "张*明、李*华"
  /^\p{L}‹\p{L}\**[、，；]/u, // "张*明、李*"
]

const NEVER = -Infinity

/** What marks at this place are worth as a beginning and as an end: 1 if they are clearly markup. */
export function worthAt(text: string, at: number, marks: string): [begins: number, ends: number] {
  const end = at + marks.length
  const place = `${text.slice(0, at).slice(-20)}‹${marks}›${text.slice(end, end + 30)}`
  const isOneOf = (places: RegExp[]): boolean => places.some((pattern) => pattern.test(place))
  const worth = isOneOf(UNCLEAR[marks.slice(0, 3)] ?? []) ? 0 : 1
  return [isOneOf(BEGINS_NOTHING) ? NEVER : worth, isOneOf(ENDS_NOTHING) ? NEVER : worth]
}

/** How many things are odd about a phrase, which comes with the signs beside its marks. */
export const countOddities = (before = '', phrase: string, after = ''): number =>
  ODD.filter((pattern) => pattern.test(`${before}‹${phrase}›${after}`)).length
