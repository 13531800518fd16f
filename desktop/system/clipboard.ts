import { EventEmitter } from 'node:events'
import clipboardPageScript from 'text:../inside/clipboardPage.ts'
import { browser } from '../chromium/browser'
import { ExtensionPage } from '../chromium/extension'
import type { ClipboardContents } from '../inside/clipboardContents'
import { guarded } from '../shellObject'

/**
 * Emits "change" when a page or the host has put something into the clipboard, and "paste" when the host wants to paste:
 * whoever listens then brings something newer first.
 */
export const clipboardEvents = new EventEmitter()

let page: Promise<ExtensionPage> | undefined

/**
 * The clipboard is Chromium's, so that pages and host share one. Only pages reach it: one of our own does, since a site
 * that may read it for a moment could do so for itself. It also hears of every change, whatever other pages claim.
 */
async function openPage(): Promise<ExtensionPage> {
  const opened = await ExtensionPage.open()
  const { sessionId } = opened
  await browser.listen(sessionId, (name) => name === 'Runtime.bindingCalled' && clipboardEvents.emit('change'))
  await browser.send('Runtime.addBinding', { name: 'tellChange' }, sessionId)
  // else it would be refused while it lies behind others
  await browser.send('Emulation.setFocusEmulationEnabled', { enabled: true }, sessionId)
  await opened.run(clipboardPageScript)
  return opened
}

async function run(expression: string): Promise<unknown> {
  page ??= openPage().catch((error: unknown) => {
    page = undefined
    throw error
  })
  return (await page).run(expression)
}

export const readClipboard = (): Promise<ClipboardContents> => run('readClipboard()') as Promise<ClipboardContents>

/** Resolves when those who listen know of all that was copied until now. */
export const hearCopies = (): Promise<unknown> => run('new Promise((resolve) => setTimeout(resolve))')

export async function writeClipboard(contents: ClipboardContents): Promise<void> {
  await run(`writeClipboard(${JSON.stringify(contents)})`)
  await hearCopies()
}

type Content = string | Blob | Promise<string | Blob>

export class ClipboardItem {
  readonly types: string[]

  constructor(private readonly contents: Record<string, Content>) {
    this.types = Object.keys(contents)
  }

  async getType(type: string): Promise<Blob> {
    const content = await this.contents[type]
    if (content === undefined) throw new Error(`The type '${type}' was not found`)
    return typeof content === 'string' ? new Blob([content], { type }) : content
  }
}

async function read(): Promise<ClipboardItem[]> {
  const { text, html, picture } = await readClipboard()
  const contents = {
    ...(text && { 'text/plain': text }),
    ...(html && { 'text/html': html }),
    ...(picture && { 'image/png': new Blob([Buffer.from(picture, 'base64')], { type: 'image/png' }) }),
  }
  return Object.keys(contents).length > 0 ? [new ClipboardItem(contents)] : []
}

async function write([item]: ClipboardItem[]): Promise<void> {
  const take = async (type: string): Promise<Buffer> =>
    item?.types.includes(type) ? Buffer.from(await (await item.getType(type)).arrayBuffer()) : Buffer.alloc(0)
  const [text, html, picture] = await Promise.all(['text/plain', 'text/html', 'image/png'].map(take))
  await writeClipboard({ text: String(text), html: String(html), picture: picture!.toString('base64') })
}

export const clipboard = guarded('clipboard', {
  read,
  write,
  readText: async (): Promise<string> => (await readClipboard()).text,
  writeText: (text: string): Promise<void> => writeClipboard({ text, html: '', picture: '' }),
})
