/** Runs in a page of our own, through which the host uses Chromium's clipboard. */
import { type ClipboardContents, readPasted, writeClipboard } from './clipboardContents'

declare const tellChange: (nothing: string) => void

let pasted: Promise<ClipboardContents> | undefined

function expectPaste(): void {
  pasted = new Promise((resolve, reject) => {
    const take = ({ clipboardData }: ClipboardEvent): void => void encode(clipboardData!).then(resolve, reject)
    addEventListener('paste', take, { once: true })
  })
}

async function encode(data: DataTransfer): Promise<ClipboardContents> {
  const { text, html, picture } = readPasted(data)
  return { text, html, picture: picture ? await toBase64(picture) : '' }
}

function toBase64(file: Blob): Promise<string> {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve((reader.result as string).replace(/^[^,]*,/, ''))
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(file)
  })
}

Object.assign(globalThis, { expectPaste, takePasted: () => pasted, writeClipboard })
navigator.clipboard.addEventListener('clipboardchange', (event) => {
  const { types } = event as Event & { types: string[] }
  // it also comes for text that is selected while there is nothing in the clipboard
  if (types.length > 0) tellChange('')
})
