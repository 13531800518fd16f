import { useEffect, useState } from 'react'
import { showPictures } from '../pictures'
import { readTexts } from './decodeText'
import { UnreadableFile } from './failure'
import { HeavyDrawing } from './HeavyDrawing'
import { countElements, MOST_ELEMENTS } from './office/countElements'
import { SVG } from './office/parts'
import { Turn } from './office/Turn'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

/** Drawings with more elements hold the page up for a moment. */
const LIGHT = 1000

/** A picture can't do anything as long as it is shown as one, not even a drawing with scripts. */
export default function PictureView({ name, ext, data, onDrawn, onFail }: ViewerProps) {
  const [address, setAddress] = useState<string>()
  const [isHeavy, setHeavy] = useState(false)
  useEffect(() => {
    const shown = new AbortController()
    const open = async (): Promise<void> => {
      const count = ext === 'svg' ? await countDrawn(data, shown.signal) : 0
      if (count > MOST_ELEMENTS) throw new UnreadableFile('swelling')
      const made = URL.createObjectURL(data.slice(0, data.size, ext === 'svg' ? SVG : ''))
      shown.signal.addEventListener('abort', () => URL.revokeObjectURL(made))
      setHeavy(count > LIGHT)
      setAddress(made)
    }
    open().catch((error: unknown) => shown.signal.aborted || onFail(error))
    return () => shown.abort()
  }, [data, ext, onFail])
  if (!address) return null
  if (isHeavy) return <HeavyDrawing name={name} data={data} onDrawn={onDrawn} onFail={onFail} />
  return (
    <div className={css.pictureSpace}>
      <button
        type="button"
        aria-label={`放大 ${name}`}
        onClick={() => showPictures([{ url: address, fileName: name }])}
      >
        <img src={address} alt={name} onLoad={onDrawn} onError={() => onFail(new UnreadableFile('damaged'))} />
      </button>
    </div>
  )
}

async function countDrawn(data: Blob, signal: AbortSignal): Promise<number> {
  const texts = await readTexts(data, signal)
  return new Turn(signal).finish(countElements(texts.join('')))
}
