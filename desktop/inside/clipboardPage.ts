/** Runs in a page of our extension, through which the host uses Chromium's clipboard. */
import { type ClipboardContents, readPasted, writeClipboard } from './clipboardContents'

declare const tellChange: (nothing: string) => void

async function readClipboard(): Promise<ClipboardContents> {
  const pasted = new Promise<ClipboardContents>((resolve, reject) => {
    const take = ({ clipboardData }: ClipboardEvent): void => void readPasted(clipboardData!).then(resolve, reject)
    addEventListener('paste', take, { once: true })
  })
  // quicker than the clipboard's own functions, and as any page gets it
  if (!document.execCommand('paste')) throw new Error('Chromium refuses')
  return pasted
}

Object.assign(globalThis, { readClipboard, writeClipboard })
navigator.clipboard.addEventListener('clipboardchange', (event) => {
  const { types } = event as Event & { types: string[] }
  // it also comes for text that is selected while there is nothing in the clipboard
  if (types.length > 0) tellChange('')
})
