/**
 * A frame for documents whose drawing libraries write HTML. No script runs in it and nothing is fetched for it, whatever
 * the document holds; this page reaches into it, and never the other way round.
 */
import { openLink } from '../../shell/openLink'

const POLICY = "default-src 'none'; img-src data: blob:; font-src data: blob:; style-src 'unsafe-inline'"

const STYLE = `
  :root { color-scheme: light; scrollbar-gutter: stable; }
  body { margin: 0; }
  ::-webkit-scrollbar { width: 10px; height: 10px; }
  ::-webkit-scrollbar-thumb { border: 2px solid transparent; border-radius: 5px; background: #8f8f8f80 content-box; }
`

/** @param style of the drawn document */
export async function openDocumentFrame(
  place: HTMLElement,
  { label, style, signal }: { label: string; style: string; signal: AbortSignal },
): Promise<Document> {
  const frame = document.createElement('iframe')
  frame.title = label
  frame.setAttribute('sandbox', 'allow-same-origin')
  frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0; color-scheme: light'
  frame.srcdoc = `<!doctype html><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${POLICY}"><style>${STYLE}${style}</style>`
  signal.addEventListener('abort', () => frame.remove())
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
  place.append(frame)
  await loaded
  const inside = frame.contentDocument
  if (!inside) throw new Error('The frame of the document is closed to this page')
  inside.addEventListener('click', (event) => followLink(event, inside))
  inside.addEventListener('keydown', handOn)
  return inside
}

/** The page's keys hold in the document, too. */
function handOn(event: KeyboardEvent): void {
  const { key, code, ctrlKey, metaKey, shiftKey, altKey } = event
  const copy = new KeyboardEvent('keydown', { key, code, ctrlKey, metaKey, shiftKey, altKey, cancelable: true })
  if (!document.dispatchEvent(copy)) event.preventDefault()
}

function followLink(event: MouseEvent, inside: Document): void {
  const link = (event.target as Element | null)?.closest?.('a[href]')
  if (!link) return
  event.preventDefault()
  const address = link.getAttribute('href') ?? ''
  if (address.startsWith('#')) inside.getElementById(address.slice(1))?.scrollIntoView()
  else openLink(address)
}
