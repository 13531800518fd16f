import { useCallback, useEffect, useState } from 'react'
import { showPictures } from '../pictures'
import { readTexts } from './decodeText'
import { UnreadableFile } from './failure'
import { HeavyPicture } from './HeavyPicture'
import { countElements, MOST_ELEMENTS } from './office/countElements'
import { LargePicture } from './LargePicture'
import { SVG } from './office/parts'
import { Turn } from './office/Turn'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

/** Drawings with more elements hold the page up for a moment, and so do files with more bytes. */
const LIGHT = { elements: 1000, bytes: 8 * 1024 * 1024 }

interface OpenPicture {
  picture: Blob
  address: string
  /** What draws it: an element of the page, a worker, or a frame, which can do all that an element can. */
  drawnBy: 'page' | 'worker' | 'frame'
}

/** A picture can't do anything as long as it is shown as one, not even a drawing with scripts. */
export default function PictureView({ name, ext, data, onDrawn, onFail }: ViewerProps) {
  const [opened, setOpened] = useState<OpenPicture>()
  const isDrawing = ext === 'svg'
  useEffect(() => {
    const shown = new AbortController()
    const open = async (): Promise<void> => {
      const count = isDrawing ? await countDrawn(data, shown.signal) : 0
      // where only a browser can tell, a frame that swells is ended
      if (count > MOST_ELEMENTS && count < Infinity) throw new UnreadableFile('swelling')
      // whatever the service calls it: only drawings that were counted are taken for drawings
      const picture = data.slice(0, data.size, isDrawing ? SVG : '')
      const address = URL.createObjectURL(picture)
      shown.signal.addEventListener('abort', () => URL.revokeObjectURL(address))
      const isLight = count <= LIGHT.elements && data.size <= LIGHT.bytes
      const needsFrame = !isLight && (isDrawing || (await mayMove(data)))
      if (!shown.signal.aborted)
        setOpened({ picture, address, drawnBy: isLight ? 'page' : needsFrame ? 'frame' : 'worker' })
    }
    open().catch((error: unknown) => shown.signal.aborted || onFail(error))
    return () => shown.abort()
  }, [data, isDrawing, onFail])
  // a file that breaks off, for example: an element shows what there is
  const handleFailure = useCallback(() => setOpened((one) => one && { ...one, drawnBy: 'frame' }), [])
  if (!opened) return null
  const { picture, address, drawnBy } = opened
  const enlarge = {
    'aria-label': `放大 ${name}`,
    onClick: () => showPictures([{ url: address, fileName: name }]),
  }
  if (drawnBy === 'frame')
    return (
      <>
        <HeavyPicture name={name} picture={picture} onDrawn={onDrawn} onFail={onFail} />
        {!isDrawing && <button type="button" className={css.overPicture} {...enlarge} />}
      </>
    )
  return (
    <div className={css.pictureSpace}>
      <button type="button" {...enlarge}>
        {drawnBy === 'worker' ? (
          <LargePicture name={name} picture={picture} onDrawn={onDrawn} onFail={handleFailure} />
        ) : (
          <img src={address} alt={name} onLoad={onDrawn} onError={() => onFail(new UnreadableFile('damaged'))} />
        )}
      </button>
    </div>
  )
}

async function countDrawn(data: Blob, signal: AbortSignal): Promise<number> {
  const texts = await readTexts(data, signal)
  return new Turn(signal).finish(countElements(texts.join('')))
}

/** Formats with several pictures name them near their beginning; a worker would draw the first only. */
async function mayMove(data: Blob): Promise<boolean> {
  const head = new TextDecoder('latin1').decode(await data.slice(0, 64 * 1024).arrayBuffer())
  return /^(GIF|RIFF.{4}WEBP.*ANIM|.PNG.*acTL)/s.test(head)
}
