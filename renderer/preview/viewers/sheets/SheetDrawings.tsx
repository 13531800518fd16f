import { useEffect, useRef } from 'react'
import { ChartView } from '../charts/Chart'
import { placeOf, type SheetLayout } from './layout'
import css from './Sheet.module.css'
import type { SheetDrawing } from './readDrawings'
import type { SheetArea } from './workbook'

interface SheetDrawingsProps {
  drawings: SheetDrawing[]
  layout: SheetLayout
  /** What is on the screen: the others aren't drawn. */
  area: SheetArea
  /** Where the first cell begins. */
  offset: { width: number; height: number }
}

export function SheetDrawings({ drawings, layout, area, offset }: SheetDrawingsProps) {
  const [first, last] = [layout.tops[area.top]!, layout.tops[area.bottom + 1]!]
  return drawings.map((drawing, index) => {
    const { left, top, width, height } = placeOf(drawing, layout)
    if (top > last || top + height < first) return null
    const place = { left: left + offset.width, top: top + offset.height, width, height }
    return drawing.chart ? (
      <div key={index} className={`${css.drawing} ${css.chart}`} style={place}>
        <ChartView chart={drawing.chart} width={width} height={height} />
      </div>
    ) : (
      <SheetPicture key={index} drawing={drawing} style={place} />
    )
  })
}

function SheetPicture({ drawing, style }: { drawing: SheetDrawing; style: object }) {
  const picture = useRef<HTMLImageElement>(null)
  const data = drawing.picture
  useEffect(() => {
    if (!data) return
    const address = URL.createObjectURL(data)
    picture.current!.src = address
    return () => URL.revokeObjectURL(address)
  }, [data])
  return <img ref={picture} alt={drawing.name} className={css.drawing} style={style} />
}
