/** Runs in a page of our own, through which the host uses Chromium's clipboard. */
import { type ClipboardContents, readPasted, writeClipboard } from './clipboardContents'

declare const tellChange: (nothing: string) => void

let pasted: Promise<ClipboardContents> | undefined

function expectPaste(): void {
  pasted = new Promise((resolve, reject) => {
    const take = ({ clipboardData }: ClipboardEvent): void => void readPasted(clipboardData!).then(resolve, reject)
    addEventListener('paste', take, { once: true })
  })
}

Object.assign(globalThis, { expectPaste, takePasted: () => pasted, writeClipboard })
navigator.clipboard.addEventListener('clipboardchange', (event) => {
  const { types } = event as Event & { types: string[] }
  // it also comes for text that is selected while there is nothing in the clipboard
  if (types.length > 0) tellChange('')
})
