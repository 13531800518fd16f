import { useCallback, useState } from 'react'
import { PagePosition } from './PagePosition'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'
import { drawWord } from './word/drawWord'
import css from './word/word.module.css'

export default function WordView(props: ViewerProps) {
  const [count, setCount] = useState(0)
  const draw = useCallback(
    (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) => drawWord(place, data, signal, setCount),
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
