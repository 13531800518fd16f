/*
 * Finds where letters of another font begin in shared texts and hands out each cell's text cut at
 * those places. The texts are walked once into lists of starts, one per text in the order they
 * stand. The records of the sheets then tie cells to these lists by the text's index, and the
 * function returned looks a cell up and cuts its text.
 */
import type { CellObject, WorkSheet } from '@e965/xlsx'
import { rowsOf } from '../cells'
import { type ReadRuns, runLook } from '../richText'
import type { OldFont } from './looks'
import { type OldRecord, RECORD } from './records'

const [IS_WIDE, HAS_MORE, HAS_RUNS] = [1, 4, 8]

interface RunStart {
  from: number
  font: number
}

/** Where other letters begin in the texts that cells share. */
function readStarts(records: readonly OldRecord[]): RunStart[][] {
  const texts = records.find(({ id }) => id === RECORD.sharedTexts)
  if (!texts) return []
  const { data, joints } = texts
  // Moves the place on as it reads, so the order of calls is the order of the bytes. It may be
  // called only once the line with at below has run.
  const number = (): number => data.getUint16((at += 2) - 2, true)
  const starts: RunStart[][] = []
  let [at, joint] = [8, 0]
  while (at + 3 <= data.byteLength) {
    let left = number()
    let flags = data.getUint8(at++)
    const runCount = flags & HAS_RUNS ? number() : 0
    const moreLength = flags & HAS_MORE ? number() + number() * 0x1_00_00 : 0
    while (left > 0) {
      // Letters can't be read across a joint. With 5 wide letters left at 14 and a joint at 20,
      // (20 - 14) / 2 = 3 are passed; the other 2 begin at 21, after a new byte of flags.
      while (joints[joint]! < at) joint++
      const size = flags & IS_WIDE ? 2 : 1
      const here = Math.min(left, Math.floor(((joints[joint] ?? data.byteLength) - at) / size))
      left -= here
      at += here * size
      if (left === 0) break
      // the rest says anew how many bytes its letters have
      if (joints[joint] === undefined) return starts
      at = joints[joint]!
      flags = data.getUint8(at++)
    }
    starts.push(Array.from({ length: runCount }, () => ({ from: number(), font: number() })))
    at += moreLength
  }
  return starts
}

export function readOldRuns(
  records: readonly OldRecord[],
  sheets: readonly { sheet: WorkSheet | undefined; records: readonly OldRecord[] }[],
  fonts: readonly (OldFont | undefined)[],
): ReadRuns {
  const starts = readStarts(records)
  const known = new Map<CellObject, RunStart[]>()
  // No sheet is gone through when none of the texts has runs.
  for (const { sheet, records: inside } of starts.some((one) => one.length > 0) ? sheets : []) {
    const rows = rowsOf(sheet)
    for (const { id, data } of inside) {
      const found = id === RECORD.sharedText ? starts[data.getUint32(6, true)] : undefined
      const cell = found?.length && rows[data.getUint16(0, true)]?.[data.getUint16(2, true)]
      if (cell) known.set(cell, found)
    }
  }
  return (cell) => {
    const runs = known.get(cell)
    const text = String(cell.v)
    // What stands before the first start gets no look of its own. A text "10³" with one start at 2
    // becomes "10" and "³".
    return (
      runs && [
        { text: text.slice(0, runs[0]!.from) },
        ...runs.map(({ from, font: index }, at) => {
          const font = fonts[index]
          return { text: text.slice(from, runs[at + 1]?.from), look: font && runLook(font.look, font.place) }
        }),
      ]
    )
  }
}
