/*
 * Lets `drawPdf` fill an element and takes the page count from it, which the position below the
 * file shows.
 */
import { useCallback, useState } from 'react'
import { PagePosition } from './PagePosition'
import { drawPdf } from './pdf/drawPdf'
import css from './pdf/pdf.module.css'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'

export default function PdfView(props: ViewerProps) {
  const [count, setCount] = useState(0)
  // Stays the same function while new counts cause renders, so `useDrawing` gets no new one.
  const draw = useCallback(
    (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) => drawPdf(place, data, signal, setCount),
    [],
  )
  const place = useDrawing(draw, props)
  return (
    <>
      <div ref={place} className={css.place} tabIndex={0} />
      <PagePosition place={place} count={count} />
    </>
  )
}
