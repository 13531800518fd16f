import { createStore, type StoreApi } from 'zustand/vanilla'

export const PAGE_SIZE = 50

interface Page<Entry> {
  records: Entry[]
  total: number
}

interface PagedState<Query, Entry> {
  /** What the entries answer. */
  query: Query
  entries: readonly Entry[]
  /** At the service. */
  total: number
  status: 'loading' | 'ready' | 'failed'
}

/** A long list of the service's, newest first, that is read page by page. What has been read stays when reading fails. */
export class PagedList<Query, Entry> {
  readonly state: StoreApi<PagedState<Query, Entry>>
  private turn = 0

  constructor(
    private query: Query,
    private readonly read: (query: Query, pageNum: number) => Promise<Page<Entry>>,
    private readonly keyOf: (entry: Entry) => string,
  ) {
    this.state = createStore(() => ({ query, entries: [], total: 0, status: 'loading' }))
  }

  /** The former entries stay until the others are there. */
  search(query: Query): void {
    this.query = query
    void this.load(1, ({ records, total }) => ({ query, entries: records, total }))
  }

  /** Reads the beginning again. */
  refresh(): void {
    void this.load(1, ({ records, total }) => {
      const { entries } = this.state.getState()
      const last = records.length === PAGE_SIZE ? records.at(-1) : undefined
      const met = last ? entries.findIndex((entry) => this.keyOf(entry) === this.keyOf(last)) : -1
      return { entries: met < 0 ? records : [...records, ...entries.slice(met + 1)], total }
    })
  }

  loadMore(): void {
    const { entries, total, status } = this.state.getState()
    if (status === 'loading' || entries.length >= total) return
    this.loadFrom(Math.floor(entries.length / PAGE_SIZE) + 1)
  }

  retry(): void {
    if (this.state.getState().query === this.query) this.refresh()
    else this.search(this.query)
  }

  change(update: (entry: Entry) => Entry | undefined): void {
    this.state.setState(({ entries, total }) => {
      const changed = entries.flatMap((entry) => update(entry) ?? [])
      return { entries: changed, total: total - (entries.length - changed.length) }
    })
  }

  private loadFrom(pageNum: number): void {
    void this.load(pageNum, ({ records, total }) => {
      const { entries } = this.state.getState()
      const known = new Set(entries.map(this.keyOf))
      const added = records.filter((entry) => !known.has(this.keyOf(entry)))
      const isLast = pageNum * PAGE_SIZE >= total
      // entries that came meanwhile have moved the known ones a page on
      if (added.length === 0 && !isLast) queueMicrotask(() => this.loadFrom(pageNum + 1))
      return { entries: [...entries, ...added], total: isLast ? entries.length + added.length : total }
    })
  }

  private async load(pageNum: number, take: (page: Page<Entry>) => Partial<PagedState<Query, Entry>>): Promise<void> {
    const turn = ++this.turn
    this.state.setState({ status: 'loading' })
    try {
      const page = await this.read(this.query, pageNum)
      if (turn === this.turn) this.state.setState({ status: 'ready', ...take(page) })
    } catch (error) {
      if (turn !== this.turn) return
      console.warn('The list was not loaded', error)
      this.state.setState({ status: 'failed' })
    }
  }
}
