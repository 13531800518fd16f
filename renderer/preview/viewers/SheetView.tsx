/*
 * Shows one sheet of a workbook at a time: a chart alone, its cells, or a notice when there are no
 * columns. The chips and the jumps inside a sheet write to the same state, which outranks the
 * sheet that the workbook itself opens with. The foot tells what is left out, such as rows beyond
 * those read.
 */
import { useState } from 'react'
import { Chips } from '../../shell/ui/page/Chips'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { ChartView } from './charts/Chart'
import { readPlace } from './sheets/layout'
import { Sheet } from './sheets/Sheet'
import { useWorkbook } from './sheets/useWorkbook'
import { InFoot } from './ViewerFoot'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

export default function SheetView(props: ViewerProps) {
  const workbook = useWorkbook(props)
  // The chips set no `start`, which also forgets the target of an earlier jump.
  const [wanted, setWanted] = useState<{ sheet: number; start?: { row: number; column: number } }>()
  const chosen = wanted?.sheet ?? workbook?.openSheet ?? 0
  const info = workbook?.sheets[chosen]
  if (!workbook) return null
  const { sheets, looks, rowAt, copy, missingResults } = workbook
  // Only the first drawing counts, and only on a chart sheet; without a chart in it, the sheet is
  // treated like any other.
  const [drawing] = info?.drawings ?? []
  const handleJump = (place: string): void => {
    // A place without a sheet name means the sheet on show. An unknown name gives -1, and nothing
    // happens.
    const { sheet = info?.name, area } = readPlace(place)
    const index = sheets.findIndex(({ name }) => name === sheet)
    if (index >= 0) setWanted({ sheet: index, start: area && { row: area.top, column: area.left } })
  }
  return (
    <>
      {info?.isChart && drawing?.chart ? (
        <div className={css.chart}>
          <ChartView chart={drawing.chart} width={960} height={600} />
        </div>
      ) : info && info.columnCount > 0 ? (
        <Sheet
          key={chosen}
          info={info}
          index={chosen}
          rowAt={rowAt}
          copy={copy}
          looks={looks}
          start={wanted?.start}
          onJump={handleJump}
        />
      ) : (
        <StateNotice kind="empty" title="这张工作表是空的" />
      )}
      <InFoot>
        <div className={css.foot}>
          {sheets.length > 1 && (
            <Chips
              scrolling
              label="工作表"
              options={sheets.map(({ name }, value) => ({ value, label: name }))}
              value={chosen}
              onChange={(sheet) => setWanted({ sheet })}
            />
          )}
          {missingResults > 0 && <span>{`${missingResults} 个公式没有结果`}</span>}
          {info && info.allRows > info.rowCount && <span>{`显示前 ${info.rowCount} 行，共 ${info.allRows} 行`}</span>}
        </div>
      </InFoot>
    </>
  )
}
