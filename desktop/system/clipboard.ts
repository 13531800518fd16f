import { browser } from '../chromium/browser'
import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import { guarded } from '../shellObject'
import { clipboardChange } from './clipboardChange'

type Content = string | Blob | Promise<string | Blob>
/** Contents by their type, as Base64: the form in which they travel to and from pages. */
type Encoded = Record<string, string>

/** The types that Chromium lets a page put into the clipboard. */
const SHARED_TYPES = ['text/plain', 'text/html', 'image/png']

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

/** What was written while no page could take it. */
let kept: ClipboardItem[] = []

/** The clipboard is Chromium's, so that pages and host share one. Only a page reaches it. */
const findPage = (): WebContents | undefined =>
  WebContents.getAllWebContents().find(({ state }) => state.bridgeWorld && /^(file|https):/.test(state.url))

/** Changes the clipboard without telling anybody. */
export async function setClipboard(items: ClipboardItem[]): Promise<void> {
  kept = items
  const page = findPage()
  const [item] = items
  if (page && item) await callInBridge(page, writeInPage, await encode(item))
}

async function encode(item: ClipboardItem): Promise<Encoded> {
  const types = item.types.filter((type) => SHARED_TYPES.includes(type))
  const contents = types.map(async (type) => {
    const bytes = Buffer.from(await (await item.getType(type)).arrayBuffer())
    return [type, bytes.toString('base64')] as const
  })
  return Object.fromEntries(await Promise.all(contents))
}

async function readClipboard(): Promise<ClipboardItem[]> {
  const page = findPage()
  if (!page) return kept
  const setPermission = (setting: 'granted' | 'prompt'): Promise<unknown> =>
    browser.send('Browser.setPermission', { permission: { name: 'clipboard-read' }, setting })
  await setPermission('granted')
  try {
    const contents = await callInBridge(page, readInPage, undefined)
    const items = Object.entries(contents).map(([type, text]) => [
      type,
      new Blob([Buffer.from(text, 'base64')], { type }),
    ])
    return items.length > 0 ? [new ClipboardItem(Object.fromEntries(items) as Record<string, Blob>)] : []
  } finally {
    await setPermission('prompt')
  }
}

/** Runs in a page, as text. */
async function writeInPage(contents: Encoded): Promise<void> {
  type Base64 = { fromBase64(text: string): Uint8Array<ArrayBuffer> }
  const blobs = Object.entries(contents).map(([type, text]) => [
    type,
    new Blob([(Uint8Array as unknown as Base64).fromBase64(text)], { type }),
  ])
  await navigator.clipboard.write([new window.ClipboardItem(Object.fromEntries(blobs) as Record<string, Blob>)])
}

/** Runs in a page, as text. */
async function readInPage(): Promise<Encoded> {
  const contents: Encoded = {}
  for (const item of await navigator.clipboard.read())
    for (const type of item.types) {
      const bytes = new Uint8Array(await (await item.getType(type)).arrayBuffer())
      contents[type] = (bytes as Uint8Array & { toBase64(): string }).toBase64()
    }
  return contents
}

async function write(items: ClipboardItem[]): Promise<void> {
  await setClipboard(items)
  clipboardChange.emit('change')
}

export const clipboard = guarded('clipboard', {
  clear: (): void => void write([new ClipboardItem({ 'text/plain': '' })]),
  has: async (type: string): Promise<boolean> => (await readClipboard()).some(({ types }) => types.includes(type)),
  read: readClipboard,
  write,
  writeText: (text: string): Promise<void> => write([new ClipboardItem({ 'text/plain': text })]),
  async readText(): Promise<string> {
    const item = (await readClipboard()).find(({ types }) => types.includes('text/plain'))
    return item ? (await item.getType('text/plain')).text() : ''
  },
})
