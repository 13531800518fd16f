/*
 * Draws the bar under a picture viewer and gives the viewer its keys for zooming, turning and
 * resetting. One hook loads the address a second time, off the page, to learn the picture's
 * natural size or its failure. Another tells when the pointer has rested long enough for the bar
 * to go. A failure overrides that rest, so its message stays in sight.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import css from './PictureBar.module.css'

interface PictureBarProps {
  /** Of the shown picture. */
  address: string
  scale: number
  actions: Record<'onZoomIn' | 'onZoomOut' | 'onRotateLeft' | 'onRotateRight' | 'onReset', () => void>
  children: ReactNode
}

const QUIET = 3000

/** The buttons of a viewer of pictures, with size and scale. They go after a while, and come back with the pointer. */
export function PictureBar({ address, scale, actions, children }: PictureBarProps) {
  const { size, hasFailed } = useNaturalSize(address)
  const isQuiet = useQuiet()
  // Reads the `actions` of the latest render, although the listener below is added only once.
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    // Only arrows get the prefix. "+" and "_" often need Shift themselves and must be found under
    // their plain names.
    const key = event.shiftKey && event.key.startsWith('Arrow') ? `Shift+${event.key}` : event.key
    const act = {
      '+': actions.onZoomIn,
      '=': actions.onZoomIn,
      '-': actions.onZoomOut,
      _: actions.onZoomOut,
      '0': actions.onReset,
      'Shift+ArrowLeft': actions.onRotateLeft,
      'Shift+ArrowRight': actions.onRotateRight,
    }[key]
    // With Ctrl or Meta the key stays the browser's, as for its own zoom.
    if (!act || event.ctrlKey || event.metaKey) return
    event.preventDefault()
    event.stopPropagation() // arrows alone show another picture
    act()
  })
  useEffect(() => {
    const key = (event: KeyboardEvent): void => handleKey(event)
    // Capturing on `window` comes before handlers deeper in the page, so `stopPropagation` can
    // keep the key from them.
    window.addEventListener('keydown', key, true)
    return () => window.removeEventListener('keydown', key, true)
  }, [])
  return (
    <div className={css.bar} data-quiet={isQuiet && !hasFailed}>
      {children}
      {hasFailed ? (
        <span role="alert" className={css.size}>
          图片加载失败
        </span>
      ) : (
        <span className={css.size}>
          {size && `${size} | `}
          {Math.round(scale * 100)}%
        </span>
      )}
    </div>
  )
}

function useNaturalSize(address: string): { size?: string; hasFailed?: boolean } {
  const [known, setKnown] = useState<{ address: string; size?: string; hasFailed?: boolean }>()
  useEffect(() => {
    const picture = new Image()
    picture.onload = () => setKnown({ address, size: `${picture.naturalWidth} × ${picture.naturalHeight}` })
    picture.onerror = () => setKnown({ address, hasFailed: true })
    picture.src = address
    // A picture that loads late must not overwrite the result of a newer address.
    return () => void (picture.onload = picture.onerror = null)
  }, [address])
  // Right after a change of address the old result is still in the state; comparing addresses
  // hides it.
  return known?.address === address ? known : {}
}

function useQuiet(): boolean {
  const [isQuiet, setQuiet] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const wake = (): void => {
      setQuiet(false)
      clearTimeout(timer)
      timer = setTimeout(() => setQuiet(true), QUIET)
    }
    wake()
    window.addEventListener('pointermove', wake)
    window.addEventListener('keydown', wake)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('pointermove', wake)
      window.removeEventListener('keydown', wake)
    }
  }, [])
  return isQuiet
}
