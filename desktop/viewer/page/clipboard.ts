import { readPasted, writeClipboard } from '../../inside/clipboardContents'
import type { PersonMessage, ViewerMessage } from '../messages'
import { tellLater, upload } from './host'
import { showNotice } from './notice'
import { texts } from './texts'

/** In milliseconds. On a slow line, files come among what is typed, or after it. */
const PATIENCE_WITH_FILES = 1000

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
  const { clipboardData: data } = event
  if (data) tellPaste(readPasted(data), data.types)
}

/** For a menu of the application. Refused without a secure address, or by the person. */
export async function readAndPaste(): Promise<void> {
  // as it was copied: Chromium would take its time to clean the HTML
  const clipboard: { read(formats: object): Promise<ClipboardItems> } = navigator.clipboard
  const items = await clipboard.read({ unsanitized: ['text/html'] })
  tellPaste(
    readItems(items),
    items.flatMap(({ types }) => types),
  )
}

async function readItems(items: ClipboardItems): Promise<Pasted> {
  const data = new DataTransfer()
  for (const item of items)
    for (const type of item.types) {
      const content = await item.getType(type)
      if (type.startsWith('text/')) data.setData(type, await content.text())
      else data.items.add(new File([content], 'image.png', { type }))
    }
  return readPasted(data)
}

type Pasted = ReturnType<typeof readPasted>

function tellPaste(pasted: Pasted | Promise<Pasted>, types: readonly string[]): void {
  // pasted words stand before those that are typed next
  const hasText = types.some((type) => type.startsWith('text/'))
  const isTold = tellLater(describePaste(pasted), hasText ? undefined : PATIENCE_WITH_FILES)
  // a folder can't be read, and a disk may be full
  isTold.catch(() => showNotice(texts.pasteFailed))
}

async function describePaste(pasted: Pasted | Promise<Pasted>): Promise<PersonMessage> {
  // as it is now: until all is there, the application may copy again
  const known = lastCopy
  const { picture, files, ...texts } = await pasted
  const [[picturePath = ''], paths] = await Promise.all([upload(picture ? [picture] : []), upload(files)])
  return { type: 'paste', lastCopy: known, ...texts, picture: picturePath, files: paths }
}
