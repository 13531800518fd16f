import { useEffect, useState } from 'react'
import { UnreadableFile } from '../failure'
import type { ViewerProps } from '../viewers'
import type { Cell } from './cells'
import type { CopiedCells } from './copyCells'
import { SheetRows } from './SheetRows'
import type { SheetAnswer, SheetQuestion } from './sheets.worker'
import type { SheetArea, Workbook } from './workbook'

export interface OpenWorkbook extends Omit<Workbook, 'rows'> {
  /** Undefined while it is on its way. */
  rowAt: (sheet: number, row: number) => Cell[] | undefined
  /** All cells of an area, for the clipboard; undefined if they are too many, or the file is closed meanwhile. */
  copy: (sheet: number, area: SheetArea) => Promise<CopiedCells | undefined>
}

/** Milliseconds for each attempt. The first one works out formulas: nobody can tell beforehand how long that takes. */
const LONGEST = [20_000, 60_000]

/** The table stays in a worker; the page gets the rows that it draws. */
export function useWorkbook({ data, ext, onDrawn, onFail }: ViewerProps): OpenWorkbook | undefined {
  const [workbook, setWorkbook] = useState<OpenWorkbook>()
  useEffect(() => {
    let end = (): void => {}
    const open = (attempt: number): void => {
      const worker = new Worker(new URL('./sheets.worker.ts', import.meta.url), { type: 'module' })
      const copies: ((cells?: CopiedCells) => void)[] = []
      const ask = (question: SheetQuestion): void => worker.postMessage(question)
      const limit = setTimeout(() => {
        end()
        if (attempt + 1 < LONGEST.length) open(attempt + 1)
        else onFail(new UnreadableFile('slow'))
      }, LONGEST[attempt])
      end = () => {
        clearTimeout(limit)
        worker.terminate()
        for (const take of copies.splice(0)) take()
      }
      let rows: SheetRows | undefined
      worker.onmessage = ({ data: answer }: MessageEvent<SheetAnswer>) => {
        clearTimeout(limit)
        if ('failure' in answer) {
          console.warn('A table could not be read:', answer.reason)
          return onFail(new UnreadableFile(answer.failure))
        }
        if ('rows' in answer) {
          if (rows?.take(answer)) setWorkbook((current) => current && { ...current })
          return
        }
        // it answers one after the other
        if ('copied' in answer) return copies.shift()?.(answer.copied)
        const opened = new SheetRows(
          answer.sheets.map(({ columnCount }) => columnCount),
          ask,
        )
        rows = opened
        setWorkbook({
          ...answer,
          rowAt: (sheet, row) => opened.at(sheet, row),
          copy: (sheet, copied) =>
            new Promise((resolve) => {
              copies.push(resolve)
              ask({ sheet, copied })
            }),
        })
        onDrawn()
      }
      worker.onerror = (event) => {
        clearTimeout(limit)
        onFail(event.error ?? event.message)
      }
      ask({ file: data, extension: ext, worksOut: attempt === 0 })
    }
    open(0)
    return () => end()
  }, [data, ext, onDrawn, onFail])
  return workbook
}
