/*
 * Lays the drawings of a sheet over its cells, in pixels worked out from the layout, and skips
 * those above or below the rows on the screen. Shapes are drawn by the viewer of slides and
 * stretched to their place, while pictures are shown through object URLs. Such an address holds
 * its data in memory until it is revoked, so the component that makes one also gives it back.
 */
import { useEffect, useMemo, useRef } from 'react'
import { ChartView } from '../charts/Chart'
import { MissingPicture } from '../shapes/MissingPicture'
import { PictureSource } from '../shapes/pictures'
import type { Shape } from '../slides/readSlide'
import { ShapeView } from '../slides/ShapeView'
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
    // Compared before the offset is added, as first and last lack it too. Only the height counts:
    // drawings beside the screen are still rendered.
    if (top > last || top + height < first) return null
    const place = { left: left + offset.width, top: top + offset.height, width, height }
    // Skipped drawings leave a null in the list, so the index stays a steady key while scrolling.
    if (drawing.shape) return <SheetShape key={index} shape={drawing.shape} pictures={drawing.pictures} place={place} />
    return drawing.chart ? (
      <div key={index} className={`${css.drawing} ${css.chart}`} style={place}>
        <ChartView chart={drawing.chart} width={width} height={height} />
      </div>
    ) : !drawing.picture ? (
      <div key={index} className={css.drawing} style={place}>
        <MissingPicture />
      </div>
    ) : (
      <SheetPicture key={index} drawing={drawing} style={place} />
    )
  })
}

interface SheetShapeProps extends Pick<SheetDrawing, 'pictures'> {
  shape: Shape
  place: { left: number; top: number; width: number; height: number }
}

function SheetShape({ shape, pictures, place }: SheetShapeProps) {
  const addresses = useRef<string[]>([])
  // usePicture asks again whenever its source changes, so a new object on each render would make
  // new addresses each time.
  const source = useMemo(
    () => ({
      pictureAt: async (path: string) => {
        const picture = pictures?.get(path)
        // usePicture turns this into an empty address, which stands for a picture that can't be
        // drawn.
        if (!picture) return undefined
        const address = URL.createObjectURL(picture)
        addresses.current.push(address)
        return address
      },
    }),
    [pictures],
  )
  // Runs when the shape leaves the page; splice empties the list while handing over all that was
  // collected.
  useEffect(() => () => addresses.current.splice(0).forEach((address) => URL.revokeObjectURL(address)), [])
  const { width, height } = shape.place
  // A shape 200 wide in a place of 300 is stretched by 1.5. A line has a height of 0, and in a
  // place 20 high it takes 20 / 20 = 1 instead of a division by zero.
  const transform = `scale(${place.width / (width || place.width)}, ${place.height / (height || place.height)})`
  return (
    <div className={css.shape} style={{ ...place, transform }}>
      <PictureSource value={source}>
        <ShapeView shape={shape} />
      </PictureSource>
    </div>
  )
}

function SheetPicture({ drawing, style }: { drawing: SheetDrawing; style: object }) {
  const picture = useRef<HTMLImageElement>(null)
  const data = drawing.picture
  // The address is set on the element directly, which spares a state and a second render. New data
  // revokes the former address first.
  useEffect(() => {
    if (!data) return
    const address = URL.createObjectURL(data)
    picture.current!.src = address
    return () => URL.revokeObjectURL(address)
  }, [data])
  return (
    <img
      ref={picture}
      alt={drawing.name}
      className={css.drawing}
      style={{ ...style, objectFit: drawing.isInCell ? 'contain' : undefined }}
    />
  )
}
