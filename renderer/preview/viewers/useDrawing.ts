import { type RefObject, useEffect, useRef } from 'react'
import { readBytes } from './readBytes'
import type { ViewerProps } from './viewers'

/** Draws into `place`. What it leaves behind it undoes when the signal aborts. */
type Draw = (place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal) => Promise<void>

/** For viewers that draw without React. Answers the reference for their place. */
export function useDrawing(draw: Draw, { data, onDrawn, onFail }: ViewerProps): RefObject<HTMLDivElement | null> {
  const place = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const shown = new AbortController()
    const run = async (): Promise<void> => draw(place.current!, await readBytes(data, shown.signal), shown.signal)
    run().then(
      () => shown.signal.aborted || onDrawn(),
      (error: unknown) => shown.signal.aborted || onFail(error),
    )
    return () => shown.abort()
  }, [draw, data, onDrawn, onFail])
  return place
}
