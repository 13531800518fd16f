import { useState } from 'react'
import { Chips } from '../../shell/ui/Chips'
import { StateNotice } from '../../shell/ui/StateNotice'
import { Sheet } from './sheets/Sheet'
import { useWorkbook } from './sheets/useWorkbook'
import { InFoot } from './ViewerFoot'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

export default function SheetView(props: ViewerProps) {
  const workbook = useWorkbook(props)
  const [chosen, setChosen] = useState(0)
  const info = workbook?.sheets[chosen]
  if (!workbook) return null
  const { sheets, hasDrawings, rowAt } = workbook
  const notes = [
    info && info.allRows > info.rowCount && `显示前 ${info.rowCount} 行，共 ${info.allRows} 行`,
    hasDrawings && '图表和图片需保存后查看',
  ].filter(Boolean)
  return (
    <>
      {info && info.columnCount > 0 ? (
        <Sheet key={chosen} info={info} index={chosen} rowAt={rowAt} />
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
              onChange={setChosen}
            />
          )}
          {notes.length > 0 && <span>{notes.join('，')}</span>}
        </div>
      </InFoot>
    </>
  )
}
