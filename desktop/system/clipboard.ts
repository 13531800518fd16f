import { guarded } from '../shellObject'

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

let items: ClipboardItem[] = []

export const clipboard = guarded('clipboard', {
  clear(): void {
    items = []
  },
  async has(type: string): Promise<boolean> {
    return items.some(({ types }) => types.includes(type))
  },
  async read(): Promise<ClipboardItem[]> {
    return items
  },
  async write(data: ClipboardItem[]): Promise<void> {
    items = data
  },
  async readText(): Promise<string> {
    const item = items.find(({ types }) => types.includes('text/plain'))
    return item ? (await item.getType('text/plain')).text() : ''
  },
  async writeText(text: string): Promise<void> {
    items = [new ClipboardItem({ 'text/plain': text })]
  },
})
