import { readPasted, writeClipboard } from '../../inside/clipboardContents'
import type { PersonMessage, ViewerMessage } from '../messages'
import { tell, tellLate, upload } from './host'

/** Nobody waits longer for files: on a slow line they come when they are there. */
const LONGEST_WAIT = 1000

/** What the application has copied last. */
let newest = 0
/** Its last copy that isn't newer than what this browser's clipboard holds. */
let lastCopy = 0
// from now on something may be copied in another program
addEventListener('blur', () => {
  lastCopy = newest
})

/** Puts what the application has copied into this browser's clipboard. Refused when the last press is too long ago. */
export async function copy({ copy, text, html, picture }: Extract<ViewerMessage, { type: 'copied' }>): Promise<void> {
  newest = copy
  // no browser takes pictures without a secure address
  const contents = { text, html, picture: isSecureContext ? picture : '' }
  if (!contents.text && !contents.html && !contents.picture) return
  await writeClipboard(contents)
  lastCopy = copy
}

export function paste(event: ClipboardEvent): void {
  event.preventDefault()
  if (event.clipboardData) tellPaste(event.clipboardData).catch(() => {}) // a folder can't be read
}

/** For a menu of the application. Refused without a secure address, or by the person. */
export async function readAndPaste(): Promise<void> {
  // as it was copied: Chromium would take its time to clean the HTML
  const clipboard: { read(formats: object): Promise<ClipboardItems> } = navigator.clipboard
  const data = new DataTransfer()
  for (const item of await clipboard.read({ unsanitized: ['text/html'] }))
    for (const type of item.types) {
      const content = await item.getType(type)
      if (type.startsWith('text/')) data.setData(type, await content.text())
      else data.items.add(new File([content], 'image.png', { type }))
    }
  await tellPaste(data)
}

async function tellPaste(data: DataTransfer): Promise<void> {
  const paste = describePaste(data)
  // pasted words stand before those that are typed next
  if (data.types.join() !== 'Files') return tell(paste)
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, LONGEST_WAIT))
  const inTime = Promise.race([paste, late])
  tell(inTime)
  if (!(await inTime)) tellLate(paste)
}

async function describePaste(data: DataTransfer): Promise<PersonMessage> {
  const { picture, files, ...texts } = readPasted(data)
  // as it is now: until all is there, the application may copy again
  const known = lastCopy
  const [[picturePath = ''], paths] = await Promise.all([upload(picture ? [picture] : []), upload(files)])
  return { type: 'paste', lastCopy: known, ...texts, picture: picturePath, files: paths }
}
