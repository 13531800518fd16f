import { useContext, useEffect, useEffectEvent, useRef } from 'react'
import { PictureSource } from '../shapes/pictures'
import { drawShapes } from './drawShapes'
import type { Shape } from './readSlide'
import css from './slides.module.css'

/** While somebody changes the width of the panel, the picture only grows with it. */
const REDRAW_MS = 150

interface ManyShapesProps {
  shapes: Shape[]
  /** Of the slide, in its pixels. */
  width: number
  height: number
  /** How large its pixels are shown. */
  scale: number
  onFail: (error: unknown) => void
}

/** Thousands of shapes as one picture. */
export function ManyShapes({ shapes, width, height, scale, onFail }: ManyShapesProps) {
  const place = useRef<HTMLDivElement>(null)
  const source = useContext(PictureSource)!
  const fail = useEffectEvent(onFail)
  useEffect(() => {
    const shown = new AbortController()
    const before = place.current!.firstElementChild
    const draw = async (): Promise<void> => {
      const canvas = document.createElement('canvas')
      canvas.width = Math.round(width * scale * devicePixelRatio)
      canvas.height = Math.round(height * scale * devicePixelRatio)
      // for those who have the screen read to them
      canvas.textContent = textIn(shapes)
      place.current!.ariaBusy = 'true'
      if (!before) place.current!.replaceChildren(canvas)
      await drawShapes(canvas, shapes, { width, height }, source.pictureAt, shown.signal)
      place.current!.replaceChildren(canvas)
      place.current!.ariaBusy = 'false'
    }
    const timer = setTimeout(
      () => void draw().catch((error: unknown) => shown.signal.aborted || fail(error)),
      before ? REDRAW_MS : 0,
    )
    return () => {
      clearTimeout(timer)
      shown.abort()
    }
  }, [shapes, width, height, scale, source])
  return <div ref={place} className={css.many} style={{ width, height }} />
}

const textIn = (shapes: readonly Shape[]): string =>
  shapes
    .flatMap(({ name, fill, text, shapes: inside = [] }) => [
      fill?.kind === 'picture' ? name : '',
      ...(text?.paragraphs.map(({ runs }) => runs.map((run) => run.text).join('')) ?? []),
      textIn(inside),
    ])
    .filter(Boolean)
    .join('\n')
