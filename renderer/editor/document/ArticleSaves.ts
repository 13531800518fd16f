import type { ArticleService, ArticleToSave, SavedArticle } from '../records'
import type { takeKeptArticle, UnsavedArticle } from './keptArticles'

/** What the service doesn't have of a file yet. */
interface Waiting {
  /** Oldest first. Each becomes a version. */
  texts: ArticleToSave[]
  basedOn?: UnsavedArticle['basedOn']
  service: ArticleService
  retry?: ReturnType<typeof setTimeout>
}

type StoredListener = (fileId: string, saved: SavedArticle) => void

const RETRY_AFTER = 30_000

/**
 * Sends articles to the service: one of each file at a time, the newest text last. What can't be stored stays here and
 * is tried again, also when its editor is closed.
 */
export class ArticleSaves {
  private readonly files = new Map<string, Waiting>()
  /** A request goes on when its text is given up, and later texts must not overtake it. */
  private readonly sending = new Map<string, Promise<SavedArticle | null>>()
  private readonly listeners = new Set<StoredListener>()

  /**
   * @param takeKept what an earlier page has left
   * @param onSettled a save has ended, in whatever way
   */
  constructor(
    readonly takeKept?: typeof takeKeptArticle,
    private readonly onSettled?: () => void,
  ) {}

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

  /** The newest text of a file, if the service doesn't have it yet. */
  waitingFor(fileId: string): ArticleToSave | undefined {
    return this.files.get(fileId)?.texts.at(-1)
  }

  get all(): UnsavedArticle[] {
    return [...this.files.values()].flatMap(({ texts, basedOn }) => texts.map((article) => ({ article, basedOn })))
  }

  /** Tells of every text that the service has taken, also at a later try. */
  onStored(listener: StoredListener): () => void {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  /** Nothing that waits for the file is tried again. */
  forget(fileId: string): void {
    clearTimeout(this.files.get(fileId)?.retry)
    this.files.delete(fileId)
  }

  /** This one text waits no more. */
  remove(article: ArticleToSave): void {
    const waiting = this.files.get(article.fileId)
    if (!waiting) return
    waiting.texts = waiting.texts.filter((one) => one !== article)
    if (waiting.texts.length === 0) this.forget(article.fileId)
  }

  private async sendAll(fileId: string): Promise<SavedArticle | null> {
    let waiting = this.files.get(fileId)
    let tried: ArticleToSave | undefined
    let saved: SavedArticle | null = null
    while (waiting && waiting.texts[0] !== tried) {
      clearTimeout(waiting.retry)
      tried = waiting.texts[0]!
      saved = await sendArticle(tried, waiting.service)
      if (saved) this.takeSaved(tried, saved)
      waiting = this.files.get(fileId)
    }
    this.sending.delete(fileId)
    if (waiting) waiting.retry = setTimeout(() => void this.send(fileId), RETRY_AFTER)
    this.onSettled?.()
    return saved
  }

  private takeSaved(article: ArticleToSave, saved: SavedArticle): void {
    const waiting = this.files.get(article.fileId)
    if (waiting) waiting.basedOn = saved.uploadTime
    this.remove(article)
    for (const listener of this.listeners) listener(article.fileId, saved)
  }
}

/** The service's client has told the user why it failed. */
async function sendArticle(article: ArticleToSave, service: ArticleService): Promise<SavedArticle | null> {
  try {
    const { code, message, data } = await service.saveArticle(article)
    if (code === 200) return data ?? {}
    console.error('保存文章失败:', message)
  } catch (error) {
    console.error('保存文章时发生错误:', error)
  }
  return null
}
