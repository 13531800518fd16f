/** Stars, lines and tildes that a text needs for themselves: they calculate, hide figures, leave a gap, stand in names. */

export interface MarkRun {
  /** All of one kind that stand side by side, such as "**". */
  marks: string
  /** The text on either side, up to the next run; a line end where there is none. */
  before: string
  after: string
}

type Sides = readonly [before: RegExp, after: RegExp]

const PRODUCT: Sides = [/[a-z\d]$/i, /^[a-z\d]/i]
const BRACKETED_PRODUCT: Sides = [/[a-z\d)）]$/i, /^[a-z\d(（]/i]
const WORDS_PRODUCT: Sides = [/[\p{L}\p{N})）]$/u, /^[\p{L}\p{N}(（]/u]
/** Words that no factor ends with or begins with: "其中*F*为合力", "请*务必*在周五前提交" */
const BEFORE_EMPHASIS = /(?:(?<![之总目行])[的了是为和在请把被将叫从与或及很更最也]|其中|这里|使用|一[个种门])$/
const AFTER_EMPHASIS = /^(?:[的了是为和与于]|表示|代表|属于)/
/** A foreign name among Chinese words, "参见*Nature*杂志", but not in "总价=单价*qty*折扣" */
const FOREIGN: Sides = [/(?<![=+/×÷(（]\s?\p{Script=Han}*)\p{Script=Han}$/u, /^[a-zα-ω][\wα-ω .'-]*$/i]
/** "质量*g*高度=" */
const FACTOR_AHEAD = /^\p{Script=Han}+\s?[=+/×÷]/u
const FIGURES: Sides = [/\d$/, /^\d/]
/** Between figures, brackets and single letters. */
const POWER: Sides = [/(?:[\d)）\]]|(?<![a-z])[a-z])$/i, /^(?:[-−=]?(?:\d|$)|[(（]|[a-z](?![a-z]))/i]
/** Wide brackets hold remarks, unless they calculate: "价格（含税）**199**元", "方法1**（推荐）**" */
const REMARK_BEFORE = /(?:^|（)[^（+*×÷−-]*）$/
const REMARK_BEHIND = /^（[^）+*×÷−-]*(?:）|$)/

/** "(1)**C**": a point's number, not a factor */
const POINT = /(?:^|[^a-z\d])\(\d{1,3}\)$/i

/** "src/*", "dist/**.js", "192.168.*" */
const IN_FOLDER: Sides = [/(?:\/|\d\.)$/, /^[\s/.,;:，。、；：)）]/]
/** "**", "*" and a slash: all folders, each fifth minute */
const ABOVE_FOLDER: Sides = [/[\s/]$/, /^\//]
/** "*.ts", "*.*" */
const FILE_TYPE: Sides = [/(?:)/, /^\.(?:[a-z\d{]|$)/]
/** ".*" and "[a-z]*" of a search pattern */
const REPEATED: Sides = [/(?:(?<!\d)\.|\])$/, /(?:)/]
/** "*p<0.05", below tables of figures */
const SIGNIFICANCE = /^p\s*[<=＜]/i
/** "*args" and "**kwargs" of a function */
const ARGUMENTS = /^(?:kw)?args\b/
/** "[A-Z]+_[0-9]", "$a_$b" */
const IN_NAME = /[\])}+.=/\\$%&#@^~]$/
/** "***2024年***", but not "尾号***1234的卡" */
const MEASURE = /^[\d.,]+(?:$|[年月日天个次元万亿%])/
/** "A*算法", "5*酒店" */
const RATING: Sides = [/[A-Z\d]$/, /^\p{Script=Han}/u]
/** "鸡蛋*2、牛奶*1箱" */
const AMOUNT: Sides = [/\p{L}$/u, /^\d{1,3}\p{L}?[、，,；;\s]+[\p{L}\d]+$/u]
/** "张*明、李*华" */
const HIDDEN_NAME: Sides = [/\p{L}$/u, /^\p{L}{1,2}[、，,；;\s]+\p{L}{1,2}$/u]

/** Words that programs write between two lines on either side, as "__init__". */
const NAME =
  /^(?:init|main|name|file|doc|dict|str|repr|len|iter|next|call|new|del|eq|hash|enter|exit|getitem|setitem|getattr|setattr|all|slots|class|version|import|proto|FILE|LINE|DIR|FUNCTION|CLASS|METHOD|DATE|TIME)$/

const isName = ({ after }: MarkRun, next: MarkRun | undefined): boolean =>
  next?.marks === '__' && (NAME.test(after) || (/^[a-z]\w*$/.test(after) && /^[.([]/.test(next.after)))

const isBetween = ([left, right]: Sides, { before, after }: MarkRun): boolean => left.test(before) && right.test(after)

/** What holds such signs in any text: formulas, addresses, tags, "6/30", "A/B", "C++". */
const ELSEWHERE = /\$[^$]*\$|https?:[^\s)）]+|<[^<>]{0,99}>|[a-z\d](?:[+/](?=[a-z\d]|$)|\+\+)/gi
/** Whether a text calculates: only there a star between Chinese words multiplies. */
export const isCalculation = (text: string): boolean => /[=+/＝＋÷]/.test(text.replace(ELSEWHERE, ''))

/**
 * How a run is meant. `text` is never markup, `calculation` only if the marks around it need a partner, and what `closes`
 * never begins anything.
 */
export function meaningOf(
  run: MarkRun,
  next: MarkRun | undefined,
  calculates: boolean,
): 'markup' | 'text' | 'calculation' | 'closes' {
  const { marks, before, after } = run
  const isOneOf = (...places: Sides[]): boolean => places.some((sides) => isBetween(sides, run))
  if (marks === '_') return IN_NAME.test(before) ? 'closes' : 'markup'
  if (SIGNIFICANCE.test(after) || ARGUMENTS.test(after)) return 'text'
  if (marks === '__') return isName(run, next) ? 'text' : 'markup'
  // a gap to fill in, unless foreign words stand right inside
  if (marks.startsWith('_'))
    return marks.length === 3 && /[a-z]$/i.test(before) !== /^[a-z]/i.test(after) ? 'markup' : 'text'
  if (marks === '~~') return isOneOf(FIGURES) ? 'closes' : 'markup'
  if (marks === '*') {
    if (isOneOf(PRODUCT, ABOVE_FOLDER)) return 'text'
    if (isOneOf(BRACKETED_PRODUCT) && !REMARK_BEFORE.test(before)) return 'calculation'
    if (calculates && isOneOf(WORDS_PRODUCT)) {
      if (AFTER_EMPHASIS.test(after)) return 'closes'
      const endsNext =
        next?.marks === '*' && (AFTER_EMPHASIS.test(next.after) || (isOneOf(FOREIGN) && !FACTOR_AHEAD.test(next.after)))
      return BEFORE_EMPHASIS.test(before) || endsNext ? 'markup' : 'calculation'
    }
    return isOneOf(IN_FOLDER, FILE_TYPE, REPEATED, RATING, AMOUNT, HIDDEN_NAME) ? 'closes' : 'markup'
  }
  if (marks === '**') {
    if (isOneOf(FIGURES) || (isOneOf(ABOVE_FOLDER) && after === '/' && next?.marks === '*')) return 'text'
    if (isOneOf(IN_FOLDER)) return 'closes'
    return isOneOf(POWER) && !POINT.test(before) && !REMARK_BEFORE.test(before) && !REMARK_BEHIND.test(after)
      ? 'calculation'
      : 'markup'
  }
  // a number that is partly hidden
  return /\d$/.test(before) || (/^\d/.test(after) && !MEASURE.test(after)) ? 'closes' : 'markup'
}
