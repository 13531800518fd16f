import { readFile } from 'node:fs/promises'
import { WebContents } from '../contents/webContents'
import type { ClipboardContents } from '../inside/clipboardContents'
import { clipboardEvents, hearCopies, readClipboard, writeClipboard } from '../system/clipboard'
import { pasteFiles } from './files'
import { awaitLastEvent } from './input'
import type { PersonMessage, ViewerMessage } from './messages'

/** Who has pressed something since the last copy. The next one is theirs, and of a page that goes on copying no other. */
let takeCopy: (() => Promise<void>) | undefined
/** What the application's clipboard holds, if somebody's own was given the same. */
let shared: ClipboardContents | undefined

const warn = (error: unknown): void => console.warn('Copies don’t reach other programs:', error)

clipboardEvents.on('change', () => {
  shared = undefined
  takeCopy?.().catch(warn)
  takeCopy = undefined
})

/** Joins the application's clipboard with that of the person's computer, which only their browser reaches. */
export class PersonClipboard {
  private lastCopy = 0

  constructor(private readonly send: (message: ViewerMessage) => void) {
    // from now on changes are heard
    hearCopies().catch(warn)
  }

  end(): void {
    if (takeCopy === this.takeCopy) takeCopy = undefined
  }

  /** Hears what the person does: only a press may copy. */
  follow(message: PersonMessage): void {
    if (isPress(message)) takeCopy = this.takeCopy
  }

  /**
   * Pastes what the person's clipboard holds. If that is the application's own copy, or this is still on its way there, the
   * application's clipboard has it complete.
   */
  async paste(message: Extract<PersonMessage, { type: 'paste' }>): Promise<void> {
    const { lastCopy, text, html } = message
    const contents = WebContents.getFocusedWebContents()
    if (!contents) return
    const picture = message.picture && (await readFile(message.picture, 'base64'))
    // it may have been copied just now
    await awaitLastEvent()
    await hearCopies()
    const isNews = lastCopy >= this.lastCopy && !isShared({ text, html, picture })
    if (isNews) {
      // a clipboard takes its time over a picture, and what is typed would wait. It isn't needed there: each paste asks anew
      const files = picture && !text ? [message.picture, ...message.files] : message.files
      if (files.length > 0 && (await pasteFiles(contents, { text, html, files }))) return
      if (!text && !html && !picture) return
      takeCopy = undefined // nobody copies this here
      await writeClipboard({ text, html, picture })
    }
    contents.paste()
  }

  /** What is copied in the application can be pasted in the person's own programs. */
  private readonly takeCopy = async (): Promise<void> => {
    const copy = ++this.lastCopy
    shared = await readClipboard()
    this.send({ type: 'copied', copy, ...shared })
  }

  /** If what is chosen in a menu pastes, the viewer reads the person's clipboard first: the press allows it. */
  choose(act: () => void): void {
    const ask = (): void => this.send({ type: 'read-clipboard' })
    clipboardEvents.on('paste', ask)
    try {
      act()
    } finally {
      clipboardEvents.off('paste', ask)
    }
  }
}

function isPress(message: PersonMessage): boolean {
  if (message.type === 'mouse') return message.event.type === 'mousePressed'
  if (message.type === 'key') return message.event.type !== 'keyUp'
  return message.type === 'menu'
}

/** Windows puts a frame around HTML, and ends lines in its own way. */
const isShared = ({ text, html, picture }: ClipboardContents): boolean =>
  shared !== undefined &&
  text.replaceAll('\r\n', '\n') === shared.text &&
  html.includes(shared.html) &&
  (html === '') === (shared.html === '') &&
  picture === shared.picture
