import { EventEmitter } from 'node:events'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import clipboardPageScript from 'text:../inside/clipboardPage.ts'
import { app } from '../app/app'
import { browser } from '../chromium/browser'
import type { ClipboardContents } from '../inside/clipboardContents'
import { guarded } from '../shellObject'

/**
 * Emits "change" when a page or the host has put something into the clipboard, and "paste" when the host wants to paste:
 * whoever listens then brings something newer first.
 */
export const clipboardEvents = new EventEmitter()

/**
 * The clipboard is Chromium's, so that pages and host share one. Only a page reaches it, and this one is our own: Chromium
 * tells it of every change, whatever other pages claim, and nobody else needs a permission to read.
 */
async function openPage(): Promise<string> {
  // a blank page may not use the clipboard, a file may
  const file = join(app.getPath('sessionData'), 'clipboard.html')
  writeFileSync(file, '')
  const url = pathToFileURL(file).href
  const { targetId } = await browser.send('Target.createTarget', { url, background: true })
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
  while (!(await runIn(sessionId, "location.protocol === 'file:' && document.readyState === 'complete'")))
    await delay(20)
  // nor may one without the focus
  await browser.send('Emulation.setFocusEmulationEnabled', { enabled: true }, sessionId)
  await browser.listen(sessionId, (name) => {
    if (name === 'Runtime.bindingCalled') clipboardEvents.emit('change')
    if (name === 'Inspector.targetCrashed') replacePage(targetId)
  })
  await browser.send('Inspector.enable', {}, sessionId)
  await browser.send('Runtime.addBinding', { name: 'tellChange' }, sessionId)
  await runIn(sessionId, clipboardPageScript)
  return sessionId
}

async function runIn(sessionId: string, expression: string): Promise<unknown> {
  const parameters = { expression, awaitPromise: true, returnByValue: true, userGesture: true }
  const { result, exceptionDetails } = await browser.send('Runtime.evaluate', parameters, sessionId)
  if (exceptionDetails) throw new Error(`The clipboard refuses: ${exceptionDetails.exception?.description}`)
  return result.value
}

let session: Promise<string> | undefined

function findSession(): Promise<string> {
  session ??= openPage().catch((error: unknown) => {
    session = undefined
    throw error
  })
  return session
}

function replacePage(crashed: string): void {
  session = undefined
  const warn = (error: unknown): void => console.warn('The clipboard has no page:', error)
  browser.send('Target.closeTarget', { targetId: crashed }).catch(warn)
  // who listens goes on hearing of changes
  findSession().catch(warn)
}

export async function readClipboard(): Promise<ClipboardContents> {
  const sessionId = await findSession()
  // a key can overtake what is sent before it
  await runIn(sessionId, 'expectPaste()')
  await browser.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: ['paste'] }, sessionId)
  return (await runIn(sessionId, 'takePasted()')) as ClipboardContents
}

export async function writeClipboard(contents: ClipboardContents): Promise<void> {
  await runIn(await findSession(), `writeClipboard(${JSON.stringify(contents)})`)
  await hearCopies()
}

/** Resolves when those who listen know of all that was copied until now. */
export async function hearCopies(): Promise<void> {
  await runIn(await findSession(), 'new Promise((resolve) => setTimeout(resolve))')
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
