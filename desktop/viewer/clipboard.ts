import { randomUUID } from 'node:crypto'
import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import { clipboard, ClipboardItem, setClipboard } from '../system/clipboard'
import { clipboardChange } from '../system/clipboardChange'
import { pasteFiles } from './files'
import type { PersonMessage, ViewerMessage } from './messages'

/** For a page that stands still before a box: the person must be able to answer that. */
const LONGEST_WAIT = 3000

/**
 * Goes with the HTML that was copied last in the application, as long as its own clipboard holds that. Browsers keep it, and
 * it doesn't get into what one pastes into, as a comment would: from there it would come back with other contents.
 */
let mark: string | undefined
clipboardChange.on('change', () => {
  mark = randomUUID()
})

/** Joins the application's clipboard with that of the person's computer, which only their browser reaches. */
export class PersonClipboard {
  /** The last copy since the person looks on. */
  private last = ''

  constructor(private readonly send: (message: ViewerMessage) => void) {
    clipboardChange.on('change', this.tellCopy)
  }

  end(): void {
    clipboardChange.off('change', this.tellCopy)
  }

  /**
   * Pastes what the person's clipboard holds. If that is the application's last copy, or this is still on its way there, the
   * application's own clipboard has it complete.
   */
  async paste({ lastCopy, text, html, files }: Extract<PersonMessage, { type: 'paste' }>): Promise<void> {
    const contents = WebContents.getFocusedWebContents()
    if (!contents) return
    await hearCopies(contents)
    const isOnItsWay = this.last !== '' && this.last !== lastCopy
    const isOwn = mark !== undefined && html.includes(mark)
    if (!isOnItsWay && !isOwn) {
      if (files.length > 0 && (await pasteFiles(contents, { text, html, files }))) return
      if (!text && !html) return
      mark = undefined
      await setClipboard([new ClipboardItem({ 'text/plain': text, ...(html && { 'text/html': html }) })])
    }
    contents.paste()
  }

  /** If what is chosen in a menu pastes, the viewer reads the person's clipboard first: the press allows it. */
  choose(act: () => void): void {
    const ask = (): void => this.send({ type: 'read-clipboard' })
    clipboardChange.on('paste', ask)
    try {
      act()
    } finally {
      clipboardChange.off('paste', ask)
    }
  }

  /** What is copied in the application can be pasted in the person's own programs. */
  private readonly tellCopy = async (): Promise<void> => {
    const copy = (this.last = mark ?? '')
    const [item] = await clipboard.read().catch(() => [])
    const read = async (type: string): Promise<Buffer> =>
      item?.types.includes(type) ? Buffer.from(await (await item.getType(type)).arrayBuffer()) : Buffer.alloc(0)
    const [text, html, picture] = await Promise.all([read('text/plain'), read('text/html'), read('image/png')])
    this.send({
      type: 'copied',
      copy,
      text: text.toString(),
      html: html.length > 0 ? `<meta name="copy" content="${copy}">${html.toString()}` : '',
      picture: picture.toString('base64'),
    })
  }
}

/** Resolves when the page has told of what it has just copied. */
async function hearCopies(contents: WebContents): Promise<void> {
  const told = callInBridge(contents, () => new Promise((resolve) => setTimeout(resolve)), undefined)
  await Promise.race([told.catch(() => {}), new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT))])
  await contents.page.settled()
}
