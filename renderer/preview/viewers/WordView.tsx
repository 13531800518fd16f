import { renderAsync } from 'docx-preview'
import { openDocumentFrame } from './documentFrame'
import { UnreadableFile } from './failure'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'

const STYLE = `
  body .docx-wrapper { display: flex; flex-direction: column; align-items: center; gap: 16px; padding: 16px; background: none; }
  body .docx-wrapper > section.docx { flex: none; box-sizing: border-box; background: white; box-shadow: 0 0 0 1px #0000001a; margin: 0; }
`
/** In pixels of the document. */
const LEAST_MARGIN = 32
const GAP = 16
const MOST_ZOOM = 1.25

/** Word files with a password are wrapped in the older container format. */
const OLE = [0xd0, 0xcf, 0x11, 0xe0]

async function draw(place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<void> {
  if (OLE.every((byte, index) => data[index] === byte)) throw new UnreadableFile('locked')
  const inside = await openDocumentFrame(place, { label: '文档内容', style: STYLE, signal })
  if (signal.aborted) return
  // the library empties the place of its styles first
  const styles = inside.head.appendChild(inside.createElement('div'))
  await renderAsync(data, inside.body, styles, { useBase64URL: true, ignoreLastRenderedPageBreak: false })
  const fit = fitPages(inside)
  const observer = new ResizeObserver(fit)
  observer.observe(place)
  signal.addEventListener('abort', () => observer.disconnect())
  fit()
}

/** Narrow panels take from the margins first: the lines stay as they are, and can be read. */
function fitPages(inside: Document): () => void {
  const pages = [...inside.querySelectorAll<HTMLElement>('section.docx')].map((page) => {
    const { paddingLeft, paddingRight, width } = getComputedStyle(page)
    return {
      page,
      width: Number.parseFloat(width),
      left: Number.parseFloat(paddingLeft),
      right: Number.parseFloat(paddingRight),
    }
  })
  return () => {
    const room = inside.documentElement.clientWidth
    if (room === 0) return
    for (const { page, width, left, right } of pages) {
      const spare = Math.max(0, width + 2 * GAP - room)
      const cut = (margin: number): number => Math.max(Math.min(margin, LEAST_MARGIN), margin - spare / 2)
      const [newLeft, newRight] = [cut(left), cut(right)]
      const newWidth = width - (left - newLeft) - (right - newRight)
      const zoom = Math.min(MOST_ZOOM, (room - 2 * GAP) / newWidth)
      Object.assign(page.style, { paddingLeft: `${newLeft}px`, paddingRight: `${newRight}px`, width: `${newWidth}px` })
      page.style.setProperty('zoom', String(zoom))
    }
  }
}

export default function WordView(props: ViewerProps) {
  return <div ref={useDrawing(draw, props)} style={{ height: '100%' }} />
}
