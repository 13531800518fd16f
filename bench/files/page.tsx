/*
 * Shows the preview panel alone on a small page and puts functions on window.bench, through which
 * a benchmark drives it from outside. Opening starts a preview and then watches the document until
 * content stands there. Scrolling and widening work on what is already open, one step a frame, so
 * they need an opened file first.
 */
import { App, ConfigProvider } from 'antd'
import { createRoot } from 'react-dom/client'
import { closeAllPreviews, openPreview } from '../../renderer/preview/controller'
import { FilePreviewPanel } from '../../renderer/preview/FilePreviewPanel'
import '../../renderer/shell/theme/tokens.css'
import '../../renderer/shell/theme/page.css'

createRoot(document.querySelector('#root')!).render(
  <ConfigProvider>
    <App component={false}>
      <div style={{ display: 'grid', width: 460, height: 700 }}>
        <FilePreviewPanel />
      </div>
    </App>
  </ConfigProvider>,
)

const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)

/** Milliseconds until the beginning of the file can be read. */
async function open(address: string): Promise<number> {
  performance.mark('opens a file')
  const start = performance.now()
  const name = address.slice(address.lastIndexOf('/') + 1)
  // Not awaited, since the time ends with what the document shows and not with this promise.
  void openPreview({ name, ext: name.slice(name.lastIndexOf('.') + 1), downloadUrl: address })
  // A frame goes by before the first look. After that the status must be gone and some content
  // there, since either alone could come too early.
  do await nextFrame()
  while (
    document.querySelector('[role="status"]') ||
    !document.querySelector('canvas, article p, [role="cell"], pre, iframe')
  )
  return performance.now() - start
}

/** Through a text, a window a frame. */
async function scroll(): Promise<void> {
  const place = document.querySelector('article')!.parentElement!
  for (let top = 0; top < place.scrollHeight; top += place.clientHeight) {
    place.scrollTop = top
    await nextFrame()
  }
}

/** As somebody who draws at the edge of the panel. */
async function widen(): Promise<void> {
  const panel = document.querySelector<HTMLElement>('#root > div')!
  for (let width = 460; width <= 760; width += 10) {
    panel.style.width = `${width}px`
    await nextFrame()
  }
  panel.style.width = '460px'
}

Object.assign(window, { bench: { open, close: closeAllPreviews, scroll, widen } })
