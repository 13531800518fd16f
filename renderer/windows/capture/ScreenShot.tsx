/*
 * Switches a capture window between three views: nothing yet, the frozen screen with its region
 * editor, and the panel with a result. The bridge in window.screenshots pushes pictures and
 * resets, which useShown turns into state; the actions of the editor and the panel go back through
 * the same bridge. A picture is shown only if no later picture or reset came while it was being
 * read.
 */
import { useEffect, useLayoutEffect, useState } from 'react'
import { tell } from '../../shell/host'
import { RegionEditor } from './editor/RegionEditor'
import type { CaptureAction } from './editor/ScreenshotOperations'
import type { Region, Size } from './editor/region'
import { readPicture } from './readPicture'
import { ScreenshotResultPanel } from './result/ScreenshotResultPanel'
import type { ResultType } from './result/useResult'

/**
 * The pass comes with the picture and is told back once that picture is drawn.
 */
type Shown =
  | { kind: 'screen'; pass: number; picture: ImageBitmap; size: Size }
  | { kind: 'result'; type: ResultType; image: Uint8Array<ArrayBuffer> }

/** Lies over a display and shows it frozen; then, smaller, what the service says about a part of it. */
export function ScreenShot() {
  const [shown, setShown] = useShown()
  // Layout effects of children run before those of their parent, so the editor's canvas already
  // holds the picture when this is told.
  useLayoutEffect(() => {
    if (shown?.kind === 'screen') tell('capture:drawn', shown.pass)
  }, [shown])
  if (!shown) return <h1 className="visually-hidden">截图</h1>
  if (shown.kind === 'result') {
    const { type, image } = shown
    return (
      <ScreenshotResultPanel
        screenOperationType={type}
        screenData={image}
        onAsk={(data) => window.screenshots?.ask('', {}, { type: 'OPERATION_CLIENT', data })}
        onOpenImage={(address) => tell('image-viewer:open', address)}
        onClose={() => window.screenshots?.cancel()}
      />
    )
  }
  const handleAction = (action: CaptureAction, image: Uint8Array<ArrayBuffer>, region: Region): void => {
    if (action === 'copy') window.screenshots?.ok(image, region)
    else if (action === 'save') window.screenshots?.save(image, region)
    else {
      // The panel takes the editor's place at once and gets the image directly. For OPERATION_ASK
      // no panel is shown here, and the image just goes to the bridge.
      if (action !== 'OPERATION_ASK') setShown({ kind: 'result', type: action, image })
      window.screenshots?.ask(image, region, { type: action })
    }
  }
  // The pass is the key, so a new capture gets a fresh editor, without the region and marks of the
  // one before.
  return (
    <RegionEditor
      key={shown.pass}
      picture={shown.picture}
      screen={shown.size}
      onAction={handleAction}
      onCancel={() => window.screenshots?.cancel()}
    />
  )
}

function useShown() {
  const [shown, setShown] = useState<Shown>()
  useEffect(() => {
    const bridge = window.screenshots
    if (!bridge) return
    /** Raised by each change: a picture that is still being read may have been replaced. */
    let changes = 0
    const handleImage = async (size: Size, address: string, pass: number): Promise<void> => {
      const change = ++changes
      const picture = await readPicture(address)
      // If a second picture arrives while the first is still being read, changes is 2 and the
      // first, holding 1, is dropped.
      if (change === changes) setShown({ kind: 'screen', pass, picture, size })
    }
    const showImage = (size: Size, address: string, pass: number): void => {
      handleImage(size, address, pass).catch((error: unknown) => {
        console.error('The picture of the screen could not be read', error)
        bridge.cancel()
      })
    }
    const reset = (): void => {
      // Without this, a picture still being read would appear after the reset.
      changes++
      setShown(undefined)
    }
    bridge.on('image', showImage)
    bridge.on('reset', reset)
    // Comes after both listeners are in place, so that a picture sent in answer to it isn't
    // missed.
    bridge.ready()
    return () => {
      bridge.off('image', showImage)
      bridge.off('reset', reset)
    }
  }, [])
  return [shown, setShown] as const
}
