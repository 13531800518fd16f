/** Writes formulas in the words of the engine, and finds those that it would work out to a wrong figure without a word. */

/** How many values a part of a formula has. Where the engine is right about one of these, it is about those before, too. */
const [ONE, CELLS, LIST, MANY] = [0, 1, 2, 3]
/** Worked out from many: some are FALSE in place of a value, or all say whether something is true. */
const [GAPS, TRUTHS] = [4, 5]

/** How far the engine is right, argument by argument; the last figure stands for all that follow. Other functions want one value each. */
const TAKES: Record<string, string> = {
  '0': 'ADDRESS INDIRECT',
  '01': 'NPV',
  '001': 'AGGREGATE TEXTJOIN',
  '002': 'NETWORKDAYS WORKDAY',
  '0002': 'NETWORKDAYS.INTL SERIESSUM WORKDAY.INTL',
  '010': 'RANK RANK.AVG RANK.EQ',
  '011': 'FORECAST FORECAST.LINEAR SUBTOTAL',
  '0110': 'XLOOKUP',
  '02': 'CHOOSE',
  '022': 'LOOKUP XNPV',
  '0300': 'HLOOKUP VLOOKUP',
  '050': 'MATCH XMATCH',
  '1': `AREAS AVERAGEA CHITEST CHISQ.TEST COLUMNS CONCAT COUNT COUNTBLANK COVAR COVARIANCE.P COVARIANCE.S F.TEST FTEST GCD GROWTH
    INTERCEPT LCM LINEST LOGEST MAXA MDETERM MINA MODE MODE.MULT MODE.SNGL MULTINOMIAL PEARSON PRODUCT ROWS RSQ STDEVA STDEVPA
    STEYX TREND VARA VARPA XOR`,
  '20': 'IRR',
  '10': 'COUNTIF MIRR OFFSET PERCENTRANK PERCENTRANK.EXC PERCENTRANK.INC SORT TRIMMEAN UNIQUE Z.TEST ZTEST',
  '101': 'AVERAGEIF DAVERAGE DCOUNT DCOUNTA DGET DMAX DMIN DPRODUCT DSTDEV DSTDEVP DSUM DVAR DVARP',
  '110': 'PROB T.TEST TTEST',
  '220': 'XIRR',
  '131': 'SUMIF',
  '150': 'FILTER',
  ['10'.repeat(127)]: 'COUNTIFS',
  [`1${'10'.repeat(127)}`]: 'AVERAGEIFS MAXIFS MINIFS SUMIFS',
  '3': `AVEDEV AVERAGE CORREL COUNTA DATE DEVSQ FREQUENCY GEOMEAN HARMEAN IFERROR KURT MEDIAN MMULT SKEW SLOPE SUMSQ SUMX2MY2
    SUMX2PY2 SUMXMY2 TRANSPOSE`,
  '30': `ABS ATAN COS DAY EVEN EXP FACT INDEX INT LEFT LN LOG10 LOWER MID MONTH ODD PERCENTILE PERCENTILE.EXC PERCENTILE.INC QUARTILE
    QUARTILE.EXC QUARTILE.INC RIGHT SIGN SIN SQRT TAN TEXT UPPER WEEKDAY YEAR`,
  '4': 'MAX MIN STDEV STDEV.P STDEV.S STDEVP SUM SUMPRODUCT VAR VAR.P VAR.S VARP',
  '40': 'LARGE SMALL',
  '5': 'AND IF OR',
}
const takes = new Map(Object.entries(TAKES).flatMap(([most, names]) => names.split(/\s+/).map((name) => [name, most])))

const ALWAYS_MANY = /^(?:FILTER|FREQUENCY|GROWTH|LINEST|LOGEST|MMULT|MODE\.MULT|SORT|TRANSPOSE|TREND|UNIQUE)$/
/** Of many values they make as many. */
const ONE_BY_ONE =
  /^(?:ABS|ATAN|COS|DATE|DAY|EVEN|EXP|FACT|IFERROR|INT|LEFT|LN|LOG10|LOWER|MID|MONTH|ODD|RIGHT|SIGN|SIN|SQRT|TAN|TEXT|UPPER|WEEKDAY|YEAR)$/
/** Chinese letters count as two there, which the engine doesn't know; and it has a sheet more than the file. */
const MISTAKEN = /^(?:(?:LEN|LEFT|RIGHT|MID|FIND|SEARCH|REPLACE)B|SHEETS)$/

/** Texts, sheets, lists, areas, cells, errors, numbers, words and functions, signs. */
const TOKEN =
  /(?:"[^"]*")+|(?:'[^']*')+!?|\{(?:[^"}]|"[^"]*")*\}?|\$?(?:[a-z]{1,3}\$?\d+:\$?[a-z]{1,3}\$?\d+|[a-z]{1,3}:\$?[a-z]{1,3}|\d+:\$?\d+|[a-z]{1,3}\$?\d+)(?![\p{L}\p{N}_.(!])|#[a-z\d/]+[!?]?|[\d.]+(?:e[+-]?\d+)?|[\p{L}_\\][\p{L}\p{N}_.\\]*[(!]?|--|[<>=]+|\s+|[^]/giu
const PLACE = /^\$?(?:[a-z]{1,3}\$?\d+(?:$|:)|[a-z]{1,3}:|\d+:)/i
/** Offices take no longer ones. */
const MOST_SIGNS = 8192

/** Where a formula stands, and what its words mean there. */
export interface Surroundings {
  /** As it is written before a cell: "'Half a year'!" */
  sheet: string
  /** Both begin with 1. */
  row: number
  column: number
  /** By names in small letters. */
  names: ReadonlyMap<string, string>
  /** Whether the engine has this function. */
  knows: (name: string) => boolean
  /** Writes a value in a format, and says in which cell. */
  writeText: (value: string, format: string) => string
}

/** As far as it has been read. */
interface Argument {
  kind: number
  /** Of its last value; undefined behind a sign. */
  last: number | undefined
  isNegative: boolean
  isWorkedOut: boolean
  isCompared: boolean
}
const newArgument = (): Argument => ({
  kind: ONE,
  last: undefined,
  isNegative: false,
  isWorkedOut: false,
  isCompared: false,
})

/** What stands between two brackets. */
interface Inside {
  /** The function before them. */
  name: string
  /** Where it is among what was written, and where each argument begins. */
  from: number
  starts: number[]
  kinds: number[]
  argument: Argument
}

/** @returns undefined where the engine would be wrong */
export function writeFormula(formula: string, isArray: boolean, around: Surroundings): string | undefined {
  const { text, kind } = write(formula, around) ?? {}
  // one cell shows one of many values, which offices choose by its place
  return isArray || kind === ONE ? text : undefined
}

function write(formula: string, around: Surroundings): { text: string; kind: number } | undefined {
  if (formula.length > MOST_SIGNS) return undefined
  const written: string[] = []
  const open = (name: string): Inside => {
    const { length } = written
    return { name, from: length - 1, starts: [length], kinds: [], argument: newArgument() }
  }
  const outer: Inside[] = []
  let inside = open('')
  let { sheet } = around
  let isRight = true

  const put = (text: string, kind: number): void => {
    const { argument } = inside
    // the engine leaves out a value that no sign joins to the one before, and has no "-" for many
    if (argument.last !== undefined || (argument.isNegative && kind > ONE)) isRight = false
    written.push(text)
    argument.kind = Math.max(argument.kind, kind)
    argument.last = kind
    argument.isNegative = false
  }
  const endArgument = (): void => {
    const { kind, isCompared, isWorkedOut } = inside.argument
    inside.kinds.push(kind === ONE ? ONE : isCompared ? TRUTHS : isWorkedOut ? MANY : kind)
    inside.argument = newArgument()
    inside.starts.push(written.length + 1)
  }
  const close = (): void => {
    endArgument()
    const { name, from, starts, kinds } = inside
    inside = outer.pop()!
    if (!name) return put(')', mostOf(kinds))
    const read = (index: number): string => written.slice(starts[index], (starts[index + 1] ?? 1) - 1).join('')
    if (!isRightAbout(name, kinds, read)) isRight = false
    const kind = countResults(name, kinds, read)
    const meaning = replace(name, kinds, read, around)
    if (meaning !== undefined) written.length = from
    put(meaning ?? ')', kind)
  }
  const readSign = (sign: string): void => {
    const { argument } = inside
    const isFirst = argument.last === undefined
    argument.last = undefined
    if (/^[<>=]/.test(sign)) argument.isCompared = true
    else argument.isWorkedOut = true
    argument.isNegative = sign === (isFirst ? '-' : '--')
    // the engine forgets "--", which makes a number of what is true
    const isNumber = sign === '--' && isFirst && !/^[/^]$/.test(written.at(-1) ?? '')
    written.push(isNumber ? '1*' : sign)
  }

  for (const [token] of formula.matchAll(TOKEN)) {
    if (/^'|^[^#].*!$/.test(token)) {
      sheet = token
      if (/[[:]/.test(token)) return undefined
    } else if (PLACE.test(token)) {
      const [first, last = first] = token.split(':')
      put(sheet + token, first === last && /\d/.test(token) && /[a-z]/i.test(token) ? ONE : CELLS)
      ;({ sheet } = around)
    } else if (sheet !== around.sheet) return undefined
    else if (token.endsWith('(')) {
      const name = token
        .slice(0, -1)
        .toUpperCase()
        .replace(/^_XL[A-Z._]*\./, '')
      if (name && name !== 'HYPERLINK' && (MISTAKEN.test(name) || !around.knows(name))) return undefined
      // 1.005 lies a hair below itself: it would become 1
      written.push(name === 'ROUND' ? 'ROUND((1+1E-14)*' : token)
      outer.push(inside)
      inside = open(name)
    } else if (token === ')') {
      if (outer.length === 0) return undefined
      close()
    } else if (token === ',') {
      endArgument()
      written.push(token)
    } else if (token.startsWith('{')) put(token, LIST)
    else if (/^["#\d.]|^(?:TRUE|FALSE)$/i.test(token)) put(token, ONE)
    else if (/^[[\p{L}_\\]/u.test(token)) {
      const meaning = around.names.get(token.toLowerCase())
      const named = meaning === undefined ? undefined : write(meaning, { ...around, names: new Map() })
      if (!named) return undefined
      put(`(${named.text})`, named.kind)
    } else if (token === '%') {
      if (inside.argument.last !== ONE) isRight = false
      written.push(token)
    } else if (token.trim()) readSign(token)
  }
  if (outer.length > 0 || !isRight) return undefined
  endArgument()
  return { text: written.join(''), kind: inside.kinds[0]! }
}

const mostOf = (kinds: readonly number[]): number => kinds.reduce((one, other) => Math.max(one, other), ONE)

type Read = (argument: number) => string

/** Some functions are written as what they mean. */
function replace(name: string, kinds: readonly number[], read: Read, around: Surroundings): string | undefined {
  if (name === 'HYPERLINK') return `(${read(kinds.length > 1 ? 1 : 0)})`
  if (name === 'TEXT' && kinds.length === 2 && mostOf(kinds) === ONE)
    return formatInEngine(read(0), read(1)) ?? around.writeText(read(0), read(1))
  if (name === 'TEXT') return `TEXT(${read(0)},${quoteWords(read(1))})`
  if (name === 'ROW' && !read(0)) return String(around.row)
  if (name === 'COLUMN' && !read(0)) return String(around.column)
  return undefined
}

/** Ordinary figures, with their decimals, and days: the engine writes these well, but rounds halves in another way. */
const FIGURES = /^"(?:""[^"]*""|[^\0-\x7f]|\$)*(?:#,##)?0[0-]*(?:\.(0+))?(%?)(?:""[^"]*""|[^\0-\x7f])*"$/
const DAYS = /^"y+(?:""[^"]*""|[^\0-\x7f]|[-/. md])*"$/i

/** @returns undefined where the engine doesn't know the format */
function formatInEngine(value: string, format: string): string | undefined {
  const [isFigure, decimals = '', percent] = FIGURES.exec(format) ?? []
  const digits = decimals.length + (percent ? 2 : 0)
  if (isFigure) return `TEXT(ROUND(${digits ? '(1+1E-14)*' : ''}(${value}),${digits}),${quoteWords(format)})`
  return DAYS.test(format) ? `TEXT(1*(${value}),${quoteWords(format)})` : undefined
}

/** The engine takes no format with words that stand there as they are. */
export const quoteWords = (format: string): string =>
  format.replaceAll(/""[^"]*""|[^\0-\x7f]+/g, (part) => (part.startsWith('"') ? part : `""${part}""`))

function isRightAbout(name: string, kinds: readonly number[], read: Read): boolean {
  // of a whole row or column there is one number
  if (name === 'ROW' && /!\$?(\d+):\$?\1$/.test(read(0))) return true
  if (name === 'COLUMN' && /!\$?([a-z]+):\$?\1$/i.test(read(0))) return true
  // it rounds figures in another way, and writes many days as offices do
  if (name === 'TEXT' && kinds[0] !== ONE && !/[ymd]/i.test(read(1))) return false
  // Chinese words have another order
  if (name === 'LOOKUP' && /^"[^"]*[^\0-\x7f]/.test(read(0))) return false
  const most = takes.get(name) ?? '0'
  return kinds.every((kind, index) => kind <= Number(most[index] ?? most.at(-1)))
}

function countResults(name: string, kinds: readonly number[], read: Read): number {
  const [first = ONE, ...others] = kinds
  if (name === 'IF' && first > ONE) return others.length < 2 ? GAPS : Math.max(MANY, mostOf(others))
  if (name === 'IF' || name === 'CHOOSE') return mostOf(others)
  if (name === 'INDIRECT') return read(0).includes(':') ? CELLS : ONE
  if (name === 'OFFSET') return [3, 4].every((index) => /^1?$/.test(read(index))) ? first : CELLS
  if (name === 'INDEX') return others.some((_kind, index) => /^0?$/.test(read(index + 1))) ? first : ONE
  if (name === 'SUMIF') return others[0] === ONE ? ONE : MANY
  if (ALWAYS_MANY.test(name)) return MANY
  return ONE_BY_ONE.test(name) && mostOf(kinds) > ONE ? MANY : ONE
}
