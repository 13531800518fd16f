import type { NavigationEntry } from 'electron'
import type { Protocol } from '../chromium/protocol'
import { ShellObject } from '../shellObject'
import type { Page } from './page'

const LONGEST_WAIT = 200
const INTERVAL = 5

export class NavigationHistory extends ShellObject {
  private entries: Protocol.Page.NavigationEntry[] = []
  private index = -1

  constructor(private readonly page: Page) {
    super()
  }

  /**
   * Chromium reports a navigation a moment before its own list has it: asks until the current entry is the address, else
   * "back" would be wrong now and then.
   */
  async refresh(address?: string): Promise<void> {
    for (let waited = 0; waited <= LONGEST_WAIT; waited += INTERVAL) {
      const answer = await this.page.sendNow('Page.getNavigationHistory').catch(() => undefined)
      if (!answer) return // the page is closing
      const { currentIndex, entries } = answer
      this.index = currentIndex
      this.entries = entries
      if (address === undefined || entries[currentIndex]?.url === address) return
      await new Promise((resolve) => setTimeout(resolve, INTERVAL))
    }
  }

  /** After a navigation; the first one also drops the blank page with which most views begin. */
  async follow(address: string): Promise<void> {
    const isFirst = this.index < 0
    await this.refresh(address)
    if (!isFirst || this.entries.length === 1) return
    await this.page.sendNow('Page.resetNavigationHistory').catch(() => {})
    await this.refresh()
  }

  canGoBack = (): boolean => this.index > 0
  canGoForward = (): boolean => this.index < this.entries.length - 1
  canGoToOffset = (offset: number): boolean => this.entries[this.index + offset] !== undefined
  goBack = (): void => this.goToOffset(-1)
  goForward = (): void => this.goToOffset(1)
  goToOffset = (offset: number): void => this.goToIndex(this.index + offset)

  goToIndex = (index: number): void => {
    const entry = this.entries[index]
    if (entry) this.page.tell('Page.navigateToHistoryEntry', { entryId: entry.id })
  }

  clear = (): void => {
    this.entries = this.entries.slice(this.index, this.index + 1)
    this.index = this.entries.length - 1
    this.page.tell('Page.resetNavigationHistory')
  }

  length = (): number => this.entries.length
  getActiveIndex = (): number => this.index
  getEntryAtIndex = (index: number): NavigationEntry | null => {
    const entry = this.entries[index]
    return entry ? { url: entry.url, title: entry.title } : null
  }
  getAllEntries = (): NavigationEntry[] => this.entries.map(({ url, title }) => ({ url, title }))
}
