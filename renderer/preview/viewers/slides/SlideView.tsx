/*
 * Draws a slide with the background at the bottom and the shapes above it. findRuns splits the
 * shapes into runs: those with isMany go to ManyShapes, the others are rendered as elements. When
 * ManyShapes reports a failure, all shapes become one run of elements instead.
 */
import { useMemo, useState } from 'react'
import { boxOutline } from '../shapes/outlines'
import { ShapeOutline } from '../shapes/ShapeOutline'
import { ManyShapes } from './ManyShapes'
import { findRuns } from './shapeRuns'
import type { Slide } from './readSlide'
import { Shapes } from './ShapeView'
import css from './slides.module.css'

interface SlideViewProps {
  slide: Slide
  /** In pixels. */
  width: number
  height: number
  /** How large its pixels are shown. */
  scale: number
}

/** A slide in its own size. Whatever the file holds is text, a picture or a drawing here, never markup. */
export function SlideView({ slide: { background, shapes }, width, height, scale }: SlideViewProps) {
  // Nothing sets this back: after one failure the component keeps to elements until it is mounted
  // anew, even if it is given another slide.
  const [isLive, setLive] = useState(false)
  const runs = useMemo(() => (isLive ? [{ shapes, isMany: false }] : findRuns(shapes)), [shapes, isLive])
  const handleFailure = (error: unknown): void => {
    console.warn('The shapes of a slide are drawn one by one:', error)
    setLive(true)
  }
  return (
    <>
      {background && (
        <div className={css.shape} style={{ width, height }}>
          <ShapeOutline outline={boxOutline(width, height)} place={{ width, height }} fill={background} />
        </div>
      )}
      {runs.map((run, index) =>
        run.isMany ? (
          <ManyShapes
            key={index}
            shapes={run.shapes}
            width={width}
            height={height}
            scale={scale}
            onFail={handleFailure}
          />
        ) : (
          <Shapes key={index} shapes={run.shapes} />
        ),
      )}
    </>
  )
}
