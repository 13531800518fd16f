/** How a page gives its browser's clipboard what others have copied, and takes what it holds. */

/** What isn't there is empty. */
export interface ClipboardContents {
  text: string
  html: string
  /** A PNG file in Base64. */
  picture: string
}

/** Refused when the person's last press is too long ago. */
export async function writeClipboard({ text, html, picture }: ClipboardContents): Promise<void> {
  if (!picture) return writeTexts(text, html)
  const file = await (await fetch(`data:image/png;base64,${picture}`)).blob()
  const contents = { 'text/plain': text, 'text/html': html, 'image/png': file }
  const blobs = Object.entries(contents)
    .filter(([, content]) => content !== '')
    .map(([type, content]) => [type, new Blob([content], { type })])
  await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))])
}

/** As a page does when a person presses Ctrl+C: this needs no secure address, and nobody cleans the HTML. */
function writeTexts(text: string, html: string): void {
  const fill = (event: ClipboardEvent): void => {
    event.preventDefault()
    event.stopImmediatePropagation()
    event.clipboardData?.setData('text/plain', text)
    if (html) event.clipboardData?.setData('text/html', html)
  }
  addEventListener('copy', fill, { capture: true })
  const isDone = document.execCommand('copy')
  removeEventListener('copy', fill, { capture: true })
  if (!isDone) throw new Error('The browser refuses')
}

/** What a page is given to paste. Files are what no clipboard takes from a page. */
export function readPasted(data: DataTransfer): { text: string; html: string; picture?: File; files: File[] } {
  const all = [...data.files]
  // so browsers name a picture that is no file
  const picture = all.find(({ name, type }) => name === 'image.png' && type === 'image/png')
  const files = all.filter((file) => file !== picture)
  return { text: data.getData('text/plain'), html: data.getData('text/html'), picture, files }
}
