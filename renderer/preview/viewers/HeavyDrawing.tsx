import { useEffect, useState } from 'react'
import { UnreadableFile } from './failure'
import { SVG } from './office/parts'
import { useEndedFrame } from './useEndedFrame'
import type { ViewerProps } from './viewers'

const PAGE = `<!doctype html><meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src data:; style-src 'unsafe-inline'">
<style>body { display: grid; box-sizing: border-box; height: 100vh; margin: 0; padding: 16px; place-items: center }
img { max-width: 100%; max-height: calc(100vh - 32px) }</style>`

/** A frame without an identity has a process of its own: the page goes on while that draws. */
export function HeavyDrawing({ name, data, onDrawn, onFail }: Omit<ViewerProps, 'ext'>) {
  const [page, setPage] = useState<string>()
  const [hasEnded] = useEndedFrame()
  useEffect(() => {
    // the frame can't reach what this page has in its memory
    const reader = new FileReader()
    reader.onload = () => setPage(`${PAGE}<img src="${reader.result as string}" alt="">`)
    reader.readAsDataURL(data.slice(0, data.size, SVG))
    return () => reader.abort()
  }, [data])
  useEffect(() => {
    if (hasEnded) onFail(new UnreadableFile('swelling'))
  }, [hasEnded, onFail])
  if (!page) return null
  return (
    // the scheme of the page inside: only then its ground is that of this one
    <iframe
      title={name}
      sandbox=""
      srcDoc={page}
      style={{ display: 'block', width: '100%', height: '100%', border: 0, colorScheme: 'light' }}
      onLoad={onDrawn}
    />
  )
}
