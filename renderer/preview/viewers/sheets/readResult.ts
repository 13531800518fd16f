import type { CellObject } from '@e965/xlsx'
import type { Model } from '@ironcalc/wasm'

export type Result = Pick<CellObject, 't' | 'v' | 'w'>

/** What these errors say may be true of the engine alone. */
const OWN_ERRORS = /^#(?!DIV\/0!|N\/A)/
const [NUMBER, TRUTH, ERROR] = [1, 4, 16]
/** All figures that a number has. */
const PRECISE = '0.00000000000000E+00'

/** What the engine has worked out; undefined where it can't. Rows and columns begin with 1. */
export function readResult(engine: Model, sheet: number, row: number, column: number): Result | undefined {
  const type = engine.getCellType(sheet, row, column)
  if (type === NUMBER) engine.updateRangeStyle({ sheet, row, column, width: 1, height: 1 }, 'num_fmt', PRECISE)
  const text = engine.getFormattedCellValue(sheet, row, column)
  // an empty place counts as a number, too
  if (type === NUMBER) return text ? { t: 'n', v: Number(text) } : undefined
  if (type === TRUTH) return { t: 'b', v: text === 'TRUE', w: text }
  if (type === ERROR) return OWN_ERRORS.test(text) ? undefined : { t: 'e', v: text, w: text }
  // texts get more figures of a number than it has
  const exact = text.replaceAll(/(?<!\d)\d+\.\d{12,}/g, (figure) => String(Number(Number(figure).toPrecision(15))))
  return { t: 's', v: exact, w: exact }
}
