import { useEffect, useRef } from 'react'
import { UnreadableFile } from './failure'
import { useEndedFrame } from './useEndedFrame'
import type { ViewerProps } from './viewers'

const PAGE = `<!doctype html>
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src blob:; script-src 'unsafe-inline'; style-src 'unsafe-inline'">
<style>body { display: grid; box-sizing: border-box; height: 100vh; margin: 0; padding: 16px; place-items: center }
img { max-width: 100%; max-height: calc(100vh - 32px) }</style>
<script>onmessage = ({ data }) => {
  const picture = new Image()
  picture.onload = () => parent.postMessage('drawn', '*')
  picture.onerror = () => parent.postMessage('failed', '*')
  picture.src = URL.createObjectURL(data)
  document.body.append(picture)
}</script>`

interface HeavyPictureProps extends Pick<ViewerProps, 'name' | 'onDrawn' | 'onFail'> {
  /** Its type is right where a browser needs one. */
  picture: Blob
}

/** A frame without an identity has a process of its own: the page goes on while that draws. */
export function HeavyPicture({ name, picture, onDrawn, onFail }: HeavyPictureProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [hasEnded] = useEndedFrame()
  useEffect(() => {
    const hear = ({ source, data }: MessageEvent): void => {
      if (!source || source !== frame.current?.contentWindow) return
      if (data === 'drawn') onDrawn()
      else onFail(new UnreadableFile('damaged'))
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [onDrawn, onFail])
  useEffect(() => {
    if (hasEnded) onFail(new UnreadableFile('swelling'))
  }, [hasEnded, onFail])
  return (
    // the scheme of the page inside: only then its ground is that of this one
    <iframe
      ref={frame}
      title={name}
      sandbox="allow-scripts"
      srcDoc={PAGE}
      style={{ display: 'block', width: '100%', height: '100%', border: 0, colorScheme: 'light' }}
      onLoad={() => frame.current?.contentWindow?.postMessage(picture, '*')}
    />
  )
}
