import { pptxToHtml } from '@jvmr/pptx-to-html'
import { openDocumentFrame } from './documentFrame'
import { UnreadableFile } from './failure'
import { useDrawing } from './useDrawing'
import type { ViewerProps } from './viewers'

const STYLE = `
  body { display: flex; flex-direction: column; gap: 16px; padding: 16px; }
  article { flex: none; overflow: hidden; background: white; box-shadow: 0 0 0 1px #0000001a; }
  .slide { isolation: isolate; }
`
const GAP = 16

async function draw(place: HTMLElement, data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<void> {
  if (data[0] === 0xd0 && data[1] === 0xcf) throw new UnreadableFile('locked')
  const slides = await pptxToHtml(data.buffer)
  if (slides.length === 0) throw new UnreadableFile('empty')
  const inside = await openDocumentFrame(place, { label: '幻灯片内容', style: STYLE, signal })
  if (signal.aborted) return
  const pages = slides.map((html, index) => {
    const page = inside.createElement('article')
    page.setAttribute('aria-label', `第 ${index + 1} 页`)
    page.innerHTML = html
    return page
  })
  inside.body.append(...pages)
  const width = (pages[0]?.firstElementChild as HTMLElement | null)?.offsetWidth || 960
  const fit = (): void => {
    const room = inside.documentElement.clientWidth - 2 * GAP
    for (const page of pages) {
      page.style.width = `${width}px`
      page.style.setProperty('zoom', String(Math.max(0.1, room / width)))
    }
  }
  const observer = new ResizeObserver(fit)
  observer.observe(place)
  signal.addEventListener('abort', () => observer.disconnect())
  fit()
}

export default function SlidesView(props: ViewerProps) {
  return <div ref={useDrawing(draw, props)} style={{ height: '100%' }} />
}
