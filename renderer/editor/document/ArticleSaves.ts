import type { ArticleRecord, ArticleService, ArticleToSave, SavedArticle, ServiceTime } from '../records'
import { fetchArticle, isStored, sendArticle } from './articleCalls'
import type { takeKeptArticles, UnsavedArticle } from './keptArticles'

/** What the service doesn't have of a file yet. */
interface Waiting {
  /** Oldest first. Each becomes a version. */
  texts: ArticleToSave[]
  basedOn?: UnsavedArticle['basedOn']
  service: ArticleService
  /** The service may have taken it all the same. */
  failed?: ArticleToSave
  /** The service may have taken a newer text from somebody else: it is asked before the next one is sent. */
  isDoubtful?: boolean
  retry?: ReturnType<typeof setTimeout>
}

interface SavesListener {
  /** The service has taken a text, also at a later try. */
  onStored: (fileId: string, saved: SavedArticle) => void
  /** What waits for the file has grown from an older text than the service has by now. */
  onNewer: (fileId: string, stored: ArticleRecord) => void
  /** A text waits no more, and wasn't stored. */
  onDropped: (article: ArticleToSave) => void
}

const RETRY_AFTER = 30_000

/**
 * Sends articles to the service: one of each file at a time, the newest text last. What can't be stored stays here and
 * is tried again, also when its editor is closed, but not over a text that somebody else has stored meanwhile.
 */
export class ArticleSaves {
  private readonly files = new Map<string, Waiting>()
  /** A request goes on when its text is given up, and later texts must not overtake it. */
  private readonly sending = new Map<string, Promise<SavedArticle | null>>()
  /** Files of which nothing is sent until the user has said which text stays. */
  private readonly choices = new Map<string, Promise<unknown>>()
  /** When the text was stored that the service has told of last, to whichever editor. */
  private readonly heard = new Map<string, ServiceTime | undefined>()
  private readonly listeners = new Set<SavesListener>()

  /**
   * @param takeKept what an earlier page has left
   * @param onSettled a save has ended, in whatever way
   * @param onNews the service has told of another text of the file than before
   */
  constructor(
    readonly takeKept?: typeof takeKeptArticles,
    private readonly onSettled?: () => void,
    private readonly onNews?: (fileId: string, storedAt: ServiceTime) => void,
  ) {}

  /** Whoever reads an article does so here: what one editor hears, and may have no use for any more, counts for all. */
  async read(fileId: string, service: ArticleService): Promise<ArticleRecord | null> {
    const stored = await fetchArticle(fileId, service)
    if (stored) this.hear(fileId, stored.uploadTime)
    return stored
  }

  private hear(fileId: string, storedAt: ServiceTime | undefined): void {
    const known = this.heard.get(fileId)
    this.heard.set(fileId, storedAt)
    if (storedAt !== undefined && isNewer(storedAt, known)) this.onNews?.(fileId, storedAt)
  }

  /** Another tab has heard of a newer text: what waits here is compared with it before it is sent. */
  takeNews(fileId: string, storedAt: ServiceTime): void {
    this.heard.set(fileId, storedAt)
  }

  /**
   * Answers what the service said to the newest text, or null if that couldn't be stored.
   * @param replaced a waiting text that this one has grown from; any other is stored before it
   */
  save(
    { article, basedOn }: UnsavedArticle,
    service: ArticleService,
    replaced?: ArticleToSave,
  ): Promise<SavedArticle | null> {
    const waiting = this.files.get(article.fileId) ?? { texts: [], basedOn, service }
    waiting.texts = [...waiting.texts.filter((one) => one !== replaced), article]
    waiting.basedOn ??= basedOn // an older version that the user wants back has none
    waiting.service = service
    this.files.set(article.fileId, waiting)
    return this.send(article.fileId)
  }

  /** Tries at once to store what waits for the file. If nothing does, there is nothing to tell of it. */
  send(fileId: string): Promise<SavedArticle | null> {
    if (!this.files.has(fileId)) return Promise.resolve({})
    const sending = this.sending.get(fileId) ?? this.sendAll(fileId)
    this.sending.set(fileId, sending)
    return sending
  }

  /** Resolves when no text of the file is on its way. */
  async settle(fileId: string): Promise<void> {
    await this.sending.get(fileId)
  }

  isSending(fileId: string): boolean {
    return this.sending.has(fileId)
  }

  /** The newest text of a file, if the service doesn't have it yet. */
  waitingFor(fileId: string): ArticleToSave | undefined {
    return this.files.get(fileId)?.texts.at(-1)
  }

  /** When the text was stored that the waiting ones have grown from. */
  basisOf(fileId: string): ServiceTime | undefined {
    return this.files.get(fileId)?.basedOn
  }

  /**
   * The service was asked what it has. That may be a text of which it had seemed not to arrive.
   * @returns whether it has a newer text than those have grown from that wait
   */
  compare(fileId: string, stored: ArticleRecord): boolean {
    const { failed, texts } = this.files.get(fileId) ?? {}
    if (failed && texts?.includes(failed) && isStored(failed, stored)) this.takeSaved(failed, stored)
    const waiting = this.files.get(fileId)
    if (waiting) waiting.isDoubtful = isNewer(stored.uploadTime, waiting.basedOn)
    return waiting?.isDoubtful ?? false
  }

  /**
   * Nothing of the file is sent until the user has chosen between a text and the stored one. It needn't wait here yet.
   * @returns what waits no more: nothing if the user prefers the own text, else that and all before it
   */
  async choose(own: ArticleToSave, stored: ArticleRecord, prefersOwn: Promise<boolean>): Promise<ArticleToSave[]> {
    const { fileId } = own
    const choice = prefersOwn.then((isOwn) => {
      const texts = this.files.get(fileId)?.texts ?? []
      const dropped = isOwn ? [] : texts.slice(0, texts.indexOf(own) + 1)
      for (const text of dropped) this.drop(text)
      const waiting = this.files.get(fileId)
      // the answer may have taken long: what is stored by then is compared once more
      if (waiting) Object.assign(waiting, { basedOn: stored.uploadTime, isDoubtful: true })
      this.choices.delete(fileId)
      return dropped
    })
    this.choices.set(fileId, choice)
    return choice
  }

  isChoosing(fileId: string): boolean {
    return this.choices.has(fileId)
  }

  get all(): UnsavedArticle[] {
    return [...this.files.values()].flatMap(({ texts, basedOn }) => texts.map((article) => ({ article, basedOn })))
  }

  follow(listener: SavesListener): () => void {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  /** Nothing that waits for the file is tried again. */
  forget(fileId: string): void {
    clearTimeout(this.files.get(fileId)?.retry)
    this.files.delete(fileId)
  }

  /** This one text is not to be stored any more, if it isn't yet. */
  drop(article: ArticleToSave): void {
    if (!this.files.get(article.fileId)?.texts.includes(article)) return
    this.remove(article)
    for (const { onDropped } of this.listeners) onDropped(article)
  }

  private remove(article: ArticleToSave): void {
    const waiting = this.files.get(article.fileId)
    if (!waiting) return
    waiting.texts = waiting.texts.filter((one) => one !== article)
    if (waiting.texts.length === 0) this.forget(article.fileId)
  }

  private async sendAll(fileId: string): Promise<SavedArticle | null> {
    let tried: ArticleToSave | undefined
    let saved: SavedArticle | null = null
    let isCompared = false
    let mustWait = false
    let waiting = this.files.get(fileId)
    for (; waiting && waiting.texts[0] !== tried; waiting = this.files.get(fileId)) {
      clearTimeout(waiting.retry)
      if (this.choices.has(fileId)) {
        await this.choices.get(fileId)
        isCompared = false
      } else if (!isCompared && (waiting.isDoubtful || isNewer(this.heard.get(fileId), waiting.basedOn))) {
        const stored = await this.read(fileId, waiting.service)
        if (!stored) break
        mustWait = !this.maySendOver(fileId, stored)
        if (mustWait) break
        isCompared = true
        if (!this.files.has(fileId)) saved = stored
      } else {
        isCompared = false
        const { basedOn, service } = waiting
        let hasNews = false
        tried = waiting.texts[0]!
        saved = await sendArticle(tried, service, async () => {
          const stored = await this.read(fileId, service)
          hasNews = isNewer(stored?.uploadTime, basedOn)
          return stored !== null && !hasNews
        })
        if (!saved) Object.assign(waiting, { failed: tried, isDoubtful: true })
        if (saved) this.takeSaved(tried, saved)
        else if (hasNews) tried = undefined // the news may be this very text, or the user has to choose
      }
    }
    this.sending.delete(fileId)
    waiting = this.files.get(fileId)
    if (waiting && !mustWait) waiting.retry = setTimeout(() => void this.send(fileId), RETRY_AFTER)
    this.onSettled?.()
    return saved
  }

  /** If its editor is open, the user chooses. Else the text waits until the file is opened. */
  private maySendOver(fileId: string, stored: ArticleRecord): boolean {
    if (!this.compare(fileId, stored)) return true
    for (const { onNewer } of this.listeners) onNewer(fileId, stored)
    return this.choices.has(fileId)
  }

  private takeSaved(article: ArticleToSave, saved: SavedArticle): void {
    this.hear(article.fileId, saved.uploadTime)
    const waiting = this.files.get(article.fileId)
    // no sheet has grown from a text that was given up: to them it is news
    if (!waiting?.texts.includes(article)) return
    waiting.basedOn = saved.uploadTime
    this.remove(article)
    for (const { onStored } of this.listeners) onStored(article.fileId, saved)
  }
}

/** A time that the service doesn't tell counts as no newer text. */
export const isNewer = (stored: ServiceTime | undefined, known: ServiceTime | undefined): boolean =>
  stored !== undefined && known !== undefined && stored !== known
