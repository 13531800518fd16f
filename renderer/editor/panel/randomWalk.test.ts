/**
 * A user does things at random in the editor while the service answers late, refuses and breaks off. Whatever happens:
 * 1. A stored article is only replaced by what the user made of it, or by a whole article written for that very file.
 * 2. Whatever can be typed into is saved, or the user is asked before it goes.
 * 3. Every question that was asked stands in the conversation once, also when the editor is closed and opened again.
 *
 * Texts tell where they come from: "<f1 7 end> u8 u9" is article 7, written for file f1 and whole, with two typed words.
 * `WALKS=20000` in the environment tries more seeds.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ChatCompletionRequest, ChatStreamEvent } from '../../../shared/service/editor'
import { ChatApiService } from '../chat/ChatApiService'
import { createUserMessage } from '../chat/chatMessages'
import type { EditorChatMessage } from '../chat/EditorChatMessage'
import { ArticleSaves } from '../document/ArticleSaves'
import { FakeSheet } from '../document/FakeSheet'
import { OpenArticle, type Writer } from '../document/OpenArticle'
import type { ArticleService, EditorApiResponse } from '../records'
import { EditorChat, knowsDocument } from './EditorChat'
import { fileIdOf } from './messageList'

const WALKS = Number(process.env.WALKS ?? 200)
const STEPS = 150

const wordsIn = (text: string): string[] => text.match(/u\d+/g) ?? []
const articleIn = (text: string): string => /^<.*?>/.exec(text)?.[0] ?? ''
const fileOf = (text: string): string | undefined => /^<(f\d+) \d+ end>/.exec(text)?.[1]

/** The service, and all that takes time. It remembers what the user did, to judge what is stored. */
class World {
  readonly log: string[] = []
  readonly faults: string[] = []
  /** What happens next, in any order. */
  readonly pending: (() => void)[] = []
  /** The versions of each file. */
  readonly files = new Map<string, string[]>()
  /** Texts that the editor may store. */
  readonly allowed = new Set<string>()
  /** Typed words that the user hasn't given up, each with the text that it ended. */
  readonly owed = new Map<string, string>()
  /** Files whose typed words may be found in older versions only. */
  readonly turnedBack = new Set<string | undefined>()
  readonly saves = new ArticleSaves()
  readonly history: EditorChatMessage[] = []
  /** Questions that were taken. Some are the same. */
  readonly asked: string[] = []
  isReliable = false
  private count = 0
  private state: number

  constructor(readonly seed: number) {
    this.state = Math.imul(seed, 0x9e3779b1)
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

  giveUp(isMeant: (text: string) => boolean): void {
    for (const [word, text] of this.owed) if (isMeant(text)) this.owed.delete(word)
  }

  /** Both the request and its answer take their time. */
  private async call<T>(what: string, act: () => T): Promise<EditorApiResponse<T>> {
    await this.later()
    const isRefused = this.fails()
    this.log.push(`${what}${isRefused ? ' (refused)' : ''}`)
    const answer = isRefused ? { code: 500, message: 'no' } : { code: 200, message: '', data: act() }
    await this.later()
    return answer
  }

  readonly articles: ArticleService = {
    getArticle: ({ fileId }) => this.call(`get ${fileId}`, () => ({ content: this.files.get(fileId)!.at(-1) })),
    saveArticle: ({ fileId, content }) => {
      if (fileOf(content) !== fileId && articleIn(content)) this.faults.push(`rule 1: ${content} sent to ${fileId}`)
      if (!this.allowed.has(content)) this.faults.push(`rule 1: nobody made "${content}" for ${fileId}`)
      return this.call(`save ${fileId} ${content}`, () => {
        this.files.get(fileId)!.push(content)
        return {}
      })
    },
    uploadArticleToOss: () => Promise.reject(new Error('unused')),
  }

  readonly assistant = Object.assign(new ChatApiService(), {
    getChatHistory: async () => {
      const { data } = await this.call('history', () => [...this.history])
      return { success: Boolean(data), messages: data ?? [] }
    },
    sendChatMessage: async (
      { content, requestId, flushMessage }: ChatCompletionRequest,
      onEvent: (event: ChatStreamEvent) => void,
      signal?: AbortSignal,
    ) => {
      const messageId = `answer ${this.next()}`
      const stopped = new Promise((resolve) => signal?.addEventListener('abort', resolve))
      let hasArrived = false
      for (const event of this.answer()) {
        await Promise.race([this.later(), stopped])
        // it may be on its way when it is given up, and the service may keep it a moment later
        if (!hasArrived && (!signal?.aborted || this.below(2))) {
          hasArrived = true
          if (!flushMessage) void this.later().then(() => this.keep(content, messageId, requestId))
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
    const named = this.pick(['plain', 'never', 'first', 'last', 'end'])
    if (named === 'plain') return yield* [{ event: 'message', content: '答' }, { event: 'terminate' }] as const
    const fileId = named === 'never' ? '' : (this.below(2) && this.pick([...this.files.keys()])) || `f${this.next()}`
    const files = fileId ? [{ fileId, title: '', contentType: 'text/markdown' }] : []
    if (fileId && !this.files.has(fileId)) this.files.set(fileId, [''])
    const beginning = `<${fileId || 'none'} ${this.next()}`
    if (named === 'first') yield { event: 'file', files }
    yield { event: 'message', content: `<title>题</title><article>${beginning}` }
    this.allowed.add(`${beginning} end>`)
    if (fileId && this.below(2)) this.files.get(fileId)!.push(`${beginning} end>`) // or the editor has to
    if (fileId) this.record(fileId)
    yield { event: 'message', content: ' end></article>' }
    if (named === 'last') yield { event: 'file', files }
    yield { event: 'terminate', ...(named === 'end' && { files }) }
  }

  private keep(text: string, messageId: string, requestId = ''): void {
    if (this.history.some(({ metadata }) => metadata.requestId === requestId)) return
    const question = createUserMessage(text, 1, { preserveRequestId: requestId })
    this.log.push(`keeps ${text}`)
    const answer: EditorChatMessage = { ...createUserMessage('答', 1), role: 'assistant' }
    this.history.push(question, { ...answer, metadata: { ...answer.metadata, messageId } })
  }

  private record(fileId: string): void {
    this.history.push({ ...createUserMessage('', 1), role: 'assistant', content: { attachments: [{ fileId }] } })
  }
}

/** One opening of the editor. Its parts come together as in `AIEditor`. */
class Visit {
  readonly chat: EditorChat
  readonly sheet: FakeSheet
  article?: OpenArticle
  /** Dialogs in front of the editor. */
  dialogs = 0
  isOver = false

  constructor(private readonly world: World) {
    this.sheet = new FakeSheet(world.later)
    this.chat = new EditorChat({ chatId: `walk ${world.seed}`, service: world.assistant })
    void this.chat.load()
  }

  private readonly writer: Writer = {
    agreesToLose: async (loss) => {
      const { world, sheet } = this
      const { content } = sheet.version
      const fileId = this.article!.state.fileId
      this.dialogs++
      await world.later()
      this.dialogs--
      const agrees = world.below(2) === 0
      world.log.push(`${agrees ? 'agrees' : 'refuses'} to lose ${loss}`)
      if (agrees && loss === 'noFile') world.giveUp((text) => content.startsWith(text))
      if (agrees && loss === 'notSaved') world.giveUp((text) => fileOf(text) === fileId || !articleIn(text))
      if (agrees && loss === 'notSaved') world.turnedBack.add(fileId)
      return agrees
    },
    offer: ({ content }) => this.world.giveUp((text) => content.startsWith(text)),
  }

  showDocument(): void {
    const { world, chat } = this
    if (this.article || this.isOver || !knowsDocument(chat.state)) return
    this.article = new OpenArticle(this.sheet, () => world.articles, this.writer, world.saves)
    chat.writeInto(this.article, () => '')
  }

  leave(): void {
    if (this.isOver) return
    this.isOver = true
    this.chat.dispose()
    this.article?.leave()
  }

  private type(): void {
    const { world, sheet } = this
    const word = `u${world.next()}`
    sheet.type(`${sheet.version.content} ${word}`)
    world.allowed.add(sheet.version.content)
    world.owed.set(word, sheet.version.content)
    world.log.push(`typed ${sheet.version.content}`)
  }

  /** What the user can do now. */
  get deeds(): Record<string, () => unknown> {
    const { world, chat, sheet, article } = this
    if (this.dialogs > 0) return { leave: () => world.below(5) === 0 && this.leave() }
    const card = (): void => {
      const fileId = world.pick(chat.state.messages.flatMap((message) => fileIdOf(message) ?? []))
      if (fileId) chat.show(fileId)
    }
    const restore = (): unknown => {
      const { fileId } = article!.state
      const content = world.pick(world.files.get(fileId) ?? []) ?? ''
      world.allowed.add(content)
      world.turnedBack.add(fileId)
      return article!.restore({ title: '', content })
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

  /** What can be typed into is the newest text of its article. */
  checkSheet(): void {
    const { world, sheet, article } = this
    const { content } = sheet.version
    if (this.isOver || !article?.state.fileId || !sheet.isEditable || world.turnedBack.has(fileOf(content))) return
    for (const [word, text] of world.owed)
      if (fileOf(text) && articleIn(text) === articleIn(content) && !wordsIn(content).includes(word))
        world.faults.push(`rule 2: ${content} is shown without ${word}`)
  }
}

async function walk(seed: number): Promise<World> {
  const world = new World(seed)
  let visit = new Visit(world)
  const pass = async (time = 0): Promise<void> => {
    await vi.advanceTimersByTimeAsync(time)
    visit.showDocument()
    visit.checkSheet()
    visit.checkQuestions()
  }
  const calmDown = async (): Promise<void> => {
    for (await pass(30_000); world.pending.length > 0; await pass(30_000)) world.goOn()
  }
  for (let step = 0; step < STEPS; step++) {
    const turn = world.below(100)
    if (turn < 62) world.goOn()
    else if (turn < 64) {
      // a second tab saves
      const fileId = world.pick([...world.files.keys()])
      if (fileId) world.files.get(fileId)!.push(`<${fileId} ${world.next()} end>`)
    } else if (visit.isOver) visit = new Visit(world)
    else {
      const [name, deed] = world.pick(Object.entries(visit.deeds))!
      world.log.push(name.toUpperCase())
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
  visit.leave()
  await calmDown()
  const stored = new Set([...world.files.values()].flat().flatMap(wordsIn))
  for (const word of world.owed.keys()) if (!stored.has(word)) world.faults.push(`rule 2: ${word} is lost`)
  return world
}

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('no text is lost or replaced, whatever the user and the service do', { timeout: WALKS * 500 }, async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (let seed = 1; seed <= WALKS; seed++) {
    const { faults, log } = await walk(seed)
    expect(faults, `seed ${seed}:\n${log.join('\n')}\n`).toEqual([])
  }
})
