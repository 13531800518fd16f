/**
 * A user does things at random in the editor and in a second tab with the same documents, while the service answers late,
 * never, refuses and breaks off, and while the application is killed and started again. Whatever happens:
 * 1. A stored article is only replaced by what the user made of it, or by a whole article written for that very file.
 * 2. Whatever can be typed into is saved, or the user is asked before it goes.
 * 3. Every question that was asked stands in the conversation once, also when the editor is closed and opened again.
 * 4. Nothing is stored over a newer text that the page has heard of, unless the user wants it. Nor is the user asked about a
 *    text that the own one has grown from.
 *
 * Texts tell where they come from: "<f1 7 end> u8 *9" is article 7, written for file f1 and whole, with a typed word and
 * then a formatting.
 * `WALKS=20000` in the environment tries more seeds.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ChatCompletionRequest, ChatStreamEvent } from '../../../shared/service/editor'
import { ChatApiService } from '../chat/ChatApiService'
import { createUserMessage } from '../chat/chatMessages'
import type { ChatContent, EditorChatMessage } from '../chat/EditorChatMessage'
import { ArticleSaves } from '../document/ArticleSaves'
import { FakeSheet } from '../document/FakeSheet'
import { keepArticles, keptArticles, takeKeptArticles } from '../document/keptArticles'
import { NO_FILE, OpenArticle, type Writer } from '../document/OpenArticle'
import type { ArticleRecord, ArticleService, ArticleToSave, EditorApiResponse } from '../records'
import { EditorChat, knowsDocument } from './EditorChat'
import { fileIdOf } from './messageList'

const WALKS = Number(process.env.WALKS ?? 200)
const STEPS = 150
/** So long the service's client waits for an answer, in milliseconds. */
const TIME_LIMIT = 600_000

/** What the user has done to it: typed words and formatting. */
const deedsIn = (text: string): string[] => text.match(/[u*]\d+/g) ?? []
/** With its formatting, if it has one. */
const textOf = ({ content = '', richContent }: ArticleRecord): string => richContent || content
/** As the service has it: what the assistant has written and nobody has changed is Markdown only. */
const asStored = (text: string): Pick<ArticleRecord, 'content' | 'richContent'> => ({
  content: text.replaceAll(/ \*\d+/g, ''),
  ...(deedsIn(text).length > 0 && { richContent: text }),
})
const articleIn = (text: string): string => /^<.*?>/.exec(text)?.[0] ?? ''
const fileOf = (text: string): string | undefined => /^<(f\d+) \d+ end>/.exec(text)?.[1]
const numberOf = (text: string): number => Number(/^<\S+ (\d+)/.exec(text)?.[1] ?? 0)
const never = (): Promise<never> => new Promise(() => {})

/** One life of a tab's page. */
class Page {
  isKilled = false

  /** @param unread articles that it has sent, or that an earlier life has, without having read what their file held */
  constructor(
    readonly name: string,
    readonly unread = new Set<string>(),
  ) {}

  /** As long as the user goes on writing, no question opens by itself. */
  pause = async (): Promise<void> => {}
  readonly saves = new ArticleSaves(takeKeptArticles, undefined, undefined, () => this.pause())
  /** What the service has told it last of each file. Of answers that cross each other it may take any. */
  private readonly heard = new Map<string, { at: number; text: string }[]>()
  /** When that was. */
  private readonly times = new Map<string, number>()

  /** @param asked when the request went, @param at when its answer came */
  hear(fileId: string, text: string, asked: number, at: number): void {
    const crossed = (this.heard.get(fileId) ?? []).filter((one) => one.at > asked)
    this.heard.set(fileId, [...crossed, { at, text }])
    this.times.set(fileId, Date.now())
  }

  knows(text: string): boolean {
    return this.heard.get(fileOf(text) ?? '')?.at(-1)?.text === text
  }

  /** Another computer may have written the file since the service has told of it. */
  mustAskBefore(fileId: string, own: string): boolean {
    return !this.unread.has(articleIn(own)) && Date.now() - (this.times.get(fileId) ?? 0) > 60_000
  }

  /** The last reading has failed. */
  forget(fileId: string): void {
    this.heard.delete(fileId)
  }

  /** What it has heard of and that the text hasn't grown from. */
  newerThan(fileId: string, own: string): string | undefined {
    const heard = this.heard.get(fileId)
    if (!heard) this.unread.add(articleIn(own))
    if (!heard || this.unread.has(articleIn(own)) || deedsIn(own).length === 0) return undefined
    const isOlder = ({ text }: { text: string }): boolean =>
      numberOf(own) < numberOf(text) || (numberOf(own) === numberOf(text) && !own.startsWith(text))
    return heard.every(isOlder) ? heard.at(-1)?.text : undefined
  }
}

/** The service, and all that takes time. It remembers what the user did, to judge what is stored. */
class World {
  readonly log: string[] = []
  readonly faults: string[] = []
  /** What happens next, in any order. */
  readonly pending: (() => void)[] = []
  /** The versions of each file. */
  readonly files = new Map<string, string[]>()
  /** Of each text. */
  readonly titles = new Map<string, string>()
  /** Texts that the editor may store. */
  readonly allowed = new Set<string>()
  /** What the user has done and not given up, each with the text that it ended. */
  readonly owed = new Map<string, string>()
  /** In which page. */
  readonly typedIn = new Map<string, Page>()
  /** Texts over which the user wants an older or an own one. */
  readonly overruled = new Set<string>()
  /** Files that are stored once more as they are, for the ids that an export needs. */
  readonly exported = new Set<string>()
  /** Older versions that the user wants back. */
  readonly restored = new Set<string>()
  /** Files whose typed words may be found in older versions only. */
  readonly turnedBack = new Set<string | undefined>()
  /** That of the editor with the assistant. */
  page = new Page('A1')
  readonly history: EditorChatMessage[] = []
  /** Questions that were taken. Some are the same. */
  asked: string[] = []
  /** By their request: the service has them, and tells of them soon. */
  private readonly arrived = new Map<string, () => void>()
  private readonly kept = new Set<string>()
  isReliable = false
  /** Some services don't tell when a text was stored, or not in their answer to a save. */
  readonly tellsTimes: 'always' | 'when read' | 'never'
  private count: number
  private state: number

  constructor(readonly seed: number) {
    this.count = seed * 1_000 // a late answer of another walk means none of this one's files
    this.state = Math.imul(seed, 0x9e3779b1)
    this.tellsTimes = seed % 8 === 0 ? 'never' : seed % 8 === 1 ? 'when read' : 'always'
    for (let documents = this.below(3); documents > 0; documents--) {
      const fileId = `f${this.next()}`
      this.files.set(fileId, [`<${fileId} ${this.next()} end>`])
      this.record(fileId)
    }
  }

  next = (): number => ++this.count

  below(limit: number): number {
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0
    return Math.floor((this.state / 2 ** 32) * limit)
  }

  pick = <T>(list: readonly T[]): T | undefined => list[this.below(list.length)]
  later = (): Promise<void> => new Promise((resolve) => this.pending.push(resolve))
  fails = (): boolean => !this.isReliable && this.below(4) === 0

  goOn(): void {
    this.pending.splice(this.below(this.pending.length), 1)[0]?.()
  }

  giveUp(isMeant: (text: string, by?: Page) => boolean): void {
    for (const [deed, text] of this.owed) if (isMeant(text, this.typedIn.get(deed))) this.owed.delete(deed)
  }

  /**
   * Both the request and its answer take their time. Of a killed page's last requests some arrive, and it hears no answer.
   * Now and then the answer never comes, whatever has become of the request.
   */
  private async call<T>(page: Page, what: string, act: () => T): Promise<EditorApiResponse<T>> {
    if (page.isKilled) return never()
    await this.later()
    if (page.isKilled && this.below(2)) return never()
    const isRefused = this.fails()
    const isUnanswered = !this.isReliable && this.below(20) === 0
    this.log.push(`${page.name}: ${what}${isRefused ? ' (refused)' : ''}${isUnanswered ? ' (unanswered)' : ''}`)
    const answer = isRefused ? { code: 500, message: 'no' } : { code: 200, message: '', data: act() }
    if (isUnanswered) await new Promise((resolve) => setTimeout(resolve, TIME_LIMIT))
    else await this.later()
    if (page.isKilled) return never()
    this.log.push(`${page.name} hears: ${what}`)
    if (isUnanswered) throw new Error('no answer in time')
    return answer
  }

  fault(text: string): void {
    this.faults.push(text)
    this.log.push(`!!! ${text}`)
  }

  storeText(fileId: string, text: string): void {
    this.log.push(`${fileId} becomes ${text}`)
    const versions = this.files.get(fileId)!
    const newest = versions.at(-1)!
    if (numberOf(text) <= numberOf(newest) && !text.startsWith(newest)) this.turnedBack.add(fileId)
    if (newest !== text) versions.push(text)
  }

  private timeOf(fileId: string, isTold: boolean): { uploadTime?: number } {
    return isTold ? { uploadTime: this.files.get(fileId)!.length } : {}
  }

  articlesFor = (page: Page): ArticleService => ({
    getArticle: async ({ fileId }) => {
      const asked = this.next()
      const answer = await this.call(page, `get ${fileId}`, () => {
        const text = this.files.get(fileId)!.at(-1)!
        return { title: this.titles.get(text), ...asStored(text), ...this.timeOf(fileId, this.tellsTimes !== 'never') }
      })
      if (answer.data) page.hear(fileId, textOf(answer.data), asked, this.next())
      else page.forget(fileId)
      return answer
    },
    saveArticle: async (article, mayRepeat) => {
      const { fileId, title } = article
      const text = textOf(article)
      for (;;) {
        if (page.isKilled) return never()
        this.judge(page, article)
        const asked = this.next()
        const isCutOff = !this.isReliable && this.below(6) === 0
        if (isCutOff && this.below(2)) await this.later() // before the request has arrived
        else {
          const answer = await this.call(page, `save ${fileId} ${text}`, () => {
            this.storeText(fileId, text)
            this.titles.set(text, title)
            return this.timeOf(fileId, this.tellsTimes === 'always')
          })
          if (answer.data && !isCutOff) page.hear(fileId, text, asked, this.next())
          if (!isCutOff) return answer
        }
        if (mayRepeat && !(await mayRepeat())) throw new Error('not repeated')
        this.log.push(`${page.name} repeats its save`)
      }
    },
    uploadArticleToOss: () => Promise.reject(new Error('unused')),
  })

  private judge(page: Page, { fileId, ...article }: ArticleToSave): void {
    const own = textOf(article)
    if (fileOf(own) !== fileId && articleIn(own)) this.faults.push(`rule 1: ${own} sent to ${fileId}`)
    const isExported = this.exported.has(fileId) && this.files.get(fileId)!.includes(own)
    if (!this.allowed.has(own) && !isExported) this.faults.push(`rule 1: nobody made "${own}" for ${fileId}`)
    const newer = page.newerThan(fileId, own)
    // what is typed on a version that the user wants back goes with it
    const isRestored = [...this.restored].some((text) => (text ? own.startsWith(text) : !articleIn(own)))
    const last = page.saves.waitingFor(fileId)
    const comesAgain = newer && last && textOf(last.article).startsWith(newer)
    if (newer && this.tellsTimes === 'always' && !isRestored && !comesAgain && !this.overruled.has(newer))
      this.fault(`rule 4: ${own} sent over ${newer}`)
    if (this.tellsTimes === 'always' && !isRestored && deedsIn(own).length > 0 && page.mustAskBefore(fileId, own))
      this.fault(`rule 4: ${own} sent without asking what is there`)
  }

  /** What the user does in a tab is known to the next page. */
  kill(tabs: Tab[]): void {
    this.log.push('KILLED')
    for (const { page, article } of tabs) {
      if (article) article.keepForReload(true)
      else keepArticles(() => page.saves.all)
      for (const [place, text] of keptArticles['read']()) keptArticles.putBack(place, text)
    }
    for (const { page } of tabs) page.isKilled = true
    for (const arrive of this.arrived.values()) arrive()
    this.asked = this.history.flatMap(({ role, content }) => (role === 'user' ? (content.text ?? '') : []))
  }

  readonly assistant = Object.assign(new ChatApiService(), {
    getChatHistory: async () => {
      const { data } = await this.call(this.page, 'history', () =>
        this.history.map((message) => ({ ...message })),
      ).catch(() => ({ data: undefined }))
      return { success: Boolean(data), messages: data ?? [] }
    },
    sendChatMessage: async (
      { content, requestId, flushMessage }: ChatCompletionRequest,
      onEvent: (event: ChatStreamEvent) => void,
      signal?: AbortSignal,
    ) => {
      const { page } = this
      const messageId = `answer ${this.next()}`
      const stopped = new Promise((resolve) => signal?.addEventListener('abort', resolve))
      let hasArrived = false
      for (const event of this.answer()) {
        await Promise.race([this.later(), stopped])
        if (page.isKilled) return never()
        // it may be on its way when it is given up, and the service may keep it before it answers or a moment later
        if (!hasArrived && (!signal?.aborted || this.below(2))) {
          hasArrived = true
          const arrive = (): void => this.keep(content, messageId, requestId)
          if (!flushMessage) this.arrived.set(requestId!, arrive)
          if (!flushMessage) void this.later().then(arrive)
          await Promise.race([this.later(), stopped])
          if (page.isKilled) return never()
        }
        if (signal?.aborted) return
        const end = this.isReliable ? undefined : ['lost', 'closed', 'error'][this.below(40)]
        this.log.push(`event ${end ?? JSON.stringify(event)}`)
        if (end === 'lost') throw new Error('lost')
        if (end === 'error') onEvent({ event: 'error', messageId })
        if (end) return
        onEvent({ ...event, messageId })
      }
    },
  });

  /** A plain answer or an article, for a new file, an old one or none. The file is named first, last or at the end. */
  private *answer(): Generator<ChatStreamEvent> {
    const named = this.isReliable ? 'changed' : this.pick(['plain', 'never', 'first', 'last', 'end', 'changed'])
    if (named === 'changed') return yield* this.change()
    if (named === 'plain') return yield* [{ event: 'message', content: '答' }, { event: 'terminate' }] as const
    const fileId = named === 'never' ? '' : (this.below(2) && this.pick([...this.files.keys()])) || `f${this.next()}`
    const files = fileId ? [{ fileId, title: '', contentType: 'text/markdown' }] : []
    if (fileId && !this.files.has(fileId)) this.files.set(fileId, [''])
    const beginning = `<${fileId || 'none'} ${this.next()}`
    if (named === 'first') yield { event: 'file', files }
    yield { event: 'message', content: `<title>题</title><article>${beginning}` }
    this.allowed.add(`${beginning} end>`)
    this.titles.set(`${beginning} end>`, '题')
    if (fileId && this.below(2)) this.files.get(fileId)!.push(`${beginning} end>`) // or the editor has to
    if (fileId) this.record(fileId)
    yield { event: 'message', content: ' end></article>' }
    if (named === 'last') yield { event: 'file', files }
    yield { event: 'terminate', ...(named === 'end' && { files }) }
  }

  /** The assistant changes a document and writes nothing here. */
  private *change(): Generator<ChatStreamEvent> {
    const fileId = this.pick([...this.files.keys()])
    if (fileId) this.storeText(fileId, `<${fileId} ${this.next()} end>`)
    yield { event: 'message', content: '改好了' }
    yield { event: 'terminate', ...(fileId && { files: [{ fileId, title: '', contentType: 'text/markdown' }] }) }
  }

  private keep(text: string, messageId: string, requestId = ''): void {
    if (this.kept.has(requestId)) return
    this.kept.add(requestId)
    this.log.push(`keeps ${text}`)
    const question = this.tell('user', { text })
    this.history.push(question)
    const answer = this.tell('assistant', { text: '答' }, messageId)
    void this.later().then(() => this.history.splice(this.history.indexOf(question) + 1, 0, answer))
  }

  /** As the history has it: of the question's id in the page it knows nothing. */
  private tell(role: 'user' | 'assistant', content: ChatContent, messageId?: string): EditorChatMessage {
    return { ...createUserMessage('', 1), role, content, metadata: { messageId, sourceApi: '/chat_history' } }
  }

  private record(fileId: string): void {
    this.history.push(this.tell('assistant', { attachments: [{ fileId }] }))
  }
}

/** A document in a tab. */
class Tab {
  readonly sheet: FakeSheet
  article?: OpenArticle
  /** Dialogs in front of the editor. */
  dialogs = 0
  /** One of them asks which text stays. */
  private isChoosing = false

  constructor(
    protected readonly world: World,
    readonly page: Page,
  ) {
    this.sheet = new FakeSheet(world.later)
    page.pause = async () => {
      for (let steps = world.below(6); steps > 0; steps--) await world.later()
      if (page.isKilled) await never()
    }
  }

  openArticle(): OpenArticle {
    const { world, page } = this
    return (this.article = new OpenArticle(this.sheet, () => world.articlesFor(page), this.writer, page.saves))
  }

  /** Answers at random, some time later. */
  private async ask(): Promise<boolean> {
    const { world, page } = this
    this.dialogs++
    for (let steps = 1 + world.below(4); steps > 0; steps--) await world.later()
    this.dialogs--
    return page.isKilled ? never() : world.below(2) === 0
  }

  private readonly writer: Writer = {
    pause: () => this.page.pause(),
    agreesToLose: async (loss) => {
      const { world, sheet } = this
      const { text } = sheet.version
      const fileId = this.article!.state.fileId
      if (this.isChoosing) world.fault(`asked about ${loss} while the user chooses`)
      const agrees = await this.ask()
      world.log.push(`${agrees ? 'agrees' : 'refuses'} to lose ${loss}`)
      if (agrees && loss === 'noFile') world.giveUp((one) => text.startsWith(one))
      if (agrees && loss === 'notSaved') world.giveUp((one) => fileOf(one) === fileId || !articleIn(one))
      if (agrees && loss === 'notSaved') world.turnedBack.add(fileId)
      if (agrees && loss === 'notSaved') world.overruled.add(text) // it may arrive all the same
      return agrees
    },
    prefersOwn: async (article, stored) => {
      const { world, page } = this
      const [own, other] = [textOf(article), textOf(stored)]
      if (other && own.startsWith(other) && !world.turnedBack.has(fileOf(own)))
        world.fault(`asked whether ${own} is to be stored over ${other}, from which it has grown`)
      this.isChoosing = true
      const prefers = await this.ask()
      this.isChoosing = false
      world.log.push(`${page.name}: prefers ${prefers ? 'own' : 'newer'} text to ${own}`)
      // what was typed here on another article becomes a version before it
      const former = page.saves.all.map((one) => textOf(one.article)).filter((one) => articleIn(one) !== articleIn(own))
      if (prefers) for (const one of [other, ...former]) world.overruled.add(one)
      else world.giveUp((one, by) => own.startsWith(one) || (by === page && one.startsWith(own)))
      return prefers
    },
    offer: async (article) => {
      const { world, page } = this
      const text = textOf(article)
      world.log.push(`${page.name}: offered ${text}`)
      if (page.knows(text)) world.fault(`${text} is offered, and stored`)
      world.giveUp((one) => text.startsWith(one))
    },
    tellReplaced: () => {},
  }

  /** A word or a formatting. */
  protected type(): void {
    const { world, sheet } = this
    const deed = `${world.below(3) ? 'u' : '*'}${world.next()}`
    const text = `${sheet.version.text} ${deed}`
    sheet.type(text)
    world.allowed.add(text)
    world.owed.set(deed, text)
    world.typedIn.set(deed, this.page)
    world.log.push(`${this.page.name}: typed ${text}`)
  }

  /** A question doesn't hold up a picture that arrives, nor the saving now and then. */
  protected get deedsBehindDialog(): Record<string, () => unknown> {
    const { sheet, article } = this
    return {
      wait: () => {},
      ...(this.isChoosing &&
        sheet.isEditable && { arrive: () => this.type(), 'save by itself': () => article!.keepQuietly() }),
    }
  }

  /** What the user can do now. */
  get deeds(): Record<string, () => unknown> {
    const { world, sheet, article = this.openArticle() } = this
    if (this.dialogs > 0) return this.deedsBehindDialog
    return {
      open: () => article.open(world.pick([...world.files.keys()]) ?? ''),
      save: () => article.save(),
      ...(sheet.isEditable && { type: () => this.type(), 'type on': () => this.type() }),
    }
  }

  /** What can be typed into is the newest text of its article. */
  checkSheet(): void {
    const { world, sheet, article, page } = this
    const { text } = sheet.version
    if (!article?.state.fileId || !sheet.isEditable || world.turnedBack.has(fileOf(text))) return
    for (const [deed, one] of world.owed)
      if (
        fileOf(one) &&
        articleIn(one) === articleIn(text) &&
        world.typedIn.get(deed) === page &&
        !deedsIn(text).includes(deed)
      )
        world.faults.push(`rule 2: ${text} is shown without ${deed}`)
  }

  /** When all is calm. */
  checkNewest(when: string): void {
    const { world, sheet, article } = this
    if (article?.state.phase !== 'open' || !article.state.fileId || world.tellsTimes !== 'always') return
    const newest = world.files.get(article.state.fileId)!.at(-1)!
    const { text } = sheet.version
    if (article.isUnsaved ? !text.startsWith(newest) : text !== newest)
      world.faults.push(`rule 4: ${text} is shown in place of ${newest} ${when}`)
  }
}

/** One opening of the editor. Its parts come together as in `AIEditor`. */
class Visit extends Tab {
  readonly chat: EditorChat
  isOver = false

  constructor(world: World, life: number) {
    super(world, world.page)
    this.chat = new EditorChat({ chatId: `walk ${world.seed} ${life}`, service: world.assistant })
    void this.chat.load()
  }

  showDocument(): void {
    if (this.article || this.isOver || !knowsDocument(this.chat.state)) return
    this.chat.writeInto(this.openArticle(), () => '')
  }

  leave(): void {
    if (this.isOver) return
    this.isOver = true
    this.chat.dispose()
    this.article?.leave()
  }

  override get deeds(): Record<string, () => unknown> {
    const { world, chat, sheet, article } = this
    if (this.dialogs > 0) return { ...this.deedsBehindDialog, leave: () => world.below(5) === 0 && this.leave() }
    const card = (): void => {
      const fileId = world.pick(chat.state.messages.flatMap((message) => fileIdOf(message) ?? []))
      if (fileId) chat.show(fileId)
    }
    const restore = (): unknown => {
      // its versions may have been listed before another document was opened
      const fileId = world.below(3) === 0 ? world.pick([...world.files.keys()]) : article!.state.fileId
      const versions = world.files.get(fileId ?? '')
      if (!fileId || !versions) return undefined
      const text = world.pick(versions) ?? ''
      for (const one of [...versions, sheet.version.text]) world.overruled.add(one)
      world.allowed.add(text)
      world.restored.add(text)
      world.turnedBack.add(fileId)
      const { content = '', richContent } = asStored(text)
      return article!.restore({ fileId, title: world.titles.get(text) ?? '', content, richContent })
    }
    return {
      ask: () => {
        const text = world.below(2) ? '问' : `问${world.next()}`
        if (chat.ask({ text }) !== null) return
        world.asked.push(text)
        world.log.push(`asked ${text}`)
      },
      again: () => chat.regenerate(chat.state.messages.at(-1)?.id ?? ''),
      stop: () => chat.stop(),
      leave: () => world.below(3) === 0 && this.leave(),
      ...(chat.state.history === 'failed' && { history: () => chat.load() }),
      ...(article && {
        card,
        save: () => article.save(),
        export: () => {
          world.exported.add(article.state.fileId)
          return article.fetchIds()
        },
        close: async () => (await article.mayClose()) && this.leave(),
        ...(article.state.phase === 'failed' && { retry: () => article.retry() }),
        ...(world.below(4) === 0 && { restore }),
        ...(sheet.isEditable && { type: () => this.type(), 'type on': () => this.type() }),
      }),
    }
  }

  checkQuestions(): void {
    const { world, chat } = this
    if (this.isOver || chat.state.history !== 'there') return
    const shown = chat.state.messages.flatMap(({ role, content }) => (role === 'user' ? (content.text ?? '') : []))
    for (const text of new Set(world.asked)) {
      const [wanted, found] = [world.asked, shown].map((list) => list.filter((one) => one === text).length)
      if (found! !== wanted!) world.faults.push(`rule 3: of ${wanted} questions "${text}" ${found} are there`)
    }
  }

  override checkSheet(): void {
    if (!this.isOver) super.checkSheet()
  }
}

async function walk(seed: number): Promise<World> {
  vi.clearAllTimers()
  takeKeptArticles(NO_FILE) // of the walk before
  const world = new World(seed)
  let lives = 1
  let visit = new Visit(world, lives)
  let other = new Tab(world, new Page('B1'))
  let shown: Tab = visit
  const unreadSoFar = (): Set<string> => new Set([...visit.page.unread, ...other.page.unread])
  const pass = async (time = 0): Promise<void> => {
    await vi.advanceTimersByTimeAsync(time)
    visit.showDocument()
    visit.checkSheet()
    other.checkSheet()
    visit.checkQuestions()
  }
  const calmDown = async (): Promise<void> => {
    // what had failed is tried again in the second round
    for (let round = 0, steps = 0; round < 2; round++)
      for (await pass(TIME_LIMIT); world.pending.length > 0; await pass(30_000)) {
        if (steps++ === 1_000) return world.fault('The page asks the service without end')
        world.goOn()
      }
  }
  const show = (tab: Tab): void => {
    shown = tab
    world.log.push(`${tab.page.name} is shown`)
    void tab.article?.readAgain()
  }
  for (let step = 0; step < STEPS; step++) {
    const turn = world.below(100)
    if (turn < 62) world.goOn()
    else if (turn < 64) {
      // another computer saves
      const fileId = world.pick([...world.files.keys()])
      if (fileId) world.storeText(fileId, `<${fileId} ${world.next()} end>`)
    } else if (turn === 64) {
      world.kill([visit, other])
      lives++
      const unread = unreadSoFar()
      world.page = new Page(`A${lives}`, unread)
      shown = visit = new Visit(world, lives)
      other = new Tab(world, new Page(`B${lives}`, unread))
      // a stored question is told from the same one asked now by its time
      await vi.advanceTimersByTimeAsync(60_000)
    } else if (turn < 68) show(shown === visit ? other : visit)
    else if (shown === visit && visit.isOver) shown = visit = new Visit(world, lives)
    else {
      const [name, deed] = world.pick(Object.entries(shown.deeds))!
      world.log.push(`${shown.page.name}: ${name.toUpperCase()}`)
      void deed()
    }
    await pass(world.below(10) === 0 ? 10_000 : 0)
  }
  world.isReliable = true
  await calmDown()
  const isKnown = visit.chat.state.messages.some(fileIdOf)
  if (!visit.isOver && isKnown && !visit.article?.state.fileId && visit.sheet.isBlank)
    world.faults.push('an empty sheet stands in place of the document')
  if (!visit.isOver && visit.article && !visit.sheet.isEditable && visit.article.state.phase !== 'failed')
    world.faults.push('the sheet stays locked')
  for (const tab of visit.isOver ? [other] : [other, visit]) {
    show(tab)
    await calmDown()
    tab.checkNewest('when its tab is shown again')
  }
  if (!visit.isOver && visit.chat.ask({ text: '改' }) === null) {
    world.asked.push('改')
    await calmDown()
    visit.checkNewest('after an answer that has changed it')
  }
  visit.leave()
  other.article?.leave()
  await calmDown()
  world.kill([visit, other])
  const last = new Tab(world, new Page('C', unreadSoFar()))
  last.openArticle().offerKept()
  for (const fileId of world.files.keys()) {
    void last.article!.open(fileId)
    await calmDown()
  }
  const stored = new Set([...world.files.values()].flat().flatMap(deedsIn))
  for (const deed of world.owed.keys()) if (!stored.has(deed)) world.faults.push(`rule 2: ${deed} is lost`)
  return world
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('no text is lost or replaced, whatever the user and the service do', { timeout: WALKS * 500 }, async () => {
  vi.useFakeTimers()
  vi.stubGlobal('window', {}) // a page without a host
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (let seed = 1; seed <= WALKS; seed++) {
    const { faults, log } = await walk(seed)
    expect(faults, `seed ${seed}:\n${log.join('\n')}\n`).toEqual([])
  }
})
