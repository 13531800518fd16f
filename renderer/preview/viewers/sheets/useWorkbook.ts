import { useEffect, useState } from 'react'
import { UnreadableFile } from '../failure'
import type { ViewerProps } from '../viewers'
import type { SheetAnswer, SheetQuestion } from './sheets.worker'
import type { Cell } from './cells'
import type { Workbook } from './workbook'

/** Rows come in pieces of so many, and of so many cells. */
const PIECE = { rows: 100, cells: 10_000 }

export interface OpenWorkbook extends Omit<Workbook, 'rows'> {
  /** Undefined while it is on its way. */
  rowAt: (sheet: number, row: number) => Cell[] | undefined
}

/** The table stays in a worker; the page gets the rows that it draws. */
export function useWorkbook({ data, ext, onDrawn, onFail }: ViewerProps): OpenWorkbook | undefined {
  const [workbook, setWorkbook] = useState<OpenWorkbook>()
  useEffect(() => {
    const worker = new Worker(new URL('./sheets.worker.ts', import.meta.url), { type: 'module' })
    const ask = (question: SheetQuestion): void => worker.postMessage(question)
    let columnCounts: number[] = []
    const pieces = new Map<string, Cell[][] | undefined>()
    const rowAt = (sheet: number, row: number): Cell[] | undefined => {
      const count = Math.max(1, Math.min(PIECE.rows, Math.floor(PIECE.cells / columnCounts[sheet]!)))
      const from = row - (row % count)
      const key = `${sheet}/${from}`
      if (!pieces.has(key)) {
        pieces.set(key, undefined)
        ask({ sheet, from, to: from + count })
      }
      return pieces.get(key)?.[row - from]
    }
    worker.onmessage = ({ data: answer }: MessageEvent<SheetAnswer>) => {
      if ('failure' in answer) {
        console.warn('A table could not be read:', answer.reason)
        return onFail(new UnreadableFile(answer.failure))
      }
      if ('rows' in answer) {
        pieces.set(`${answer.sheet}/${answer.from}`, answer.rows)
        return setWorkbook((current) => current && { ...current })
      }
      columnCounts = answer.sheets.map(({ columnCount }) => columnCount)
      setWorkbook({ ...answer, rowAt })
      onDrawn()
    }
    worker.onerror = (event) => onFail(event.error ?? event.message)
    ask({ file: data, extension: ext })
    return () => worker.terminate()
  }, [data, ext, onDrawn, onFail])
  return workbook
}
