/*
 * Exercises session, surfaces and page reports together, with the store, the statistics module and
 * the service replaced by in-memory fakes. start wires them, registers one page at the app's own
 * address and one at a foreign address, and begins a refresh that a test awaits through settled.
 * Identity or consent then changes through change, which repeats both steps. The assertions
 * compare the recorded calls to the module, the shared state and what was sent to the pages.
 */
import { EventEmitter } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { BrowserWindow, WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { production } from '../../shared/config/configuration'
import { rendererUrlArguments } from '../pages'
import { HostReports } from './HostReports'
import { createPageReports } from './pageReports'
import { createStatisticsState } from './state'
import type { StatisticsClient, StatisticsModule } from './statisticsModule'
import { StatisticsSession, type StatisticsSurroundings } from './StatisticsSession'
import { StatisticsSurfaces } from './StatisticsSurfaces'
import { isExpectedPage } from './surfacePages'

vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../log/logger')

/**
 * Cuts up to the first equals sign only: '--x=y?a=b' keeps 'y?a=b'.
 */
const desk = `${rendererUrlArguments()[0]!.replace(/^.*?=/, '')}#/desk`
const signedIn = { ssoSessionId: 'session', account_id: 'user-1' }
const verified = { code: 0, data: { userAgreement: 1, userInfo: { uid: 'user-1' } } }

/** Writes down what the host tells the module. */
function createRecorder() {
  const calls: [string, ...unknown[]][] = []
  // Drops the method name: a trackSurface call becomes [id, name, properties, extra].
  const events = (): unknown[] => calls.filter(([name]) => name.startsWith('track')).map(([, ...values]) => values)
  const client = new Proxy({} as StatisticsClient, {
    // An await on the client would call a then method and wait forever, since a recorded function
    // never settles it.
    get: (_target, name: string) => (name === 'then' ? undefined : (...values: unknown[]) => record(name, values)),
  })
  function record(name: string, values: unknown[]): unknown {
    if (name === 'getExperimentIdentity') return { subjectId: 'subject', canCollect: true, generation: 1 }
    calls.push([name, ...values])
    return Promise.resolve(name === 'recordSurfaceInteraction' ? true : { status: 'enqueued' })
  }
  const queues = new Map<string, Record<string, unknown>>()
  const module: StatisticsModule = {
    createDesktopStatistics: (options) => (calls.push(['create', options.queueDirectory]), client),
    openQueue: (file) => ({
      // The first update of a file fills it with old content, and change edits that same object in
      // place, so the map shows what is left.
      update: (change) => change(queues.get(file) ?? queues.set(file, { events: ['old'], account: 'a' }).get(file)!),
      close: () => {},
    }),
    AccountRequestStaleError: Error,
  }
  return { calls, events, module, queues }
}

function createPage(address: string) {
  const sent: unknown[][] = []
  const frame = { url: address }
  const page = Object.assign(new EventEmitter(), {
    isDestroyed: () => false,
    send: (...message: unknown[]) => sent.push(message),
    mainFrame: frame,
  }) as unknown as WebContents
  return { page, sent, request: { sender: page, senderFrame: page.mainFrame } }
}

/**
 * Visible, focused and never minimized, so the foreground depends on the page's address and the
 * lock flags.
 */
const createWindow = () =>
  Object.assign(new EventEmitter(), {
    isDestroyed: () => false,
    isVisible: () => true,
    isMinimized: () => false,
    isFocused: () => true,
  }) as unknown as BrowserWindow

function start(changes: Partial<StatisticsSurroundings> = {}, identity: object = signedIn, answer: object = verified) {
  const stored = new Map<string, unknown>(Object.entries(identity))
  const recorder = createRecorder()
  const state = createStatisticsState()
  const surfaces = new StatisticsSurfaces(state)
  const reports = new HostReports(state)
  const session = new StatisticsSession(state, surfaces, reports, {
    store: { get: (key) => stored.get(key) },
    configuration: {
      ...production,
      statistics: { applicationId: 'a', applicationKey: 'k', endpoint: 'https://counts.test', verificationKey: '{}' },
    },
    platform: 'windows',
    clientType: 8,
    version: '1.0.0',
    userData: mkdtempSync(join(tmpdir(), 'statistics-')),
    getModule: () => recorder.module,
    // Each call builds a new Response, since a body can be read only once.
    fetch: () => Promise.resolve(Response.json(answer)),
    ...changes,
  })
  const pages = createPageReports(state, surfaces, reports, { platform: 'windows', clientType: 8 })
  const own = createPage(desk)
  const foreign = createPage('https://site.test/#/desk')
  const window = createWindow()
  // The foreign page is registered too, so its refusals come from its address and not from a
  // missing registration.
  for (const { page } of [own, foreign]) surfaces.register(page, 'main_chat', window, () => true)
  session.refresh()
  async function change(key: string, value: unknown): Promise<void> {
    stored.set(key, value)
    session.refresh()
    await session.settled()
  }
  return { ...recorder, state, session, pages, own, foreign, change }
}

test('exactly the allowed reports of own pages arrive, until consent is withdrawn', async () => {
  const { state, session, pages, own, foreign, events, calls, change } = start()
  await session.settled()
  const { generation } = state
  const report = (name: string, properties: object, from = own, given = generation) =>
    pages.track(from.request, { generation: given, name, properties })

  expect(await pages.context(own.request)).toMatchObject({ generation, canCollect: true, businessClientType: 8 })
  expect(await pages.context(foreign.request)).toBeNull()
  // Removes what starting and the context requests recorded, so that events shows just the reports
  // below.
  calls.length = 0
  expect(await report('copy_button_click', {})).toBe(true)
  expect(await report('desktop_action', { action: 'logout', result: 'success' })).toBe(true)
  // One reason for each refusal, in order: an unwanted property, a name that pages may not use, a
  // foreign page, an old generation, another frame, an unknown handle.
  for (const refused of [
    report('copy_button_click', { text: 'secret' }),
    report('desktop_login_success', {}),
    report('copy_button_click', {}, foreign),
    report('copy_button_click', {}, own, generation - 1),
    pages.track(
      { ...own.request, senderFrame: {} as never },
      { generation, name: 'copy_button_click', properties: {} },
    ),
    pages.track(own.request, { generation, name: 'copy_button_click', properties: {}, requestHandle: 'unknown' }),
  ]) {
    expect(await refused).toBe(false)
  }
  await change('statistics-consent-v1', 'withdrawn')
  // Sent with the present generation, so an outdated one can't be the reason for the refusal.
  expect(await report('copy_button_click', {}, own, state.generation)).toBe(false)
  expect(events()).toEqual([
    [expect.any(String), 'copy_button_click', {}, undefined],
    [expect.any(String), 'desktop_action', { action: 'logout', result: 'success' }, undefined],
  ])
  expect(calls.map(([name]) => name).slice(-2)).toEqual(['withdrawConsent', 'dispose'])
})

// Each row spoils one condition of a start that would otherwise collect. In the last, 70,000
// filler characters exceed the 65,536 bytes that readLimitedJson accepts.
test.each<[string, Partial<StatisticsSurroundings>, object, object]>([
  ['on a system without a client', { platform: undefined }, signedIn, verified],
  ['without configuration', { configuration: production }, signedIn, verified],
  ['signed out', {}, { ssoSessionId: '', account_id: 'user-1' }, verified],
  ['with consent withdrawn', {}, { ...signedIn, 'statistics-consent-v1': 'withdrawn' }, verified],
  ['when the service knows somebody else', {}, { ...signedIn, account_id: 'user-2' }, verified],
  ['before the agreement', {}, signedIn, { ...verified, data: { ...verified.data, userAgreement: 0 } }],
  ['when the answer is endless', {}, signedIn, { ...verified, more: 'x'.repeat(70_000) }],
])('nothing is collected %s', async (_when, changes, identity, answer) => {
  const { session, state, calls } = start(changes, identity, answer)
  await session.settled()
  expect([state.canCollect, calls]).toEqual([false, []])
})

test('a refusal that may pass is asked about again', async () => {
  let answer: object = { code: 1 }
  // fetch reads answer when called, so the assignment below changes what recheck gets.
  const { session, state } = start({ fetch: () => Promise.resolve(Response.json(answer)) })
  await session.settled()
  expect(state.canCollect).toBe(false)
  answer = verified
  await session.recheck()
  await session.settled()
  expect(state.canCollect).toBe(true)
})

test('signing out is the last thing counted, and every page hears of it', async () => {
  const { session, own, foreign, events, change, state } = start()
  await session.settled()
  await change('ssoSessionId', '')
  // No surface id comes first, unlike in page reports: the host counts this itself.
  expect(events().at(-1)).toEqual(['desktop_action', { action: 'logout', result: 'success' }])
  const push = ['statistics:session-changed', { generation: state.generation }]
  // The push also reaches the page whose reports are refused; it carries only the generation.
  expect([own.sent.at(-1), foreign.sent.at(-1)]).toEqual([push, push])
})

test('withdrawing consent also empties what other clients of this machine left', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'statistics-'))
  // Has to match the pattern of scope- and 64 hex digits, or the folder is skipped.
  const scope = `scope-${'a'.repeat(64)}`
  const files = ['windows-8', 'macos-10'].map((client) => {
    const folder = join(userData, 'statistics-v1.1', client, scope)
    mkdirSync(folder, { recursive: true })
    // An empty file is enough: emptyQueues looks only for existence, and the fake openQueue holds
    // the content.
    writeFileSync(join(folder, 'formal.sqlite'), '')
    return join(folder, 'formal.sqlite')
  })
  const { session, queues, change } = start({ userData })
  await session.settled()
  await change('statistics-consent-v1', 'withdrawn')
  // The account field is gone along with the events, and debug.sqlite, which doesn't exist, isn't
  // opened.
  expect(Object.fromEntries(queues)).toEqual(Object.fromEntries(files.map((file) => [file, { events: [] }])))
})

test('a page that reports without end is refused after its hundredth report', async () => {
  // Only the clock of the budget stands still, so no token comes back: 150 requests meet 100
  // tokens and 50 are refused. Timers and promises run on.
  vi.useFakeTimers({ toFake: ['performance'] })
  const { session, pages, own, state } = start()
  await session.settled()
  const { generation } = state
  // interaction doesn't raise pending, so the limit of 32 plays no part.
  const answers = await Promise.all(Array.from({ length: 150 }, () => pages.interaction(own.request, { generation })))
  vi.useRealTimers()
  expect(answers.filter(Boolean)).toHaveLength(100)
})

// A role passes only at its own service and with a known prefix: dev is accepted for jobs, other
// isn't.
test.each([
  ['research', 'https://research.ondrel.example/', true],
  ['research', 'https://pre.research.ondrel.example/a', true],
  ['job', 'https://dev.jobs.ondrel.example/entrance', true],
  ['job', 'https://research.ondrel.example/', false],
  ['job', 'https://other.jobs.ondrel.example/', false],
] as const)('the %s window may report from %s: %s', (role, address, expected) =>
  expect(isExpectedPage(role, address)).toBe(expected),
)
