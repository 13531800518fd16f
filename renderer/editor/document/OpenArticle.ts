import { createStore } from 'zustand/vanilla'
import type { ArticleRecord, ArticleService, ArticleToSave, SavedArticle, ServiceTime } from '../records'
import { ArticleSaves, type OwnText } from './ArticleSaves'
import { keepArticles, keptArticles, takeKeptArticles, type UnsavedArticle } from './keptArticles'
import { isSame, Lineage } from './Lineage'
import { tellTabs } from './otherTabs'
import { inTime } from './patience'
import { pauseInWriting } from './pauseInWriting'
import type { ArticleText, Sheet } from './Sheet'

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

/** Why something would be lost: the text has no file, the service hasn't taken it, or a file hasn't arrived in it. */
export type Loss = 'noFile' | 'notSaved' | 'uploading'

/** The user, who has the last word on what can't be saved. */
export interface Writer {
  /** Resolves when the user isn't writing: questions that open by themselves wait for that. */
  pause(): Promise<void>
  agreesToLose(loss: Loss, by: 'closing' | 'replacing'): Promise<boolean>
  /** Hands over a text that was left by a page or an editor, and that has no file or may be older than the one there. */
  offer(article: ArticleToSave): void
  /** Somebody else has stored a newer text than the one that this has grown from. True: this one is saved over it. */
  prefersOwn(article: ArticleToSave, stored: ArticleRecord): Promise<boolean>
  /** What was written while the assistant thought has given way to its article. Only the version history has it. */
  tellReplaced(fileId: string): void
}

/** An article that the assistant is writing. */
interface Stream {
  title: string
  text: string
  /** The turn in which it took the sheet. It goes on unseen once another text has taken it. */
  turn?: number
  /** The stored texts that were opened meanwhile. The service may store the article before its answer ends. */
  opened: string[]
  /** The user is being asked whether it may take the sheet. */
  asking?: Promise<void>
}

/** A whole article that the assistant has written for a file. */
interface Written {
  title: string
  content: string
  /** What its file held before. */
  before?: string
}

/** Stands for the file when a text without one is kept for the next page. */
export const NO_FILE = 'no file'

/** For all editors: a text that couldn't be stored outlives its editor. */
const allSaves = new ArticleSaves(
  takeKeptArticles,
  () => keptArticles.writeSoon(),
  (fileId, storedAt) => tellTabs({ fileId, storedAt }),
  pauseInWriting,
)

const createOrigin = (): OwnText => ({ article: { fileId: '', title: '', content: '' }, lineage: new Lineage() })

/**
 * The article in the editor. It alone loads and saves, and holds two rules whatever its callers do:
 * - A stored article is only replaced by what the user made of it, or by a whole article written for that very file.
 * - Whatever can be typed into is saved, or the user is asked before it goes.
 * Nor does it save over a text that somebody else has stored, as soon as it has heard of that: the user is asked.
 */
export class OpenArticle {
  readonly store = createStore<ArticleState>(() => ({ phase: 'open', fileId: '', save: 'done' }))
  /** Counts the texts that took the sheet. Whoever has waited goes on only if it is still its turn. */
  private turn = 0
  private stream?: Stream
  /** The file that a stream has taken the sheet from. */
  private before: { fileId: string; content?: string; wasWrittenOn?: boolean } = { fileId: '' }
  /** The sheet's version that the assistant knows, while it answers. */
  private asked?: object
  /** By file, until that is opened: then it shows whether the service has stored them itself. */
  private readonly written = new Map<string, Written>()
  /** The sheet's version that needs no saving: it was loaded, handed to `saves`, or given up. */
  private settled?: object
  /** What the sheet's text has grown from: what was loaded, or was handed to `saves` last. */
  private origin = createOrigin()
  private asking?: Promise<boolean>
  private hasLeft = false
  private readonly endListening: () => void

  constructor(
    private readonly sheet: Sheet,
    private readonly service: () => ArticleService,
    private readonly writer: Writer,
    private readonly saves = allSaves,
  ) {
    this.settled = sheet.version
    this.endListening = saves.follow({
      onStored: (fileId, saved) => this.takeSaved(fileId, saved),
      onNewer: (fileId, stored) => {
        if (this.state.phase === 'open' && fileId === this.state.fileId) void this.choose(stored)
      },
      // it may have been opened while it waited
      onDropped: (text) => {
        const { fileId } = this.state
        if (text === this.origin && text.article.fileId === fileId && !this.isChanged) void this.load(fileId)
      },
    })
  }

  get state(): ArticleState {
    return this.store.getState()
  }

  /** This sheet holds text that the service doesn't have. */
  get isUnsaved(): boolean {
    const { phase, fileId } = this.state
    if (!fileId) return this.isChanged && !this.sheet.isBlank
    return this.isChanged || (phase === 'open' && this.saves.waitingFor(fileId) !== undefined)
  }

  /** Texts of this editor or of closed ones are on their way to the service, or wait for another try. */
  get hasWaitingSaves(): boolean {
    return this.saves.all.length > 0
  }

  private get isChanged(): boolean {
    return this.state.phase === 'open' && !(this.settled && this.sheet.isAt(this.settled))
  }

  private get text(): ArticleToSave {
    return this.isChanged ? { fileId: this.state.fileId, ...this.sheet.read() } : this.origin.article
  }

  /** What another text on the sheet would destroy. That of a file is safe in `saves`. */
  get loss(): Loss | undefined {
    if (!this.state.fileId && this.isUnsaved) return 'noFile'
    return this.sheet.isUploading ? 'uploading' : undefined
  }

  /** What would go with the page. */
  private get unsaved(): UnsavedArticle[] {
    const fileId = this.state.fileId || (this.isUnsaved ? NO_FILE : '')
    const isShown = this.isChanged && fileId !== ''
    return [
      ...this.saves.all.filter(({ article }) => !isShown || article !== this.origin.article),
      ...(isShown ? [{ article: { fileId, ...this.sheet.read() }, basedOn: this.origin.lineage.storedAt }] : []),
    ]
  }

  /** From now on that waits for the next page. @param isShown the sheet can be read */
  keepForReload(isShown: boolean): void {
    keepArticles(() => (isShown ? this.unsaved : this.saves.all))
  }

  /** Text or title may have changed: what isn't saved is kept for the next page a moment later. */
  noteChange(): void {
    if (this.state.phase === 'open') keptArticles.writeSoon(() => this.sheet.prepare())
  }

  /**
   * Offers the texts without a file that earlier pages have left. Any editor does: a conversation without a document has no
   * card by which its own could be opened again.
   */
  offerKept(): void {
    for (const { article } of this.saves.takeKept?.(NO_FILE) ?? []) this.writer.offer(article)
  }

  /** Shows the article of a file; the open one is read anew. Null: it isn't shown. */
  async open(fileId: string): Promise<ArticleRecord | null> {
    if (this.loss && !(await this.mayReplace())) return null
    void this.keep()
    return this.load(fileId)
  }

  /** Shows a file that nobody has asked for, so it gives way: to a text that would be lost, and to a stream. */
  suggest(fileId: string): void {
    if (this.state.phase === 'streaming' && this.stream) {
      if (this.before.fileId !== fileId) this.before = { fileId }
    } else if (!this.loss && fileId !== this.state.fileId) void this.open(fileId)
  }

  /**
   * Another tab, another computer or an answer may have written the open file: an unchanged sheet takes the newer text. A
   * changed one asks the user.
   * @param isQuiet tells the user nothing if the service can't be asked
   */
  async readAgain(isQuiet = false): Promise<void> {
    await this.untilLoaded()
    const { turn, saves } = this
    const { phase, fileId } = this.state
    if (this.hasLeft || !fileId) return
    if (phase === 'failed') await this.load(fileId)
    if (phase !== 'open') return
    await saves.settle(fileId)
    const { lineage } = this.origin
    const { storedAt } = lineage
    const stored = await saves.read(fileId, this.service(), isQuiet)
    if (!stored || fileId !== this.state.fileId) return
    // what took the sheet meanwhile may be older than the news
    if (turn !== this.turn || storedAt !== lineage.storedAt || saves.isSending(fileId)) return this.readAgain(isQuiet)
    const isNews = lineage.isOlderThan(stored.uploadTime)
    if (isNews && this.isUnsaved) await this.save() // which compares them, and may ask
    else if (lineage.includes(stored)) {
      lineage.take(stored)
      if (isNews) this.sheet.takeSaved(stored)
    } else if (this.loss) {
      const { version } = this.sheet
      await this.writer.pause()
      if (version !== this.sheet.version) return this.readAgain(isQuiet)
      await this.choose(stored)
    } else {
      const { isWrittenOn } = this
      if ((await this.load(fileId, stored)) && isWrittenOn) this.writer.tellReplaced(fileId)
    }
  }

  /** The user is back at the window: another computer may have written the file since the service told of it. */
  async readAfterAbsence(): Promise<void> {
    const { phase, fileId } = this.state
    if (phase === 'open' && fileId && this.saves.isOutOfDate(fileId)) await this.readAgain(true)
  }

  /** Another tab has heard of a newer text. */
  async takeNews(fileId: string, storedAt: ServiceTime): Promise<void> {
    this.saves.takeNews(fileId, storedAt)
    if (fileId === this.state.fileId) await this.readAgain()
  }

  private untilLoaded(): Promise<void> {
    return new Promise((resolve) => {
      if (this.state.phase !== 'loading') return resolve()
      const end = this.store.subscribe(({ phase }) => {
        if (phase === 'loading') return
        end()
        resolve()
      })
    })
  }

  /** The user says which text stays: what was written here up to the answer, or what somebody else has stored. */
  private async choose(stored: ArticleRecord): Promise<void> {
    const { text, turn } = this
    const ask = async (): Promise<boolean> => {
      const prefersOwn = !isSame(text, stored) && (await this.writer.prefersOwn(text, stored))
      if (!prefersOwn && turn === this.turn) this.settled = this.sheet.version
      return prefersOwn
    }
    const unseen = this.saves.choose(this.origin, stored, ask())
    void this.hand()
    for (const article of await unseen) this.writer.offer(article)
  }

  /** A question goes: what is written from now on, the assistant doesn't know. */
  noteQuestion(): void {
    this.asked = this.state.phase === 'open' ? this.sheet.version : undefined
  }

  private get isWrittenOn(): boolean {
    return this.asked !== undefined && !this.sheet.isAt(this.asked)
  }

  /** After a failed load. */
  retry(): Promise<ArticleRecord | null> {
    return this.open(this.state.fileId)
  }

  /** Sends nothing that is unchanged. Null: the service doesn't have the text, be it for lack of a file. */
  async save(): Promise<SavedArticle | null> {
    const { phase, fileId } = this.state
    if (phase !== 'open' || !fileId) return null
    if (!this.isUnsaved) return {}
    const { turn } = this
    const saving = this.isChanged ? this.hand() : this.saves.send(fileId)
    this.store.setState({ save: 'running' })
    const saved = await saving
    if (turn === this.turn) this.store.setState({ save: saved ? 'done' : 'failed' })
    return saved
  }

  /** Hands the sheet's text to `saves`, in place of the one that it has grown from. */
  private hand(): Promise<SavedArticle | null> {
    const { origin, sheet } = this
    this.origin = { article: this.text, lineage: origin.lineage }
    this.settled = sheet.version
    return this.saves.save(this.origin, this.service(), origin)
  }

  /** Saves for a caller that goes on whatever comes of it. */
  async keep(): Promise<void> {
    await this.save()
  }

  /** The same without haste: nobody waits for it. */
  async keepQuietly(): Promise<void> {
    if (this.isChanged) await this.sheet.prepare()
    await this.keep()
  }

  /** Gets the ids that exported files name the article by. The service gives them with its first save. */
  async fetchIds(): Promise<boolean> {
    const { turn } = this
    const { lineage } = this.origin
    const { storedAt } = lineage
    const { phase, fileId } = this.state
    if (phase !== 'open') return false
    // the sheet may show an older text than the service has by now
    const record = this.isUnsaved ? null : await this.saves.read(fileId, this.service())
    if (turn !== this.turn) return false
    if (this.isUnsaved || storedAt !== lineage.storedAt) return Boolean(await this.save())
    if (!record) return false
    if (!record.produceId || !record.propagateId) return this.saveOnce({ fileId, ...textOf(record) }, record)
    this.sheet.takeSaved(record)
    return true
  }

  /**
   * Makes an older text the newest version of its file, whatever is there by now. What wasn't saved yet becomes one before
   * it. The sheet may hold another article since the versions were listed.
   */
  async restore(article: ArticleToSave): Promise<boolean> {
    const isShown = (): boolean => this.state.phase === 'open' && this.state.fileId === article.fileId
    if (isShown() && this.loss === 'uploading' && !(await this.mayReplace())) return false
    if (!isShown()) return this.restoreUnseen(article)
    const turn = ++this.turn
    this.sheet.setEditable(false)
    void this.keep()
    const isRestored = await this.saveOnce(article)
    if (turn !== this.turn) return isRestored
    if (isRestored) return Boolean(await this.load(article.fileId))
    this.sheet.setEditable(true)
    return false
  }

  private async restoreUnseen(article: ArticleToSave): Promise<boolean> {
    const { turn } = this
    const isRestored = await this.saveOnce(article)
    if (isRestored && turn === this.turn) await this.open(article.fileId)
    return isRestored
  }

  /** Copies a stored article into the personal space and answers what the service says to it. */
  async uploadToPersonalSpace({ fileId } = this.state): Promise<string | null> {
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
    const stream = this.begin()
    stream.title = title
    if (stream.turn === this.turn) this.sheet.showTitle(title)
  }

  /** @param markdown all that has been written so far; may come a hundred times a second */
  streamText(markdown: string): void {
    const stream = this.begin()
    stream.text = markdown
    if (stream.turn === this.turn) this.sheet.grow(markdown)
  }

  /**
   * The answer is over. An article that isn't whole, or has no file of its own, gives way to the one before; if there was
   * none, it stays to be copied.
   * @param markdown the whole article; nothing if it was broken off
   * @param fileId the file that it was written for
   */
  async endStream(markdown = '', fileId = ''): Promise<void> {
    const stream = this.begin()
    this.stream = undefined
    const { title } = stream
    const own = markdown.trim() && fileId
    const before = this.before.fileId === own ? this.before.content : undefined
    const isNew = own && !stream.opened.includes(markdown.trim())
    if (isNew) this.written.set(own, { title, content: markdown, before })
    if (stream.asking) await stream.asking
    const { turn } = this
    if (stream.turn !== turn) {
      if (isNew && own === this.state.fileId) await this.open(own)
      else if (own && own === this.before.fileId) void this.saves.read(own, this.service()) // other tabs may show it
    } else if (own || this.before.fileId) {
      const { fileId: former, wasWrittenOn } = this.before
      if ((await this.load(own || former)) && own === former && wasWrittenOn) this.writer.tellReplaced(own)
    } else if ((await this.sheet.show({ title, content: markdown || stream.text })) && turn === this.turn) this.hold()
  }

  /**
   * Saves, and asks about what would be lost all the same. True: the editor may go.
   * @param onWaited the save has ended, or is waited for no longer
   */
  async mayClose(onWaited?: () => void): Promise<boolean> {
    const isSaved = await inTime(this.save())
    const question = this.saves.choiceOf(this.state.fileId) ?? this.asking
    if (question) {
      await question
      return this.mayClose(onWaited)
    }
    onWaited?.()
    if (this.hasLeft) return false
    const loss = this.loss ?? (!isSaved && this.isUnsaved ? 'notSaved' : undefined)
    if (!loss) return true
    const { turn } = this
    if (!(await this.writer.agreesToLose(loss, 'closing'))) return false
    this.sheet.dropUploads()
    if (loss === 'uploading' || turn !== this.turn) return true
    this.settled = this.sheet.version
    this.saves.forget(this.state.fileId)
    return true
  }

  /** The editor goes, whether it may or not. */
  leave(): void {
    if (this.loss === 'noFile') this.writer.offer({ fileId: NO_FILE, ...this.sheet.read() })
    void this.keep()
    this.turn++
    this.hasLeft = true
    this.endListening()
  }

  /** One question serves all that want the sheet while it is open. */
  private async mayReplace(): Promise<boolean> {
    this.asking ??= this.askToReplace()
    const agrees = await this.asking
    this.asking = undefined
    return agrees && !this.hasLeft
  }

  private async askToReplace(): Promise<boolean> {
    await this.writer.pause()
    const { loss, hasLeft } = this // what was on its way may have arrived
    return !loss || (!hasLeft && this.writer.agreesToLose(loss, 'replacing'))
  }

  private begin(): Stream {
    if (this.stream) return this.stream
    const stream: Stream = (this.stream = { title: '', text: '', opened: [] })
    if (this.loss) stream.asking = this.mayReplace().then((may) => (may ? this.showStream(stream) : undefined))
    else this.showStream(stream)
    return stream
  }

  private showStream(stream: Stream): void {
    void this.keep()
    const { phase, fileId } = this.state
    if (phase !== 'streaming')
      this.before =
        phase === 'open' && fileId
          ? { fileId, content: this.sheet.read().content, wasWrittenOn: this.isWrittenOn }
          : { fileId }
    stream.turn = this.takeSheet('streaming', '')
    this.sheet.clear()
    if (stream.title) this.sheet.showTitle(stream.title)
    if (stream.text) this.sheet.grow(stream.text)
  }

  private takeSheet(phase: 'loading' | 'streaming', fileId: string): number {
    this.store.setState({ phase, fileId, save: 'done' })
    this.origin = createOrigin()
    this.asked = undefined
    this.sheet.setEditable(false)
    this.sheet.dropUploads() // those that have failed
    return ++this.turn
  }

  /** @param known what the service has, if it was just asked */
  private async load(fileId: string, known?: ArticleRecord): Promise<ArticleRecord | null> {
    const { phase, fileId: shown } = this.state
    const isShown = phase === 'streaming' ? this.written.has(fileId) : phase === 'open' && shown === fileId
    const turn = this.takeSheet('loading', fileId)
    if (!isShown) this.sheet.clear()
    const record = known ?? (await this.fetchNewest(fileId))
    if (turn !== this.turn) return null
    this.stream?.opened.push(record?.content?.trim() ?? '')
    const lineage = new Lineage(record ?? {})
    this.saveMissing(fileId, record, lineage)
    const waiting = this.saves.waitingFor(fileId)
    if (!record && !waiting) {
      this.store.setState({ phase: 'failed' })
      return null
    }
    const article: ArticleRecord = { ...record, ...(waiting && { richContent: undefined, ...waiting.article }) }
    this.origin = waiting ?? { article: { fileId, ...textOf(article) }, lineage }
    if (!(await this.sheet.show(article)) || turn !== this.turn) return null
    this.hold(this.sheet.version)
    if (waiting) void this.keep()
    return article
  }

  /** Doesn't wait for a save, which may take minutes. But if one ends meanwhile, the answer may be older than it. */
  private async fetchNewest(fileId: string): Promise<ArticleRecord | null> {
    const wasWaiting = this.saves.waitingFor(fileId)
    const record = await this.saves.read(fileId, this.service())
    return wasWaiting && !this.saves.waitingFor(fileId) ? this.fetchNewest(fileId) : record
  }

  /** Saves what the stored article lacks: the text that an earlier page has left, and the one that was just written. */
  private saveMissing(fileId: string, stored: ArticleRecord | null, lineage: Lineage): void {
    const { saves } = this
    const kept = stored ? (saves.takeKept?.(fileId) ?? []) : []
    // if the service has this one, the others are older than the stored text
    const newest = saves.waitingFor(fileId) ? undefined : kept.findLast(({ basedOn }) => basedOn === lineage.storedAt)
    for (const one of kept.filter(({ article }) => !isSame(article, stored!)))
      if (one === newest) void saves.save({ article: one.article, lineage }, this.service())
      else this.writer.offer(one.article)
    const written = this.written.get(fileId)
    this.written.delete(fileId)
    const before = saves.waitingFor(fileId)
    if (!written || !(before || isMissing(written, stored))) return
    const article = { fileId, title: written.title || stored?.title || '', content: written.content }
    const text = { article, lineage: before?.lineage ?? lineage }
    text.lineage.expect(article) // the service may store it, too
    void saves.save(text, this.service())
  }

  /** For a text whose failure the user is told of: it must not be stored later. @param over what is there, if that matters */
  private async saveOnce(article: ArticleToSave, over?: ArticleRecord): Promise<boolean> {
    const text = { article, lineage: new Lineage(over) }
    const saved = await this.saves.save(text, this.service())
    this.saves.drop(text)
    return Boolean(saved)
  }

  private takeSaved(fileId: string, saved: SavedArticle): void {
    if (fileId !== this.state.fileId || this.state.phase !== 'open') return
    this.sheet.takeSaved(saved)
    if (!this.saves.waitingFor(fileId)) this.store.setState({ save: 'done' })
  }

  /** From now on the text can be edited. @param settled the sheet's version, if the service has that text */
  private hold(settled?: object): void {
    this.settled = settled
    this.store.setState({ phase: 'open' })
    this.sheet.setEditable(true)
  }
}

const textOf = ({ title = '', content = '', richContent }: ArticleRecord): ArticleText => ({
  title,
  content,
  ...(richContent && { richContent }),
})

/** Whether the service has, in place of the article that was just written, nothing, a part of it, or the one before. */
function isMissing({ content, before }: Written, stored: ArticleRecord | null): boolean {
  if (!stored) return true
  const there = (stored.content ?? '').trim()
  return there !== content.trim() && (content.includes(there) || there === before?.trim())
}
