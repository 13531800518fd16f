import { readPasted, writeClipboard } from '../../inside/clipboardContents'
import type { PersonMessage, ViewerMessage } from '../messages'
import { tell, upload } from './host'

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
  if (event.clipboardData) tell(describePaste(event.clipboardData))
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
  tell(describePaste(data))
}

async function describePaste(data: DataTransfer): Promise<PersonMessage> {
  // as it is now: until all is read, the application may copy again
  const known = lastCopy
  const { files, ...contents } = await readPasted(data)
  return { type: 'paste', lastCopy: known, ...contents, files: await upload(files) }
}
