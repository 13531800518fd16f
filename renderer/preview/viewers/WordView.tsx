import { useCallback, useState } from 'react'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'
import { InFoot } from './ViewerFoot'
import { drawWord } from './word/drawWord'
import css from './word/word.module.css'

export default function WordView(props: ViewerProps) {
  const [count, setCount] = useState(0)
  const draw = useCallback(
    (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) =>
      drawWord(place, data, signal, () => setCount((before) => before + 1)),
    [],
  )
  return (
    <>
      <div ref={useDrawing(draw, props)} className={css.place} tabIndex={0} />
      <InFoot>{count > 0 && `共 ${count} 页`}</InFoot>
    </>
  )
}
