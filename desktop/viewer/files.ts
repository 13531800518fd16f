import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'

/**
 * Offers files to a page, with the texts that were copied beside them, and answers whether nothing is left to be pasted. No
 * clipboard takes files of any kind, so the page gets the event alone. A picture that it leaves to the browser is still to be
 * pasted.
 */
export async function pasteFiles(
  { page, state }: WebContents,
  { text, html, files }: { text: string; html: string; files: string[] },
): Promise<boolean> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: `Object.assign(document.createElement('input'), { type: 'file', multiple: true })`,
    contextId: state.bridgeWorld || undefined,
  })
  const { objectId } = result
  if (!objectId) return false
  // only a file input can turn paths into a page's files
  await page.send('DOM.setFileInputFiles', { files, objectId })
  const answer = await page.send('Runtime.callFunctionOn', {
    objectId,
    userGesture: true,
    arguments: [{ value: { 'text/plain': text, 'text/html': html } }],
    functionDeclaration: `function (texts) {
      let target = document.activeElement ?? document.body
      while (target.shadowRoot?.activeElement) target = target.shadowRoot.activeElement
      // within a frame: the page around it must not see what isn't for it
      if ('contentWindow' in target) return false
      const clipboardData = new DataTransfer()
      for (const file of this.files) clipboardData.items.add(file)
      for (const [type, text] of Object.entries(texts)) if (text) clipboardData.setData(type, text)
      const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true, composed: true })
      const isTaken = !target.dispatchEvent(event)
      // other browsers' pictures come with HTML that shows them
      const isPicture = this.files[0].name === 'image.png' && !texts['text/plain']
      if (isTaken || !(isPicture || clipboardData.types.join() === 'Files')) return isTaken
      // by itself, a browser puts pictures into formatted text only
      if (!target.isContentEditable || !isPicture) return true
      // the page has had its event, and uploads what it wants. If the next one doesn't come, a later one isn't for here
      const signal = AbortSignal.timeout(10_000)
      addEventListener('paste', (event) => event.stopImmediatePropagation(), { capture: true, once: true, signal })
      return false
    }`,
  })
  return answer.result.value === true
}

/** As on the real shell, a page gets only what it wants: Chromium would open other files in a new page. */
export async function dropFiles(id: number, x: number, y: number, files: string[]): Promise<void> {
  const contents = WebContents.fromId(id)
  if (!contents || files.length === 0) return
  const zoom = contents.getZoomFactor()
  const data = { items: [], files, dragOperationsMask: 1 }
  const tell = (type: 'dragEnter' | 'dragOver' | 'drop' | 'dragCancel'): Promise<unknown> =>
    contents.page.send('Input.dispatchDragEvent', { type, x: x / zoom, y: y / zoom, data })
  await tell('dragEnter')
  await callInBridge(contents, watchDrag, undefined)
  await tell('dragOver')
  await tell((await callInBridge(contents, isUnwanted, undefined)) ? 'dragCancel' : 'drop')
}

/** Runs in the page, as text. */
function watchDrag(): void {
  const drag: { event?: DragEvent; target?: EventTarget } = {}
  Object.assign(globalThis, { drag })
  const keep = (event: DragEvent): void => void Object.assign(drag, { event, target: event.composedPath()[0] })
  addEventListener('dragover', keep, { capture: true, once: true })
}

/** Runs in the page, as text. Of a drag over a frame it knows nothing. */
function isUnwanted(): boolean {
  const { event, target } = (globalThis as unknown as { drag: { event?: DragEvent; target?: EventTarget } }).drag
  const isFileInput = target instanceof HTMLInputElement && target.type === 'file'
  return event !== undefined && !event.defaultPrevented && !isFileInput
}
