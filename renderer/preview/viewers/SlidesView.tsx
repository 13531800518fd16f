/*
 * Shows a presentation as a column of slides that are read one by one. The file is opened once
 * into a deck, which the slides share; each then turns its path into a `Slide` in steps, and loses
 * it again when it is out of reach. Slides are laid out in the deck's own size and scaled to the
 * width on the page. One that fails shows a message in its place, while a file that can't be
 * opened goes to `onFail`.
 */
import { startTransition, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useFileCopying } from '../../markdown'
import { watchSight } from '../../shell/utilities/watchSight'
import { useElementWidth } from '../useWidths'
import { PagePosition } from './PagePosition'
import { Turn } from './office/Turn'
import { readBytes } from './readBytes'
import { type Deck, openDeck } from './slides/deck'
import { PictureSource } from './shapes/pictures'
import { readSlide, type Slide } from './slides/readSlide'
import css from './slides/slides.module.css'
import { SlideView } from './slides/SlideView'
import { ViewerBoundary } from './ViewerBoundary'
import type { ViewerProps } from './viewers'

export default function SlidesView({ data, onDrawn, onFail }: ViewerProps) {
  const place = useRef<HTMLDivElement>(null)
  const [deck, setDeck] = useState<Deck>()
  useEffect(() => {
    const shown = new AbortController()
    const open = async (): Promise<Deck> => openDeck(await readBytes(data, shown.signal), shown.signal)
    open().then(
      (opened) => {
        // Opening may end after the file was changed or closed; its deck must not replace the
        // newer one.
        if (shown.signal.aborted) return
        setDeck(opened)
        onDrawn()
      },
      (error: unknown) => shown.signal.aborted || onFail(error),
    )
    // Whatever fails because of this isn't reported, as `aborted` is already set by then.
    return () => shown.abort()
  }, [data, onDrawn, onFail])
  useFileCopying()
  if (!deck) return null
  return (
    <PictureSource value={deck.file}>
      <div ref={place} className={css.scroll} tabIndex={0} data-file-text="slides">
        <div className={css.slides}>
          {deck.slides.map((path, index) => (
            <SlideOnDemand key={path} deck={deck} path={path} number={index + 1} />
          ))}
        </div>
      </div>
      <PagePosition place={place} count={deck.slides.length} />
    </PictureSource>
  )
}

interface SlideOnDemandProps {
  deck: Deck
  path: string
  number: number
}

/** Read and drawn when it comes near to what the reader sees. */
function SlideOnDemand({ deck, path, number }: SlideOnDemandProps) {
  const place = useRef<HTMLElement>(null)
  // The first slide doesn't wait for the observer, only for its width.
  const [isNear, setNear] = useState(number === 1)
  const [hasFailed, setFailed] = useState(false)
  const shownWidth = useElementWidth(place)
  const { width, height } = deck.size
  // The root is the scroller, two levels up: above the article is the column, above that the
  // scroller. The margin widens it by its own height at the top and at the bottom.
  useEffect(
    () =>
      watchSight(place.current!, ({ isIntersecting }) => setNear(isIntersecting), {
        root: place.current!.parentElement!.parentElement,
        rootMargin: '100% 0px',
      }),
    [],
  )
  // Both kinds of failure end here: reading, through `SlideOfDeck`, and drawing, through the
  // boundary.
  const handleFailure = (error: unknown): void => {
    console.warn(`Slide ${number} could not be shown:`, error)
    setFailed(true)
  }
  // The ratio gives a slide its height even while it is empty, so the scroll position holds as
  // contents come and go. A slide 960 wide in 480 pixels is scaled by 0.5.
  return (
    <article
      ref={place}
      aria-label={`第 ${number} 页`}
      className={css.slide}
      style={{ aspectRatio: `${width} / ${height}` }}
    >
      {hasFailed && <p role="alert">这一页没能打开</p>}
      <ViewerBoundary onFail={handleFailure}>
        {isNear && shownWidth > 0 && (
          <div className={css.content} style={{ width, height, transform: `scale(${shownWidth / width})` }}>
            <SlideOfDeck deck={deck} path={path} scale={shownWidth / width} onFail={handleFailure} />
          </div>
        )}
      </ViewerBoundary>
    </article>
  )
}

interface SlideOfDeckProps extends Pick<SlideOnDemandProps, 'deck' | 'path'> {
  scale: number
  onFail: (error: unknown) => void
}

function SlideOfDeck({ deck, path, scale, onFail }: SlideOfDeckProps) {
  const [slide, setSlide] = useState<Slide>()
  // `handleFailure` is a new function at each render. As an effect event it can stay out of the
  // dependencies, so a change of width doesn't start the reading again.
  const fail = useEffectEvent(onFail)
  useEffect(() => {
    const shown = new AbortController()
    new Turn(shown.signal).finish(readSlide(deck, path)).then(
      // drawn in steps, too
      (read) => startTransition(() => setSlide(read)),
      (error: unknown) => shown.signal.aborted || fail(error),
    )
    return () => shown.abort()
  }, [deck, path])
  return slide && <SlideView slide={slide} {...deck.size} scale={scale} />
}
