import { WebContents } from '../contents/webContents'

/** Pastes files into the focused page. No clipboard takes files of any kind, so the page gets the event alone. */
export async function pasteFiles(files: string[]): Promise<void> {
  const contents = WebContents.getFocusedWebContents()
  if (!contents || files.length === 0) return
  const { page, state } = contents
  const { result } = await page.send('Runtime.evaluate', {
    expression: `Object.assign(document.createElement('input'), { type: 'file', multiple: true })`,
    contextId: state.bridgeWorld || undefined,
  })
  const { objectId } = result
  if (!objectId) return
  // only a file input can turn paths into a page's files
  await page.send('DOM.setFileInputFiles', { files, objectId })
  await page.send('Runtime.callFunctionOn', {
    objectId,
    userGesture: true,
    functionDeclaration: `function () {
      const clipboardData = new DataTransfer()
      for (const file of this.files) clipboardData.items.add(file)
      const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true, composed: true })
      ;(document.activeElement ?? document.body).dispatchEvent(event)
    }`,
  })
}

export async function dropFiles(id: number, x: number, y: number, files: string[]): Promise<void> {
  const contents = WebContents.fromId(id)
  if (!contents || files.length === 0) return
  const zoom = contents.getZoomFactor()
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await contents.page.send('Input.dispatchDragEvent', { type, x: x / zoom, y: y / zoom, data })
}
