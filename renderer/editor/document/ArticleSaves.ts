import type { ArticleService, ArticleToSave, SavedArticle } from '../records'
import type { takeKeptArticle, UnsavedArticle } from './keptArticles'

/** `article`: the newest text that isn't stored yet. */
interface Waiting extends UnsavedArticle {
  service: ArticleService
  sending?: Promise<SavedArticle | null>
  retry?: ReturnType<typeof setTimeout>
}

const RETRY_AFTER = 30_000

/**
 * Sends articles to the service: one of each file at a time, the newest text last. What can't be stored stays here and
 * is tried again, also when its editor is closed.
 */
export class ArticleSaves {
  private readonly files = new Map<string, Waiting>()

  /**
   * @param takeKept what an earlier page has left
   * @param onSettled a save has ended, in whatever way
   */
  constructor(
    private readonly takeKept?: typeof takeKeptArticle,
    private readonly onSettled?: () => void,
  ) {}

  /** Answers what the service said to the newest text, or null if that couldn't be stored. */
  save(
    article: ArticleToSave,
    service: ArticleService,
    basedOn?: UnsavedArticle['basedOn'],
  ): Promise<SavedArticle | null> {
    const waiting: Waiting = Object.assign(this.files.get(article.fileId) ?? { basedOn }, { article, service })
    this.files.set(article.fileId, waiting)
    return (waiting.sending ??= this.send(waiting))
  }

  /** What the service doesn't have yet. @param storedAt when its text was stored */
  unsaved(fileId: string, storedAt: UnsavedArticle['basedOn']): ArticleToSave | undefined {
    return this.files.get(fileId)?.article ?? this.takeKept?.(fileId, storedAt)
  }

  get all(): UnsavedArticle[] {
    return [...this.files.values()].map(({ article, basedOn }) => ({ article, basedOn }))
  }

  /** Waits for what is on its way. */
  async settle(fileId: string): Promise<void> {
    const waiting = this.files.get(fileId)
    if (waiting) await this.save(waiting.article, waiting.service)
  }

  get isEmpty(): boolean {
    return this.files.size === 0
  }

  /** The user gives up what couldn't be stored. */
  forget(fileId: string): void {
    clearTimeout(this.files.get(fileId)?.retry)
    this.files.delete(fileId)
  }

  private async send(waiting: Waiting): Promise<SavedArticle | null> {
    clearTimeout(waiting.retry)
    let article: ArticleToSave
    let saved: SavedArticle | null
    do {
      article = waiting.article
      saved = await sendArticle(article, waiting.service)
      if (saved) waiting.basedOn = saved.uploadTime
    } while (article !== waiting.article)
    waiting.sending = undefined
    this.onSettled?.()
    const { fileId } = article
    if (this.files.get(fileId) !== waiting) return saved // given up meanwhile
    if (saved) this.files.delete(fileId)
    else waiting.retry = setTimeout(() => void this.save(waiting.article, waiting.service), RETRY_AFTER)
    return saved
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
