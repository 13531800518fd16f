import { createStore } from 'zustand/vanilla'
import type { ArticleRecord, ArticleService, ArticleToSave, SavedArticle } from '../records'
import { ArticleSaves } from './ArticleSaves'
import { keepArticles, keptArticles, takeKeptArticle, type UnsavedArticle } from './keptArticles'

export type ArticleText = Omit<ArticleToSave, 'fileId'>

/** What the text stands on: in the application, the editor. */
export interface Sheet {
  /** Another object as soon as title or text change. */
  readonly version: object
  readonly isBlank: boolean
  read(): ArticleText
  /** Does most of the reading in steps, so that the page can be used meanwhile. */
  prepare(): Promise<void>
  /** Puts an article there, in steps. False: another text came in between. */
  show(article: ArticleRecord): Promise<boolean>
  clear(): void
  showTitle(title: string): void
  /** The beginning of a text that is still being written, in Markdown. */
  grow(markdown: string): void
  setEditable(isEditable: boolean): void
  takeSaved(saved: SavedArticle): void
}

export interface ArticleState {
  /**
   * - `open`: can be edited, and is saved if it is of a file
   * - `streaming`: being written by the assistant, and of no file yet
   */
  phase: 'open' | 'loading' | 'failed' | 'streaming'
  /** Whose text it is or is going to be. Empty: of no file. */
  fileId: string
  save: 'done' | 'running' | 'failed'
}

/** An article that the assistant is writing. */
interface Stream {
  /** What was there before. */
  before: { fileId: string; content?: string }
  title: string
  /** Named while it is being written. */
  fileId?: string
}

/** One that has been written for a file. */
interface Written {
  title: string
  content: string
  isNamed: boolean
  /** What its file held before. */
  before?: string
}

/** For all editors: a text that couldn't be stored outlives its editor. */
const allSaves = new ArticleSaves(takeKeptArticle, () => keptArticles.writeSoon())

/**
 * The article in the editor. It alone loads and saves: it knows of which file the text is, and never stores a text that
 * is of none, not whole or not the newest.
 */
export class OpenArticle {
  readonly store = createStore<ArticleState>(() => ({ phase: 'open', fileId: '', save: 'done' }))
  /** The newest load holds. */
  private loads = 0
  private stream?: Stream
  /** What the service has, and the sheet's version that shows it. */
  private stored: { version?: object; text?: ArticleText; at?: UnsavedArticle['basedOn'] }

  constructor(
    private readonly sheet: Sheet,
    private readonly service: () => ArticleService,
    private readonly saves = allSaves,
  ) {
    this.stored = { version: sheet.version }
  }

  get state(): ArticleState {
    return this.store.getState()
  }

  /** Holds text that the service doesn't have. */
  get isUnsaved(): boolean {
    return !this.saves.isEmpty || (this.isChanged && (this.state.fileId !== '' || !this.sheet.isBlank))
  }

  /** What would go with the page. */
  private get unsaved(): UnsavedArticle[] {
    const { fileId } = this.state
    const isShown = this.isChanged && fileId !== ''
    return [
      ...this.saves.all,
      ...(isShown ? [{ article: { fileId, ...this.sheet.read() }, basedOn: this.stored.at }] : []),
    ]
  }

  /** From now on that waits for the next page. @param isShown the sheet can be read */
  keepForReload(isShown: boolean): void {
    keepArticles(() => (isShown ? this.unsaved : this.saves.all))
  }

  /** Text or title may have changed: what isn't saved is kept for the next page a moment later. */
  noteChange(): void {
    if (this.isChanged) keptArticles.writeSoon(() => this.sheet.prepare())
  }

  private get isChanged(): boolean {
    return this.state.phase === 'open' && this.sheet.version !== this.stored.version
  }

  /** Shows the article of a file; the open one is read anew. One that is being written gets the file as its own. */
  async open(fileId: string): Promise<ArticleRecord | null> {
    if (this.stream) {
      this.stream.fileId = fileId
      return null
    }
    void this.keep()
    return this.load(fileId)
  }

  /** After a failed load. */
  retry(): Promise<ArticleRecord | null> {
    return this.load(this.state.fileId)
  }

  /** Answers null if nothing was stored, be it for lack of a file. */
  async save(): Promise<SavedArticle | null> {
    const { phase, fileId } = this.state
    if (phase !== 'open' || !fileId) return null
    const { loads } = this
    const { version } = this.sheet
    const text = (version === this.stored.version && this.stored.text) || this.sheet.read()
    this.store.setState({ save: 'running' })
    const saved = await this.saves.save({ fileId, ...text }, this.service(), this.stored.at)
    if (loads !== this.loads) return saved // something else stands there by now
    if (saved) {
      this.stored = { version, text, at: saved.uploadTime }
      this.sheet.takeSaved(saved)
    }
    this.store.setState({ save: saved ? 'done' : 'failed' })
    return saved
  }

  /** Saves what has been changed since. */
  async keep(): Promise<void> {
    if (this.isChanged) await this.save()
  }

  /** The same without haste: nobody waits for it. */
  async keepQuietly(): Promise<void> {
    if (this.isChanged) await this.sheet.prepare()
    await this.keep()
  }

  /** Makes an older text the newest version. What wasn't saved yet becomes one before it. */
  async restore(text: ArticleText): Promise<boolean> {
    const { phase, fileId } = this.state
    if (phase !== 'open' || !fileId) return false
    this.sheet.setEditable(false)
    const isKept = !this.isChanged || (await this.save())
    const saved = isKept && (await this.saves.save({ fileId, ...text }, this.service()))
    if (saved) return Boolean(await this.load(fileId))
    if (isKept) this.saves.forget(fileId) // the user is told that it failed: it must not happen later
    this.sheet.setEditable(this.state.phase === 'open')
    return false
  }

  /** Copies the stored article into the personal space and answers what the service says to it. */
  async uploadToPersonalSpace(): Promise<string | null> {
    const { fileId } = this.state
    if (!fileId) return null
    try {
      const { code, message } = await this.service().uploadArticleToOss({ fileId })
      if (code === 200) return message
      console.error('上传文章到OSS失败:', message)
    } catch (error) {
      console.error('上传文章到OSS时发生错误:', error)
    }
    return null
  }

  /** The assistant begins an article, or has found its title. */
  streamTitle(title: string): void {
    this.begin().title = title
    this.sheet.showTitle(title)
  }

  /** @param markdown all that has been written so far; may come a hundred times a second */
  streamText(markdown: string): void {
    this.begin()
    this.sheet.grow(markdown)
  }

  /**
   * The answer is over, and no file will be named any more. Without a file of its own the article gives way to the one
   * before; if there was none, it stays to be copied.
   * @param markdown the whole article; nothing if it was broken off
   * @param fileId its file, if that was named before the text began
   */
  async endStream(markdown = '', fileId = this.stream?.fileId): Promise<void> {
    const { title, before } = this.begin()
    this.stream = undefined
    const isWhole = markdown.trim() !== ''
    const file = fileId || before.fileId
    if (file) {
      const held = before.fileId === file ? before.content : undefined
      const written = { title, content: markdown, isNamed: Boolean(fileId), before: held }
      await this.load(file, isWhole ? written : undefined)
    } else if (!isWhole || (await this.sheet.show({ title, content: markdown }))) this.hold('')
  }

  /** The editor goes. */
  leave(): void {
    void this.keep()
    this.loads++
  }

  /** The user would rather lose what can't be stored than stay. */
  forget(): void {
    this.stored = { version: this.sheet.version }
    this.saves.forget(this.state.fileId)
  }

  private begin(): Stream {
    if (this.stream) return this.stream
    void this.keep()
    const { phase, fileId } = this.state
    const content = phase === 'open' && fileId ? this.sheet.read().content : undefined
    this.loads++
    this.sheet.setEditable(false)
    this.sheet.clear()
    this.store.setState({ phase: 'streaming', fileId: '', save: 'done' })
    return (this.stream = { before: { fileId, content }, title: '' })
  }

  private async load(fileId: string, written?: Written): Promise<ArticleRecord | null> {
    const load = ++this.loads
    const isReloaded = this.state.fileId === fileId && this.state.phase === 'open'
    this.sheet.setEditable(false)
    if (!isReloaded && !written) this.sheet.clear()
    this.store.setState({ phase: 'loading', fileId, save: 'done' })
    await this.saves.settle(fileId)
    const record = load === this.loads ? await fetchArticle(fileId, this.service()) : null
    if (load !== this.loads) return null
    const isWritten = written && belongs(written, record)
    if (!record && !isWritten) {
      this.store.setState({ phase: 'failed' })
      return null
    }
    const unsaved = isWritten
      ? { ...written, title: written.title || record?.title }
      : this.saves.unsaved(fileId, record?.uploadTime)
    const article: ArticleRecord = { ...record, ...(unsaved && { richContent: undefined, ...unsaved }) }
    if (!(await this.sheet.show(article)) || load !== this.loads) return null
    this.hold(fileId, article, !unsaved)
    if (unsaved) void this.save()
    return article
  }

  /** From now on the text can be edited. */
  private hold(fileId: string, article: ArticleRecord = {}, isStored = false): void {
    const { title = '', content = '', richContent, uploadTime: at } = article
    const text = { title, content, ...(richContent && { richContent }) }
    this.stored = isStored ? { version: this.sheet.version, text, at } : { at }
    this.store.setState({ phase: 'open', fileId })
    this.sheet.setEditable(true)
  }
}

/** Whether the text that was just written is the file's, and not what the service has: nothing, a part, or an older one. */
function belongs({ content, isNamed, before }: Written, stored: ArticleRecord | null): boolean {
  if (!stored) return isNamed
  const there = (stored.content ?? '').trim()
  if (!there && !stored.richContent) return true
  return isNamed && there !== content.trim() && (content.includes(there) || there === before?.trim())
}

/** The service's client has told the user why it failed. */
async function fetchArticle(fileId: string, service: ArticleService): Promise<ArticleRecord | null> {
  try {
    const { code, message, data } = await service.getArticle({ fileId })
    if (code === 200 && data) return data
    console.error('获取文章失败:', message)
  } catch (error) {
    console.error('获取文章时发生错误:', error)
  }
  return null
}
