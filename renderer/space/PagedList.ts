import { createStore, type StoreApi } from 'zustand/vanilla'

export const PAGE_SIZE = 50

interface Page<Entry> {
  records: Entry[]
  total: number
}

interface LoadedPage<Entry> extends Page<Entry> {
  isLast: boolean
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
  /** What was deleted since the newest load began, which may still hold it. */
  private gone = new Set<string>()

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
    void this.load(1, (page) => this.merge(page, 1))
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
      const changed = entries.flatMap((entry) => {
        const kept = update(entry)
        if (!kept) this.gone.add(this.keyOf(entry))
        return kept ?? []
      })
      return { entries: changed, total: total - (entries.length - changed.length) }
    })
  }

  private loadFrom(pageNum: number): void {
    void this.load(pageNum, (page) => {
      const merged = this.merge(page, pageNum)
      const hasGrown = merged.entries.length > this.state.getState().entries.length
      // entries that came meanwhile have moved the known ones a page on
      if (!hasGrown && merged.entries.length < merged.total) queueMicrotask(() => this.loadFrom(pageNum + 1))
      return merged
    })
  }

  /** The page takes the place of what it has in common with the entries, and of what lay between. */
  private merge({ records, total, isLast }: LoadedPage<Entry>, pageNum: number) {
    const { entries } = this.state.getState()
    const keys = new Set(records.map(this.keyOf))
    const isInPage = (entry: Entry): boolean => keys.has(this.keyOf(entry))
    const first = entries.findIndex(isInPage)
    const last = entries.findLastIndex(isInPage)
    const before = pageNum === 1 ? [] : entries.slice(0, first < 0 ? undefined : first)
    const after = isLast || last < 0 ? [] : entries.slice(last + 1)
    const merged = [...before, ...records, ...after]
    return { entries: merged, total: isLast ? merged.length : total }
  }

  private async load(
    pageNum: number,
    take: (page: LoadedPage<Entry>) => Partial<PagedState<Query, Entry>>,
  ): Promise<void> {
    const turn = ++this.turn
    const gone = (this.gone = new Set())
    this.state.setState({ status: 'loading' })
    try {
      const { records, total } = await this.read(this.query, pageNum)
      if (turn !== this.turn) return
      const left = records.filter((entry) => !gone.has(this.keyOf(entry)))
      this.state.setState({
        status: 'ready',
        ...take({
          records: left,
          total: total - (records.length - left.length),
          isLast: pageNum * PAGE_SIZE >= total,
        }),
      })
    } catch (error) {
      if (turn !== this.turn) return
      console.warn('The list was not loaded', error)
      this.state.setState({ status: 'failed' })
    }
  }
}
