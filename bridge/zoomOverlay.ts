/** Zoom by Ctrl and mouse wheel, with a small panel that shows the factor and changes it. */
import { webFrame } from 'electron'

const step = 0.1
const shownFor = 2000

const clampZoom = (factor: number): number => Math.min(5, Math.max(0.25, factor))

export function installZoomOverlay(): void {
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', install, { once: true })
  else install()
}

function install(): void {
  const panel = createPanel({
    '－': () => changeTo(webFrame.getZoomFactor() - step),
    '＋': () => changeTo(webFrame.getZoomFactor() + step),
    重置: () => changeTo(1),
  })

  function changeTo(factor: number): void {
    const zoom = clampZoom(factor)
    webFrame.setZoomFactor(zoom)
    panel.show(`${(zoom * 100).toFixed(0)}%`)
  }

  window.addEventListener(
    'wheel',
    (event) => {
      if (!event.ctrlKey) return
      event.preventDefault()
      changeTo(webFrame.getZoomFactor() + (event.deltaY > 0 ? -step : step))
    },
    { passive: false },
  )
}

/** A closed shadow tree, so that neither the site's styles nor its scripts reach the panel. */
function createPanel(buttons: Record<string, () => void>) {
  const host = document.createElement('div')
  const root = host.attachShadow({ mode: 'closed' })
  // a constructed sheet passes every content security policy
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(styles)
  root.adoptedStyleSheets = [sheet]

  const label = document.createElement('output')
  root.append(label)
  for (const [text, press] of Object.entries(buttons)) {
    const button = document.createElement('button')
    button.type = 'button'
    button.textContent = text
    button.addEventListener('click', press)
    root.append(button)
  }

  let hiding: ReturnType<typeof setTimeout> | undefined
  return {
    show(text: string): void {
      label.textContent = text
      // added on first use: scripts that own the whole document trip over elements they don't know
      if (!host.isConnected) document.documentElement.append(host)
      clearTimeout(hiding)
      hiding = setTimeout(() => host.remove(), shownFor)
    },
  }
}

const styles = `
  :host {
    all: initial;
    position: fixed;
    top: 12px;
    right: 12px;
    z-index: 2147483647;
    display: flex;
    align-items: center;
    gap: 4px;
    padding: 4px 6px 4px 12px;
    border: 1px solid #00000014;
    border-radius: 8px;
    background: #ffffff;
    color: #242424;
    box-shadow: 0 4px 16px #00000024;
    font: 13px/20px system-ui, sans-serif;
  }
  output { min-width: 40px; }
  button {
    min-width: 28px;
    height: 28px;
    padding: 0 8px;
    border: 0;
    border-radius: 6px;
    background: none;
    color: inherit;
    font: inherit;
    cursor: pointer;
  }
  button:hover { background: #8080802e; }
  button:focus-visible { outline: 2px solid #3b82f6; }
  @media (prefers-color-scheme: dark) {
    :host { border-color: #ffffff1f; background: #2a2a2a; color: #eeeeee; }
  }
`
