/** Programs that are no offices write formulas without their results, and leave those to whoever opens the file. */
import { type CellObject, utils, type WorkBook } from '@e965/xlsx'
import init, { Model } from '@ironcalc/wasm'
import engineAddress from '@ironcalc/wasm/wasm_bg.wasm?url'
import { DAYS_BEFORE_1904, writesDays } from '../office/formatNumber'
import { isFrom1904, rowsOf } from './cells'

/** So many are worked out within a few seconds. */
const MOST_CELLS = 500_000

interface MissingResult {
  /** All three begin with 0. */
  sheet: number
  row: number
  column: number
  cell: CellObject
}

/**
 * Puts the missing results into the cells of a book. What can't be worked out stays empty.
 * @param readWhole reads the same book with all of its rows; undefined: nothing is worked out
 * @returns how many are still missing
 */
export async function fillResults(book: WorkBook, readWhole: (() => WorkBook) | undefined): Promise<number> {
  const missing = findMissing(book)
  for (const { cell } of missing) Object.assign(cell, { t: 'z', v: undefined, w: undefined })
  if (!readWhole || missing.length === 0 || countCells(book) > MOST_CELLS) return missing.length
  try {
    // not every file says how many rows it has
    const whole = readWhole()
    if (countCells(whole) > MOST_CELLS) return missing.length
    await init({ module_or_path: engineAddress })
    return fillIn(missing, whole)
  } catch (error) {
    console.warn('The formulas of a workbook could not be worked out:', error)
    return missing.filter(({ cell }) => cell.t === 'z').length
  }
}

/** Without a result, cells of formulas are like empty ones. Some programs write 0 and ask for the results at once. */
function findMissing(book: WorkBook): MissingResult[] {
  const { CalcPr } = (book.Workbook ?? {}) as { CalcPr?: { fullCalcOnLoad?: unknown } }
  const areStale = /^(1|true)$/.test(String(CalcPr?.fullCalcOnLoad))
  return book.SheetNames.flatMap((name, sheet) =>
    rowsOf(book.Sheets[name]).flatMap((cells = [], row) =>
      Array.from(cells.entries()).flatMap(([column, cell]) => {
        const isFormula = cell?.f !== undefined || cell?.F !== undefined
        return isFormula && (cell.t === 'z' || (areStale && cell.v === 0)) ? [{ sheet, row, column, cell }] : []
      }),
    ),
  )
}

function countCells(book: WorkBook): number {
  let count = 0
  for (const sheet of Object.values(book.Sheets)) {
    const rows = rowsOf(sheet)
    const read = rows.reduce((sum, cells) => sum + (cells?.length ?? 0), 0)
    const all = sheet['!fullref'] ? utils.decode_range(sheet['!fullref']).e.r + 1 : rows.length
    count += read * (all / Math.max(1, rows.length))
  }
  return count
}

function fillIn(missing: readonly MissingResult[], whole: WorkBook): number {
  const engine = new Model('book', 'en', Intl.DateTimeFormat().resolvedOptions().timeZone, 'en')
  try {
    engine.pauseEvaluation()
    enter(whole, engine)
    const results = evaluate(engine, missing)
    const unknown = missing.filter((_one, index) => results[index] === undefined)
    // a result that changes with what isn't known isn't known either, though it may hide that, as IFERROR does
    for (const probe of unknown.length > 0 ? ['-9E99', '9E99'] : []) {
      for (const { sheet, row, column } of unknown) engine.setUserInput(sheet, row + 1, column + 1, probe)
      for (const [index, result] of evaluate(engine, missing).entries())
        if (result?.v !== results[index]?.v) results[index] = undefined
    }
    for (const [index, { cell }] of missing.entries()) {
      Object.assign(cell, results[index])
      if (typeof cell.v === 'number') cell.v -= earlierDays(whole, cell)
    }
    return results.filter((result) => result === undefined).length
  } finally {
    engine.free()
  }
}

/** The engine counts days from 1900. */
const earlierDays = (book: WorkBook, { z }: CellObject): number =>
  isFrom1904(book) && writesDays(String(z)) ? DAYS_BEFORE_1904 : 0

/** What names mean on a sheet: its own come before those of the whole book. */
function namesOn(book: WorkBook, sheet: number): Map<string, string> {
  const names = book.Workbook?.Names ?? []
  const known = [undefined, sheet].flatMap((place) => names.filter(({ Sheet }) => (Sheet ?? undefined) === place))
  return new Map(known.map(({ Name, Ref }) => [Name.toLowerCase(), `(${Ref.replace(/^=/, '')})`]))
}

function enter(book: WorkBook, engine: Model): void {
  book.SheetNames.forEach((name, sheet) => {
    if (sheet > 0) engine.newSheet()
    engine.renameSheet(sheet, name)
  })
  book.SheetNames.forEach((name, sheet) => {
    const names = namesOn(book, sheet)
    rowsOf(book.Sheets[name]).forEach((cells, row) =>
      cells?.forEach((cell, column) => {
        const place = [sheet, row + 1, column + 1] as const
        if (cell.f === undefined) {
          if (cell.F === undefined && cell.t !== 'z')
            engine.setUserInput(...place, writeValue(cell, earlierDays(book, cell)))
          return
        }
        const formula = `=${writeFormula(cell.f, names)}`
        const { s, e } = utils.decode_range(cell.F ?? 'A1')
        if (cell.F === undefined) engine.setUserInput(...place, formula)
        else engine.setUserArrayFormula(...place, e.c - s.c + 1, e.r - s.r + 1, formula)
      }),
    )
  })
}

const writeValue = ({ t, v, w }: CellObject, earlier: number): string =>
  t === 's'
    ? `'${String(v)}`
    : t === 'b'
      ? String(v).toUpperCase()
      : t === 'e'
        ? (w ?? '#N/A')
        : String(Number(v) + earlier)

const WORD = /"(?:[^"]|"")*"|'(?:[^']|'')*'!?|[\p{L}_][\p{L}\p{N}_.]*[(!]?/gu
/** "TEXT(A1," before the format, whose first part has no more than two brackets in one another. */
const CHINESE_FORMAT = /(\bTEXT\((?:[^()"]|"[^"]*"|\((?:[^()]|\([^()]*\))*\))*,\s*)"([^"]*)"/gi

/** The same formula in the words of the engine. */
export function writeFormula(formula: string, names: ReadonlyMap<string, string>): string {
  const [, shown] = /^HYPERLINK\((?:[^",]|"[^"]*")*,(.*)\)$/is.exec(formula) ?? []
  return (shown ?? formula)
    .replaceAll(CHINESE_FORMAT, (_whole, before: string, format: string) => {
      const quoted = format.replaceAll(/[\u4e00-\u9fff]+/g, '""$&""')
      return `${before}"${quoted}"`
    })
    .replaceAll(WORD, (word) => {
      // 1.005 lies a hair below itself: it would become 1
      if (/^ROUND\($/i.test(word)) return 'ROUND((1+1E-14)*'
      // Chinese letters count as two there, which the engine doesn't know
      if (/^(LEN|LEFT|RIGHT|MID|FIND|SEARCH|REPLACE)B\($/i.test(word)) return `UNKNOWN.${word}`
      return names.get(word.toLowerCase()) ?? word
    })
}

/** What these errors say may be true of the engine alone. */
const OWN_ERRORS = /^#(?!DIV\/0!|N\/A)/
const [NUMBER, TRUTH, ERROR] = [1, 4, 16]
/** All figures that a number has. */
const PRECISE = '0.00000000000000E+00'

type Result = Pick<CellObject, 't' | 'v' | 'w'>

function evaluate(engine: Model, places: readonly MissingResult[]): (Result | undefined)[] {
  engine.resumeEvaluation()
  engine.evaluate()
  engine.pauseEvaluation()
  return places.map(({ sheet, row, column }) => {
    const place = [sheet, row + 1, column + 1] as const
    const type = engine.getCellType(...place)
    if (type === NUMBER)
      engine.updateRangeStyle({ sheet, row: row + 1, column: column + 1, width: 1, height: 1 }, 'num_fmt', PRECISE)
    const text = engine.getFormattedCellValue(...place)
    // an empty place counts as a number, too
    if (type === NUMBER) return text ? { t: 'n', v: Number(text) } : undefined
    if (type === TRUTH) return { t: 'b', v: text === 'TRUE', w: text }
    if (type === ERROR) return OWN_ERRORS.test(text) ? undefined : { t: 'e', v: text, w: text }
    // texts get more figures of a number than it has
    const exact = text.replaceAll(/\d+\.\d{12,}/g, (figure) => String(Number(Number(figure).toPrecision(15))))
    return { t: 's', v: exact, w: exact }
  })
}
