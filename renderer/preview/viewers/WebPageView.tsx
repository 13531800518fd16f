import { useEffect, useMemo, useRef, useState } from 'react'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { foreignFrame } from '../../shell/foreignFrame'
import { openLink } from '../../shell/openLink'
import { EndedFrameNotice } from './EndedFrameNotice'
import { becomePageInside, followLinksInside, HANDED_OVER, withFirstScripts } from './pageInside'
import { useEndedFrame } from './useEndedFrame'
import { useTexts } from './useText'
import type { ViewerProps } from './viewers'

/** In bytes. A frame gets its first text through the browser, which holds this page up with a long one. */
const LONG = 1024 * 1024

const EMPTY_PAGE = `<!doctype html><script>(${becomePageInside.toString()})()</script>`

/**
 * A web page that works, in a frame without an identity: it reaches neither this page nor what is kept for it, and no
 * request of it counts as the user's.
 */
export default function WebPageView({ name, data, onDrawn, onFail }: ViewerProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const loads = useRef(0)
  const [hasLeft, setLeft] = useState(false)
  const texts = useTexts({ data, onFail })
  const page = useMemo(() => texts && [withFirstScripts(texts[0] ?? '', followLinksInside), ...texts.slice(1)], [texts])
  const isLong = data.size > LONG
  const [hasEnded, restart] = useEndedFrame()

  useEffect(() => {
    let heard: Window | undefined
    const hear = ({ source, ports: [port] }: MessageEvent): void => {
      // the first word of each frame is that of `followLinksInside`, all others are the page's own
      if (!port || !source || source === heard || source !== frame.current?.contentWindow) return
      heard = source as Window
      port.onmessage = ({ data: message }) => obey(message as PressInside)
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [])

  const handleLoad = (): void => {
    loads.current++
    const ofPage = isLong ? 2 : 1
    if (loads.current < ofPage) {
      void handOver(page!, frame.current!.contentWindow!)
      return
    }
    // what comes after the page itself is another one, under the name of this file
    if (loads.current > ofPage) setLeft(true)
    onDrawn()
  }
  const handleReturn = (): void => {
    loads.current = 0
    setLeft(false)
    restart()
  }
  if (hasEnded) return <EndedFrameNotice onRestart={handleReturn} />
  if (hasLeft)
    return (
      <StateNotice
        kind="failed"
        title="这个网页想打开别的地址"
        advice="这里只显示文件本身。"
        action={{ label: '回到文件', onClick: handleReturn }}
      />
    )
  if (!page) return null
  return (
    <iframe
      {...foreignFrame}
      ref={frame}
      title={name}
      sandbox={HANDED_OVER}
      referrerPolicy="no-referrer"
      srcDoc={isLong ? EMPTY_PAGE : page.join('')}
      style={{ display: 'block', width: '100%', height: '100%', border: 0, background: '#fff', colorScheme: 'light' }}
      onLoad={handleLoad}
    />
  )
}

async function handOver(page: string[], frame: Window): Promise<void> {
  for (const piece of page) {
    frame.postMessage(piece, '*')
    // each is copied at once
    await new Promise((go) => setTimeout(go))
  }
  frame.postMessage(null, '*')
}

interface PressInside {
  open?: string
  press?: KeyboardEventInit
}

/** Only what somebody has pressed in the page arrives here. */
function obey({ open, press }: PressInside): void {
  if (open !== undefined) openLink(open)
  if (press?.key === 'Escape' || press?.shiftKey) document.dispatchEvent(new KeyboardEvent('keydown', press))
}
