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
  const bytes = Uint8Array.from(atob(picture), (sign) => sign.charCodeAt(0))
  const contents = { 'text/plain': text, 'text/html': html, 'image/png': bytes }
  const blobs = Object.entries(contents)
    .filter(([, content]) => content.length > 0)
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
export async function readPasted(data: DataTransfer): Promise<ClipboardContents & { files: File[] }> {
  const [text, html, files] = [data.getData('text/plain'), data.getData('text/html'), [...data.files]]
  // so browsers name a picture that is no file
  const picture = files.find(({ name, type }) => name === 'image.png' && type === 'image/png')
  return {
    text,
    html,
    picture: picture ? await toBase64(picture) : '',
    files: files.filter((file) => file !== picture),
  }
}

function toBase64(file: Blob): Promise<string> {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve((reader.result as string).replace(/^[^,]*,/, ''))
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(file)
  })
}
