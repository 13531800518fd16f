import type { ViewerMessage } from '../messages'
import { tell, upload } from './host'

type Copied = Extract<ViewerMessage, { type: 'copied' }>

/** What the application has copied last. */
let newest = ''
/** Its last copy that isn't newer than what this browser's clipboard holds. */
let lastCopy = ''
// from now on something may be copied in another program
addEventListener('blur', () => {
  lastCopy = newest
})

/** Puts what the application has copied into this browser's clipboard. Refused when the last press is too long ago. */
export async function copy(copied: Copied): Promise<void> {
  newest = copied.copy
  if (copied.picture && navigator.clipboard) await navigator.clipboard.write([itemOf(copied)])
  else if (copied.text || copied.html) copyTexts(copied)
  // no browser takes pictures without a secure address
  else if (copied.picture) return
  lastCopy = copied.copy
}

function itemOf({ text, html, picture }: Copied): ClipboardItem {
  const file = Uint8Array.from(atob(picture), (sign) => sign.charCodeAt(0))
  return new ClipboardItem({
    ...(text && { 'text/plain': new Blob([text], { type: 'text/plain' }) }),
    ...(html && { 'text/html': new Blob([html], { type: 'text/html' }) }),
    'image/png': new Blob([file], { type: 'image/png' }),
  })
}

/** As a page does when a person presses Ctrl+C: this needs no secure address, and nothing in the HTML is changed. */
function copyTexts({ text, html }: Copied): void {
  const fill = (event: ClipboardEvent): void => {
    event.preventDefault()
    if (text) event.clipboardData?.setData('text/plain', text)
    if (html) event.clipboardData?.setData('text/html', html)
  }
  document.addEventListener('copy', fill)
  const done = document.execCommand('copy')
  document.removeEventListener('copy', fill)
  if (!done) throw new Error('refused')
}

export async function paste(event: ClipboardEvent): Promise<void> {
  event.preventDefault()
  const { clipboardData } = event
  if (!clipboardData) return
  const [text, html] = [clipboardData.getData('text/plain'), clipboardData.getData('text/html')]
  await bring(text, html, [...clipboardData.files])
}

/** For a menu of the application. Refused without a secure address, or by the person. */
export async function readAndPaste(): Promise<void> {
  const contents: Record<string, Blob> = {}
  for (const item of await navigator.clipboard.read())
    for (const type of item.types) contents[type] = await item.getType(type)
  const { 'text/plain': text, 'text/html': html, 'image/png': picture } = contents
  const files = picture ? [new File([picture], 'image.png', { type: picture.type })] : []
  await bring((await text?.text()) ?? '', (await html?.text()) ?? '', files)
}

async function bring(text: string, html: string, files: File[]): Promise<void> {
  // as it is now: while files are on their way, the application may copy again
  const known = { lastCopy, text, html }
  tell({ type: 'paste', ...known, files: await upload(files) })
}
