/*
 * Lets `drawWord` fill an element, and shows the page position below the file, with a note if
 * there are tracked changes.
 */
import { useCallback, useState } from 'react'
import { useFileCopying } from '../../markdown'
import { PagePosition } from './PagePosition'
import { InFoot } from './ViewerFoot'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'
import { drawWord } from './word/drawWord'
import css from './word/word.module.css'

export default function WordView(props: ViewerProps) {
  // Both come in one report, so they share a state and can't disagree.
  const [{ count, hasChanges }, setDrawn] = useState({ count: 0, hasChanges: false })
  // Needs no dependencies: it uses only its arguments and `setDrawn`, which stays the same.
  const draw = useCallback(
    (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) =>
      drawWord(place, data, signal, (count, { hasChanges }) => setDrawn({ count, hasChanges })),
    [],
  )
  const place = useDrawing(draw, props)
  useFileCopying()
  return (
    <>
      <div ref={place} className={css.place} tabIndex={0} data-file-text />
      <PagePosition place={place} count={count} />
      {hasChanges && <InFoot> · 有修订，按全部接受显示</InFoot>}
    </>
  )
}
