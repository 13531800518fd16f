import { browser } from '../chromium/browser'
import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import { guarded } from '../shellObject'
import { clipboardChange } from './clipboardChange'

type Content = string | Blob | Promise<string | Blob>
/** By their types: the form in which contents travel to and from pages. */
type Contents = Record<string, Uint8Array<ArrayBuffer>>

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
  if (page && item) await callInBridge(page, writeInPage, await toBytes(item))
}

async function toBytes(item: ClipboardItem): Promise<Contents> {
  const types = item.types.filter((type) => SHARED_TYPES.includes(type))
  const contents = types.map(
    async (type) => [type, new Uint8Array(await (await item.getType(type)).arrayBuffer())] as const,
  )
  return Object.fromEntries(await Promise.all(contents))
}

let reading: Promise<unknown> = Promise.resolve()

/** One after another: the end of one takes away the permission that the next would still need. */
function readClipboard(): Promise<ClipboardItem[]> {
  const read = reading.then(readNow)
  reading = read.catch(() => {})
  return read
}

async function readNow(): Promise<ClipboardItem[]> {
  const page = findPage()
  if (!page) return kept
  const { protocol, origin } = new URL(page.state.url)
  // without one every site could read at that moment
  const reader = protocol === 'file:' ? 'file:///' : origin
  const setPermission = (setting: 'granted' | 'prompt'): Promise<unknown> =>
    browser.send('Browser.setPermission', { permission: { name: 'clipboard-read' }, setting, origin: reader })
  await setPermission('granted')
  try {
    const contents = Object.entries(await callInBridge(page, readInPage, undefined))
    const blobs = contents.map(([type, bytes]) => [type, new Blob([bytes], { type })] as const)
    return blobs.length > 0 ? [new ClipboardItem(Object.fromEntries(blobs))] : []
  } finally {
    await setPermission('prompt')
  }
}

/** Runs in a page, as text. */
async function writeInPage(contents: Contents): Promise<void> {
  const blobs = Object.entries(contents).map(([type, bytes]) => [type, new Blob([bytes], { type })] as const)
  await navigator.clipboard.write([new window.ClipboardItem(Object.fromEntries(blobs))])
}

/** Runs in a page, as text. */
async function readInPage(): Promise<Contents> {
  const contents: Contents = {}
  // as it was copied: Chromium would take its time to clean the HTML
  const clipboard: { read(formats: object): Promise<ClipboardItems> } = navigator.clipboard
  for (const item of await clipboard.read({ unsanitized: ['text/html'] }))
    for (const type of item.types) contents[type] = new Uint8Array(await (await item.getType(type)).arrayBuffer())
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
