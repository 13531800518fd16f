import type { ArticleRecord, ArticleService, ArticleToSave, SavedArticle, ServiceTime } from '../records'
import { fetchArticle, sendArticle } from './articleCalls'
import type { takeKeptArticles, UnsavedArticle } from './keptArticles'
import { isNewer, isSame, type Lineage } from './Lineage'

/** A text that was written here, or read, and what it has grown from. */
export interface OwnText {
  article: ArticleToSave
  lineage: Lineage
}

/** What the service doesn't have of a file yet. */
interface Waiting {
  /** Oldest first. Each becomes a version. */
  texts: OwnText[]
  service: ArticleService
  retry?: ReturnType<typeof setTimeout>
}

interface SavesListener {
  /** The service has taken a text, also at a later try. */
  onStored: (fileId: string, saved: SavedArticle) => void
  /** What waits for the file has grown from an older text than the service has by now. */
  onNewer: (fileId: string, stored: ArticleRecord) => void
  /** A text waits no more, and wasn't stored. */
  onDropped: (text: OwnText) => void
}

const RETRY_AFTER = 30_000
/** So long what the service has told of a file is taken for what it has, in milliseconds. */
const NEWS_LAST = 60_000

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
  /** When the text was stored that the service has told of last, to whichever editor, and until when that counts. */
  private readonly heard = new Map<string, { storedAt?: ServiceTime; until: number }>()
  private readonly listeners = new Set<SavesListener>()

  /**
   * @param takeKept what an earlier page has left
   * @param onSettled a save has ended, in whatever way
   * @param onNews the service has told of another text of the file than before
   * @param pause resolves when the user isn't writing, and can be asked
   */
  constructor(
    readonly takeKept?: typeof takeKeptArticles,
    private readonly onSettled?: () => void,
    private readonly onNews?: (fileId: string, storedAt: ServiceTime) => void,
    private readonly pause = async (): Promise<void> => {},
  ) {}

  /** Whoever reads an article does so here: what one editor hears, and may have no use for any more, counts for all. */
  async read(fileId: string, service: ArticleService, isQuiet?: boolean): Promise<ArticleRecord | null> {
    const stored = await fetchArticle(fileId, service, isQuiet)
    if (stored) this.hear(fileId, stored.uploadTime)
    return stored
  }

  private hear(fileId: string, storedAt: ServiceTime | undefined): void {
    const known = this.heard.get(fileId)?.storedAt
    this.takeNews(fileId, storedAt)
    if (storedAt !== undefined && isNewer(storedAt, known)) this.onNews?.(fileId, storedAt)
  }

  /** Another tab has heard of a newer text: what waits here is compared with it before it is sent. */
  takeNews(fileId: string, storedAt: ServiceTime | undefined): void {
    this.heard.set(fileId, { storedAt, until: Date.now() + NEWS_LAST })
  }

  /** The service hasn't told of the file for a while, or has left a save without an answer. */
  isOutOfDate(fileId: string): boolean {
    return Date.now() > (this.heard.get(fileId)?.until ?? 0)
  }

  /**
   * Answers what the service said to the newest text, or null if that couldn't be stored.
   * @param replaced a waiting text in whose place this one comes; without it, all others are stored before
   */
  save(text: OwnText, service: ArticleService, replaced?: OwnText): Promise<SavedArticle | null> {
    const { fileId } = text.article
    const texts = this.textsOf(fileId).map((one) => (one === replaced ? text : one))
    if (!texts.includes(text)) texts.push(text)
    this.files.set(fileId, { ...this.files.get(fileId), texts, service })
    return this.send(fileId)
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
  waitingFor(fileId: string): OwnText | undefined {
    return this.textsOf(fileId).at(-1)
  }

  private textsOf(fileId: string): readonly OwnText[] {
    return this.files.get(fileId)?.texts ?? []
  }

  get all(): UnsavedArticle[] {
    const texts = [...this.files.values()].flatMap((waiting) => waiting.texts)
    return texts.map(({ article, lineage }) => ({ article, basedOn: lineage.storedAt }))
  }

  /**
   * Nothing of the file is sent until the user has chosen between all that was written here and the stored text.
   * @param own what the user sees of it
   * @returns what else is given up for the stored one
   */
  choose(own: OwnText, stored: ArticleRecord, prefersOwn: Promise<boolean>): Promise<ArticleToSave[]> {
    const { article } = own
    const { fileId } = article
    /** Not an older version that is wanted back whatever is there, unless the user sees it beside the question. */
    const concerned = (): OwnText[] =>
      this.textsOf(fileId).filter(({ lineage }) => lineage === own.lineage || lineage.isOlderThan(stored.uploadTime))
    const others = concerned().flatMap((text) => (text.article === article ? [] : text.article))
    const choice = prefersOwn.then((isOwn) => {
      this.choices.delete(fileId)
      for (const text of concerned())
        if (isOwn) text.lineage.take(stored)
        else this.drop(text)
      return isOwn ? [] : others.filter((other) => !isSame(other, stored))
    })
    this.choices.set(fileId, choice)
    return choice
  }

  /** The user is being asked which text of the file stays. */
  choiceOf(fileId: string): Promise<unknown> | undefined {
    return this.choices.get(fileId)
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
  drop(text: OwnText): void {
    if (!this.textsOf(text.article.fileId).includes(text)) return
    text.lineage.uproot()
    this.remove(text)
    for (const { onDropped } of this.listeners) onDropped(text)
  }

  private remove(text: OwnText): void {
    const { fileId } = text.article
    const waiting = this.files.get(fileId)
    if (!waiting) return
    waiting.texts = waiting.texts.filter((one) => one !== text)
    if (waiting.texts.length === 0) this.forget(fileId)
  }

  private async sendAll(fileId: string): Promise<SavedArticle | null> {
    let saved: SavedArticle | null = null
    let failed: OwnText | undefined
    let mustWait = false
    for (let [text] = this.textsOf(fileId); text && text !== failed && !mustWait; [text] = this.textsOf(fileId)) {
      const { service, retry } = this.files.get(fileId)!
      clearTimeout(retry)
      if (this.choices.has(fileId)) await this.choices.get(fileId)
      else if (this.isDoubtful(text)) {
        const stored = await this.read(fileId, service)
        if (!stored) break
        if (!isSame(text.article, stored) && !text.lineage.includes(stored)) await this.pause()
        if (text !== this.textsOf(fileId)[0]) continue
        if (isSame(text.article, stored)) this.takeSaved(text, (saved = stored))
        else if (text.lineage.includes(stored)) text.lineage.take(stored)
        else mustWait = !this.letChoose(fileId, stored)
      } else {
        let hasNews = false
        text.lineage.expect(text.article)
        saved = await sendArticle(text.article, service, async () => {
          const stored = await this.read(fileId, service)
          hasNews = text.lineage.isOlderThan(stored?.uploadTime)
          return stored !== null && !hasNews
        })
        if (saved) this.takeSaved(text, saved)
        else {
          this.heard.set(fileId, { ...this.heard.get(fileId), until: 0 })
          if (!hasNews) failed = text // else the news may be this very text, or the user has to choose
        }
      }
    }
    this.sending.delete(fileId)
    const waiting = this.files.get(fileId)
    if (waiting && !mustWait) waiting.retry = setTimeout(() => void this.send(fileId), RETRY_AFTER)
    this.onSettled?.()
    return saved
  }

  /** Somebody else may have stored a newer text than the one that this has grown from. */
  private isDoubtful({ article: { fileId }, lineage }: OwnText): boolean {
    if (lineage.storedAt === undefined) return false
    return this.isOutOfDate(fileId) || lineage.isOlderThan(this.heard.get(fileId)?.storedAt)
  }

  /** If its editor is open, the user chooses. Else the text waits until the file is opened. */
  private letChoose(fileId: string, stored: ArticleRecord): boolean {
    for (const { onNewer } of this.listeners) onNewer(fileId, stored)
    return this.choices.has(fileId)
  }

  private takeSaved(text: OwnText, saved: SavedArticle): void {
    const { article, lineage } = text
    this.hear(article.fileId, saved.uploadTime)
    lineage.take({ ...article, uploadTime: saved.uploadTime })
    this.remove(text)
    for (const { onStored } of this.listeners) onStored(article.fileId, saved)
  }
}
