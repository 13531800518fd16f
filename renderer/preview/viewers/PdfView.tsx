import { useCallback, useState } from 'react'
import { drawPdf, type PdfPosition } from './pdf/drawPdf'
import css from './pdf/pdf.module.css'
import { useDrawing } from './useDrawing'
import { InFoot } from './ViewerFoot'
import type { ViewerProps } from './viewers'

export default function PdfView(props: ViewerProps) {
  const [position, setPosition] = useState<PdfPosition>()
  const draw = useCallback(
    (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) =>
      drawPdf(place, data, signal, setPosition),
    [],
  )
  const place = useDrawing(draw, props)
  return (
    <>
      <div ref={place} className={css.place} tabIndex={0} />
      <InFoot>{position && `第 ${position.page} 页，共 ${position.count} 页`}</InFoot>
    </>
  )
}
