/**
 * A user does things at random in the chat while the network is lost and the service answers late, refuses and breaks off.
 * Whatever happens:
 * 1. Once everything rests, the page shows what a page opened anew shows.
 * 2. Every question that was asked stands there or in a composer.
 *
 * The local service runs in this process and lives by the same clock, so that a seed always takes the same way.
 * `WALKS=5000` in the environment tries more seeds, `FIRST=163 WALKS=1` a certain one.
 */
import { getDefaultStore } from 'jotai'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { accountNamed, openSession } from '../../service/account/accounts'
import { setSpeed } from '../../service/answers/speed'
import { conversationsOf, setConversations } from '../../service/conversations/store'
import { serviceWithoutPort } from '../../service/withoutPort'
import { mergeTurnsWithLegacyMessages } from '../answers/timeline/mergeTurnsWithLegacyMessages'
import { type ChatState, draftOf, isBusy, openDraft, STOPPED } from '../conversation'
import {
  currentChatId,
  forgetConversations,
  mayLeave,
  openCompanion,
  openConversation,
  startNewConversation,
} from '../conversationList'
import { fakeHost } from '../shell/fakeSurroundings'
import { userInfo } from '../shell/state/account'
import { ChatPage } from './ChatPage'
import type { ChatWindowProps } from './chatWindowProps'
import { followCompanion } from './companion'
import { QuestionSender } from './composer/QuestionSender'
import { followChoice } from './followChoice'
import { handleSendBtnClick } from './handleSendBtnClick'
import { checkoutBranch } from './history/checkoutBranch'
import { getHistory } from './history/getHistory'
import { handleEditorClosed } from './history/handleEditorClosed'
import { drawHistoryLine } from './newTopic'
import { canReAnswer, reAnswer, retryTurn } from './reAnswer'
import { refusalsWith } from './refusals'
import { whenLoaded } from './whenLoaded'

// vi.hoisted runs this before the imports above it, so modules that look for `window`,
// `localStorage` or `document` while they load find them. `window` is globalThis itself, which
// lets beforeAll replace the global `fetch` by writing to `window`.
vi.hoisted(() => {
  const entries = new Map<string, string>()
  const localStorage = {
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => void entries.set(key, value),
  }
  const nobodyThere = { addEventListener: () => {}, removeEventListener: () => {} }
  // Errors reported this way end in console.error, which beforeAll turns into entries of the
  // walk's log.
  const reportError = (error: unknown): void => console.error(error)
  Object.assign(globalThis, {
    ...nobodyThere,
    window: globalThis,
    location: { hash: '', href: '' },
    localStorage,
    document: { ...nobodyThere, querySelectorAll: () => [] },
    reportError,
  })
})
// Vitest lifts this mock above the declaration of `world`, so `world` may be read only when a
// popup is shown, never while the factory runs.
vi.mock('../shell/popups', () => {
  const tell = (text: string): void => void world.log.push(`  TOLD ${text}`)
  return { popups: { message: { success: tell, error: tell, warning: tell, info: tell, loading: tell } } }
})
vi.mock('../shell/utilities', async (original) => ({
  ...(await original<object>()),
  // each question waits for the judge of devices
  loadScript: () => new Promise((resolve) => setTimeout(resolve, world.below(4) === 0 ? world.below(1000) : 0)),
}))

const FIRST = Number(process.env.FIRST ?? 1)
const WALKS = Number(process.env.WALKS ?? 60)
/**
 * The most deeds in one walk; the first fault ends it sooner.
 */
const STEPS = 30
const STEP_MS = 20
/** Words that choose the answer: it fails half-way, and the last two come in the older protocol. */
const KINDS = ['', '模拟出错', '表格', '旧式回答', '深入思考']
/** The last one writes reports, which can be taken up again. */
const AGENTS = [3001, 3002, 3006]

/**
 * The store outlives a walk, so `walk` has to reset what the walk before left in it.
 */
const { get, set } = getDefaultStore()
const desk = {} as ChatWindowProps
let callService: typeof fetch
/**
 * Replaced at the start of each walk. Mocks, spies and the service's headers look it up at the
 * moment of a call and so reach the current one.
 */
let world: World

/** The user's luck, and the network between page and service. */
class World {
  /**
   * Printed only for the first seed that fails.
   */
  readonly log: string[] = []
  readonly faults: string[] = []
  /** Questions that the user has asked, and not left behind another version of an answer. */
  readonly owed = new Set<string>()
  /** Questions that were asked more than once. */
  readonly repeated = new Set<string>()
  /**
   * While this is true, calls draw no luck: none is delayed, lost, refused or cut.
   */
  isReliable = false
  /** Calls that have no answer yet. */
  calls = 0
  /** Grows with whatever comes or goes. */
  traffic = 0
  readonly account: ReturnType<typeof accountNamed>
  readonly headers: Record<string, string>
  private isOffline = false
  /**
   * One for each call that got through to the service, so that losing the network can break them
   * all at once.
   */
  private readonly lines = new Set<AbortController>()
  private asked = 0
  private state: number

  /**
   * Each seed has an account of its own: 163 gives the name 13910000163. The multiplication sets
   * the generator's first states of neighbouring seeds far apart.
   */
  constructor(readonly seed: number) {
    this.state = Math.imul(seed, 0x9e3779b1)
    const name = `139${10_000_000 + seed}`
    this.account = accountNamed(name)
    const { ssoSessionId, account_id } = openSession(name)
    this.headers = { cookie: `ssoSessionId=${ssoSessionId};account_id=${account_id}` }
  }

  /**
   * Gives a whole number from 0 to limit - 1; `>>> 0` keeps the state an unsigned 32-bit number,
   * so the quotient stays below 1. Every call moves the state on, even with a limit of 0. One draw
   * more or less anywhere therefore changes all that follows for a seed.
   */
  below(limit: number): number {
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0
    return Math.floor((this.state / 2 ** 32) * limit)
  }

  /**
   * An empty list gives undefined, yet still uses up one draw.
   */
  pick = <T>(list: readonly T[]): T | undefined => list[this.below(list.length)]

  /**
   * The name counts as owed before anything is sent, so a question that never leaves the page is
   * looked for as well. The texts run "q1 表格", "q2 " and so on, each name unique within its walk.
   */
  makeQuestion(): string {
    const name = `q${++this.asked}`
    this.owed.add(name)
    return `${name} ${this.pick(KINDS)}`
  }

  /**
   * Losing the network also breaks answers that are under way. Finding it again only lets new
   * calls through.
   */
  switchNetwork(): void {
    this.isOffline = !this.isOffline
    if (this.isOffline) for (const line of this.lines) line.abort(new TypeError('lost'))
  }

  becomeReliable(): void {
    this.isReliable = true
    this.isOffline = false
  }

  /**
   * `calls` falls once the response is there, not when its stream has ended; the pieces of a
   * stream show in `traffic` instead.
   */
  fetch: typeof fetch = async (address, init) => {
    this.calls++
    try {
      return await this.call(address as string, init)
    } finally {
      this.calls--
      this.traffic++
    }
  }

  private async call(address: string, init?: RequestInit): Promise<Response> {
    const text = init?.body instanceof FormData ? init.body.get('text') : null
    const call = `  ${new URL(address).pathname} ${typeof text === 'string' ? text.slice(0, 40) : ''}`
    // One number decides the fate of a call: below 5 a wait of up to 8 s, below 20 a short one, 20
    // and 21 lost on the way, 22 and 23 refused, 24 and 25 served without the page hearing of it.
    // Below 40, a stream may also be cut. 100 lies beyond all of these.
    const luck = this.isReliable ? 100 : this.below(100)
    if (luck < 20) {
      const time = this.below(luck < 5 ? 8000 : 300)
      this.log.push(`${call} takes ${time} ms`)
      await new Promise((resolve) => setTimeout(resolve, time))
      // A call that the page gave up during the wait ends here and does not reach the service.
      init?.signal?.throwIfAborted()
    }
    // Looked at after the wait, so a delayed call is lost if the network went away meanwhile, and
    // gets through if it came back.
    if (this.isOffline || luck === 20 || luck === 21) {
      this.log.push(`${call} is lost`)
      throw new TypeError('no network')
    }
    if (luck === 22 || luck === 23) {
      this.log.push(`${call} is refused`)
      // The refusal stands in the body; the HTTP status is 200.
      return Response.json({ code: 500, desc: 'no' })
    }
    const line = new AbortController()
    this.lines.add(line)
    // Either side can end the call: the page through its own signal, the network through `line`.
    const signal = init?.signal ? AbortSignal.any([init.signal, line.signal]) : line.signal
    const response = await callService(address, { ...init, signal })
    // By now the service has taken the call, so it may hold a question that the page believes
    // lost. `isSame` allows for that.
    if (luck === 24 || luck === 25) {
      this.log.push(`${call} gets no answer`)
      line.abort()
      throw new TypeError('no answer')
    }
    if (!response.headers.get('content-type')?.startsWith('text/event-stream')) return response
    this.log.push(`${call} streams`)
    // Passing the old response as the second argument keeps its status and headers.
    return new Response(this.follow(response.body!, line, luck < 40 ? this.below(12) : Infinity), response)
  }

  /** @param pieces after which the connection breaks */
  private follow(body: ReadableStream<Uint8Array>, line: AbortController, pieces: number): ReadableStream<Uint8Array> {
    const reader = body.getReader()
    let passed = 0
    return new ReadableStream({
      pull: async (controller) => {
        const { done, value } = await reader.read()
        // Each piece counts as traffic, so `settle` keeps waiting while an answer flows.
        this.traffic++
        if (done) return controller.close()
        controller.enqueue(value)
        // With 3 pieces the counter passes at 0, 1 and 2, and the connection breaks after the
        // fourth piece. Infinity never breaks it.
        if (passed++ < pieces) return
        this.log.push('  an answer is cut')
        line.abort()
        throw new TypeError('cut')
      },
      // When the page stops reading, the service's side of the call is aborted too.
      cancel: () => line.abort(),
    })
  }
}

/** Until all has happened that needs no time. */
async function settle(): Promise<void> {
  // Six turns of the event loop in a row must pass without traffic; anything that comes or goes
  // starts the count again. setImmediate is left out of the faked timers, so this moves on while
  // the clock stands still.
  for (let quiet = 0; quiet < 6;) {
    const { traffic } = world
    await new Promise((resolve) => setImmediate(resolve))
    quiet = traffic === world.traffic ? quiet + 1 : 0
  }
}

/** Time goes in small steps while things happen, and in larger ones where nothing does. */
async function pass(time: number): Promise<void> {
  // Date is faked and moves only through the advances below. A time of 0 therefore settles once
  // and returns.
  const end = Date.now() + time
  await settle()
  for (let step = STEP_MS; Date.now() < end;) {
    const { traffic } = world
    // The last step is cut to end exactly on time. A quiet 3000 ms takes 20, 40, 80, 160, 320, 640
    // and 1280, then the remaining 460.
    await vi.advanceTimersByTimeAsync(Math.min(step, end - Date.now()))
    await settle()
    step = traffic === world.traffic ? step * 2 : STEP_MS
  }
}

interface Round {
  question: string
  /** Its beginning; empty for one that was stopped or broke off. */
  answer: string
}

/** What the page shows, in its order. */
function roundsOf({ turns, mergedList }: ChatState): Round[] {
  // An older answer is added to the round before it, so its question must come first in the merged
  // order. A failed or stopped answer adds nothing and leaves the round's answer empty.
  const rounds: Round[] = []
  for (const entry of mergeTurnsWithLegacyMessages(turns, mergedList)) {
    if (entry.kind === 'newLine') {
      const { request, answer, error, cancelled } = entry.turn
      rounds.push({ question: request!.message, answer: error || cancelled ? '' : beginningOf(answer) })
    } else if (entry.message.origin === 'req') rounds.push({ question: entry.message.message, answer: '' })
    else if (!entry.message.failure && entry.message.answerType !== STOPPED)
      rounds.at(-1)!.answer += beginningOf(entry.message.message)
  }
  return rounds
}

/** A report is a list of records, which the page and the service write differently. */
const beginningOf = (text: string): string => (text.startsWith('[{') ? 'a report' : text.slice(0, 12).trim())
/**
 * Serves both the messages and the comparison in `isSame`, so two lists are equal when their texts
 * are.
 */
const tell = (rounds: readonly Round[]): string =>
  rounds.map(({ question, answer }) => `    ${JSON.stringify(question)} → ${answer}`).join('\n')

/**
 * Whether a page shows what there is. A question that was stopped or whose connection broke may have come to the service
 * all the same, late, and once more when it was asked again; its answer may be whole there.
 */
function isSame(here: readonly Round[], there: readonly Round[]): boolean {
  const find = (rounds: readonly Round[], asked: string): Round[] => rounds.filter(({ question }) => question === asked)
  // Only questions stored once, with an answer on both sides, are held to the strict comparison of
  // order and wording.
  const isPlain = ({ question }: Round): boolean =>
    find(here, question)[0]?.answer !== '' &&
    find(there, question)[0]?.answer !== '' &&
    find(there, question).length === 1
  const plain = (rounds: readonly Round[]): string => tell(rounds.filter(isPlain))
  return (
    there.every(({ question }) => find(here, question).length > 0) &&
    here.every(({ question, answer }) => {
      const stored = find(there, question)
      // A question may stand twice on the page only if the user asked it again.
      const isOnce = find(here, question).length === 1 || world.repeated.has(question)
      // The stored answer may go on where the shown one ends. An empty shown answer fits any
      // stored one, since every text starts with ''.
      return isOnce && stored.some((one) => !one.answer || one.answer.startsWith(answer))
    }) &&
    plain(here) === plain(there)
  )
}

/**
 * `howOften` is a weight: `walk` puts the deed into its list that many times. While the page is
 * busy, the weights add up to 16, so 'stop' comes up 3 times in 16.
 */
type Deed = [howOften: number, name: string, act: () => unknown]

/** The chat page with its composer, put together as on the desk. */
class Visit {
  readonly page = new ChatPage(desk)
  /**
   * Needs `page`, so it must stay below it; the sender's first composer reads `page` as well.
   */
  private readonly ends = [followChoice(this.page), followCompanion()]
  private readonly sender = new QuestionSender(this.composer, () => {})

  /**
   * Without this, the page of a finished walk would go on following the store that the next walk
   * uses.
   */
  leave(): void {
    for (const end of this.ends) end()
  }

  /**
   * A snapshot of the page's state, made anew at each access.
   */
  private get composer(): ConstructorParameters<typeof QuestionSender>[0] {
    const { page } = this
    const { answerComplete, pending, enabled, mergedList } = page.session.state
    return {
      isAnswerComplete: answerComplete,
      allowPendingStop: pending,
      dialogEnable: Number(enabled),
      mergedList,
      whenLoaded: () => whenLoaded(page.session),
      refusal: (draft, text) => draft.refusal(refusalsWith(), page.session.state, text),
      handleSendBtnClick: (question) => handleSendBtnClick(page, question),
      handleRecoverBySendMsg: () => {},
      stopAnswer: () => page.conversation.stop(),
    }
  }

  private ask(): void {
    // Adds to what the composer already holds, so one text can carry several names, such as "q3 q4
    // 表格". `namesIn` finds them all.
    openDraft().setText(openDraft().now.text + world.makeQuestion())
    // Gives the sender the state of this moment; otherwise it would go by the composer from the
    // last question.
    this.sender.follow(this.composer)
    void this.sender.submit()
  }

  private async open(): Promise<void> {
    // Without any conversation the pick is undefined, `id` is too, and nothing is opened.
    const { id, botId } = world.pick(conversationsOf(world.account)) ?? {}
    if (id && (await mayLeave({ chatId: id })))
      await (botId ? openCompanion({ chatId: id, botId }) : openConversation({ id }))
  }

  /** What the user can do now. */
  get deeds(): Deed[] {
    // Built afresh before each step, since what is possible depends on the state. Building it
    // draws luck as well, but only where the page is not busy.
    const { page } = this
    const { state } = page.session
    const deeds: Deed[] = [
      [6, 'ask', () => this.ask()],
      [3, 'open', () => this.open()],
      [1, 'begin anew', async () => (await mayLeave()) && startNewConversation()],
      [1, 'open an agent', async () => (await mayLeave()) && openCompanion({ botId: world.pick(AGENTS) })],
      [1, 'lose or find the network', () => world.switchNetwork()],
      [1, 'close the editor', () => handleEditorClosed(page)],
    ]
    if (isBusy(state)) return [...deeds, [3, 'stop', () => page.conversation.stop()]]
    deeds.push([1, 'begin a topic', () => drawHistoryLine(page)], [1, 'load again', () => getHistory(page)])
    const turn = world.pick(state.turns)
    const repeat = (question: string, act: () => void) => (): void => {
      // Noted when the deed is done, not when it is merely offered, so `isSame` is no laxer than
      // it needs to be.
      world.repeated.add(question)
      act()
    }
    if (turn) deeds.push([2, 'ask a turn again', repeat(turn.request!.message, () => retryTurn(page, turn))])
    const index = world.below(state.mergedList.length)
    // The list runs from newest to oldest, so an answer stands directly before its question. Any
    // other pair is passed over.
    const [answer, question] = state.mergedList.slice(index)
    if (answer?.origin !== 'resp' || question?.origin !== 'req') return deeds
    if (canReAnswer(state, answer, question))
      deeds.push([4, 'ask again', repeat(question.message, () => reAnswer(page, question, Boolean(answer.sid)))])
    const { branchIndex = 0, branchCount = 0 } = answer
    const leaf = (): void => {
      // what was asked behind one version belongs to it
      const behind = state.mergedList.slice(0, index).flatMap(({ message }) => namesIn(message))
      // Rule 2 no longer asks for these names, because another version of the answer shows another
      // continuation.
      for (const name of behind) world.owed.delete(name)
      void checkoutBranch(page, answer, branchIndex > 0 ? -1 : 1)
    }
    if (branchCount > 1) deeds.push([4, 'leaf', leaf])
    return deeds
  }

  async rest(): Promise<void> {
    const { session } = this.page
    // A question at the head of the list has no answer yet, so the page is not done with it.
    const isResting = ({ history, mergedList }: ChatState): boolean =>
      !isBusy(session.state) && !history.loading && !history.failed && mergedList[0]?.origin !== 'req'
    world.becomeReliable()
    // Gives up after 60 rounds of 3 s on the faked clock. A page that is still busy or loading
    // then counts as a fault below.
    for (let tries = 0; tries < 60; tries++) {
      await pass(3000)
      if (isResting(session.state) && world.calls === 0) break
      // A history that failed during the bad network is loaded again here, as the user could do.
      if (session.state.history.failed) void getHistory(this.page)
    }
    const { chatId } = session.state
    const shown = roundsOf(session.state)
    world.log.push(`REST in ${chatId}\n${tell(shown)}`)
    if (isBusy(session.state) || session.state.history.loading) world.faults.push('the page never rests')
    if (chatId !== String(get(currentChatId))) world.faults.push(`${chatId} is shown in place of ${get(currentChatId)}`)
    // Without an id nothing can be stored, so the page must show no rounds at all to pass.
    const there = chatId ? await openAnew(chatId) : []
    if (!isSame(shown, there))
      world.faults.push(`rule 1: the page shows\n${tell(shown)}\n  and opened anew\n${tell(there)}`)
  }
}

const namesIn = (text: string): string[] => text.match(/q\d+/g) ?? []

async function openAnew(chatId: string): Promise<Round[]> {
  // A second page without a `Visit`: it takes only what the service has stored and nothing from
  // the first page's memory. It is called after `rest` has made the network reliable.
  const page = new ChatPage(desk)
  page.conversation.clear(chatId)
  void getHistory(page)
  await pass(1000)
  page.loads++
  page.conversation.leave()
  return roundsOf(page.session.state)
}

async function walk(seed: number): Promise<World> {
  // Must come first, since the service's headers and the faked surroundings read `world`.
  world = new World(seed)
  set(userInfo, { uid: world.account.id } as never)
  // Service, conversation list and page start empty before the visit begins, so a seed does not
  // depend on which seeds ran before it.
  setConversations(world.account, [])
  forgetConversations()
  startNewConversation({ newSession: true })
  const visit = new Visit()
  for (let step = 0; step < STEPS && world.faults.length === 0; step++) {
    const [, name, act] = world.pick(visit.deeds.flatMap((deed) => Array.from({ length: deed[0] }, () => deed)))!
    world.log.push(`${name.toUpperCase()} in ${get(currentChatId) || 'a new one'}`)
    // Not awaited: the next deed may begin while this one is still under way. A rejected deed is
    // only logged; the two rules decide whether the walk failed.
    Promise.resolve(act()).catch((error: unknown) => world.log.push(`  ${String(error)}`))
    // A pause of 0 lets deeds overlap, while 10 s outlasts even the longest delay of a call.
    await pass(world.pick([0, 0, 40, 300, 300, 2000, 10_000])!)
    // About one step in twelve is followed by a rest and a check of rule 1.
    if (world.below(12) > 0) continue
    await visit.rest()
    world.isReliable = false
  }
  await visit.rest()
  const places = conversationsOf(world.account).map(({ id }) => String(id))
  // '' is the place of the draft for a conversation that does not exist yet.
  const texts = ['', ...places].map((place) => draftOf(place).now.text)
  for (const place of places) texts.push(...(await openAnew(place)).map(({ question }) => question))
  const standing = new Set(texts.flatMap(namesIn))
  // A name may stand in any draft or any stored conversation, not only in the one on show.
  for (const name of world.owed) if (!standing.has(name)) world.faults.push(`rule 2: ${name} is lost`)
  visit.leave()
  await settle()
  // Timers left over would otherwise fire in the next walk, against its `world`.
  vi.clearAllTimers()
  return world
}

beforeAll(() => {
  // Only these are faked. `settle` depends on setImmediate staying real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  for (const level of ['warn', 'error', 'info'] as const)
    vi.spyOn(console, level).mockImplementation(
      (...words) => void world?.log.push(`  (${words.map(String).join(' ')})`),
    )
  // The headers come from a function, so each call carries the account of the current walk.
  callService = serviceWithoutPort(() => world.headers)
  setSpeed(10)
  fakeHost({ 'store:get': () => 'session' })
  Object.assign(window, {
    // The wrapper looks up `world` at each call; handing over `world.fetch` itself would fail
    // here, where no walk has begun.
    fetch: (...sent: Parameters<typeof fetch>) => world.fetch(...sent),
    rerovuZuzutopStatistics: {
      context: async () => ({ generation: 1, businessClientType: 8, canCollect: false }),
      // Odd seeds take the newer route and even ones the older, so any two seeds in a row try
      // both.
      chatDecision: async () => ({ route: world.seed % 2 ? 'v2' : 'legacy' }),
    },
  })
})
afterAll(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// The limit grows with the number of walks: 60 of them get 180 s.
test('the chat shows what there is, and no question is lost', { timeout: WALKS * 2000 + 60_000 }, async () => {
  const failed: number[] = []
  let first = ''
  for (let seed = FIRST; seed < FIRST + WALKS; seed++) {
    const { faults, log } = await walk(seed)
    if (faults.length === 0) continue
    failed.push(seed)
    first ||= `${log.join('\n')}\n${faults.join('\n')}`
  }
  // Lists every seed that failed, but tells the story of the first one only.
  expect(failed, `seed ${failed[0]}:\n${first}\n`).toEqual([])
})
