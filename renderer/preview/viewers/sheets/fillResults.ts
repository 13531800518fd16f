/** Programs that are no offices write formulas without their results, and leave those to whoever opens the file. */
import { type CellObject, utils, type WorkBook } from '@e965/xlsx'
import init, { Model } from '@ironcalc/wasm'
import engineAddress from '@ironcalc/wasm/wasm_bg.wasm?url'
import { DAYS_BEFORE_1904, writesDays } from '../office/formatNumber'
import { isFrom1904, rowsOf } from './cells'
import { FormattedTexts } from './FormattedTexts'
import { readResult, type Result } from './readResult'
import { writeFormula } from './writeFormula'

/** So many are worked out within a few seconds. */
const MOST_CELLS = 500_000
/** Nobody can work that out, nor what depends on it. */
const UNKNOWN = '=UNKNOWN()'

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
    const texts = enter(whole, engine)
    const evaluate = (): (Result | undefined)[] => {
      texts.evaluate()
      return missing.map(({ sheet, row, column }) => readResult(engine, sheet, row + 1, column + 1))
    }
    const results = evaluate()
    const unknown = missing.filter((_one, index) => results[index] === undefined)
    for (const { sheet, row, column, cell } of unknown) {
      if (!cell.F) continue
      const structure = engine.getCellArrayStructure(sheet, row + 1, column + 1)
      if (structure === 'SingleCell' || !('ArrayAnchor' in structure || 'ArrayChild' in structure)) continue
      // the formula of several cells only goes as a whole
      const { s, e } = utils.decode_range(cell.F)
      engine.rangeClearContents(sheet, s.r + 1, s.c + 1, e.r + 1, e.c + 1)
    }
    // a result that changes with what isn't known isn't known either, though it may hide that, as IFERROR does
    for (const probe of unknown.length > 0 ? ['-9E99', '9E99'] : []) {
      for (const { sheet, row, column } of unknown) engine.setUserInput(sheet, row + 1, column + 1, probe)
      for (const [index, result] of evaluate().entries())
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
  return new Map(known.map(({ Name, Ref }) => [Name.toLowerCase(), Ref.replace(/^=/, '')]))
}

/** @returns what `TEXT` writes in it */
function enter(book: WorkBook, engine: Model): FormattedTexts {
  book.SheetNames.forEach((name, sheet) => {
    if (sheet > 0) engine.newSheet()
    engine.renameSheet(sheet, name)
  })
  const texts = new FormattedTexts(engine)
  const functions = new Map<string, boolean>()
  const knows = (name: string): boolean => {
    const known = functions.get(name) ?? texts.knows(name)
    functions.set(name, known)
    return known
  }
  book.SheetNames.forEach((name, sheet) => {
    const around = {
      sheet: `'${name.replaceAll("'", "''")}'!`,
      names: namesOn(book, sheet),
      knows,
      writeText: (value: string, format: string) => texts.add(value, format),
    }
    const unknownAreas = new Set<string>()
    rowsOf(book.Sheets[name]).forEach((cells, row) =>
      cells?.forEach((cell, column) => {
        const place = [sheet, row + 1, column + 1] as const
        const { f, F } = cell
        if (f === undefined) {
          if (F !== undefined && unknownAreas.has(F)) engine.setUserInput(...place, UNKNOWN)
          if (F === undefined && cell.t !== 'z')
            engine.setUserInput(...place, writeValue(cell, earlierDays(book, cell)))
          return
        }
        const { s, e } = utils.decode_range(F ?? 'A1')
        const [width, height] = [e.c - s.c + 1, e.r - s.r + 1]
        const formula =
          width * height > MOST_CELLS
            ? undefined
            : writeFormula(f, F !== undefined, { ...around, row: row + 1, column: column + 1 })
        if (formula === undefined) {
          if (F !== undefined) unknownAreas.add(F)
          engine.setUserInput(...place, UNKNOWN)
        } else if (F === undefined) engine.setUserInput(...place, `=${formula}`)
        else engine.setUserArrayFormula(...place, width, height, `=${formula}`)
      }),
    )
  })
  return texts
}

/** The others are never shown as results. */
const ERRORS: Record<number, string> = { 7: '#DIV/0!', 42: '#N/A' }

const writeValue = ({ t, v }: CellObject, earlier: number): string =>
  t === 's'
    ? `'${String(v)}`
    : t === 'b'
      ? String(v).toUpperCase()
      : t === 'e'
        ? (ERRORS[Number(v)] ?? '#VALUE!')
        : String(Number(v) + earlier)
