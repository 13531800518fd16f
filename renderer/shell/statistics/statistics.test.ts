/*
 * Drives the statistics modules through their index with a mocked bridge in place of the host.
 * Each test imports them afresh, because context, revision, last visit and response handles live
 * in module variables. The tests then follow a report from the refresh of the context, through the
 * page view, to `track`, and check what is dropped on the way.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { StatisticsContext } from '../../../shared/channels/statistics'
import type { StatisticsBridge } from '../../../shared/bridgeObjects'

const context: StatisticsContext = {
  owner: 'desktop',
  generation: 3,
  surfaceId: 'surface',
  pageKey: 'desk',
  platform: 'windows',
  businessClientType: 8,
  canCollect: true,
  accountReady: true,
}
const bridge = {
  context: vi.fn<StatisticsBridge['context']>(),
  track: vi.fn<StatisticsBridge['track']>(),
  chatDecision: vi.fn<StatisticsBridge['chatDecision']>(),
  pageView: vi.fn<StatisticsBridge['pageView']>(),
  interaction: vi.fn<StatisticsBridge['interaction']>(),
}
let statistics: typeof import('.')

beforeEach(async () => {
  vi.resetModules()
  // This also removes the mocks' results, so the defaults below have to be set after it.
  vi.resetAllMocks()
  bridge.context.mockResolvedValue(context)
  bridge.track.mockResolvedValue(true)
  bridge.pageView.mockResolvedValue(true)
  vi.stubGlobal('window', { rerovuZuzutopStatistics: bridge })
  vi.stubGlobal('location', { hash: '#/desk' })
  statistics = await import('.')
})

test('a page is reported once, and again when it shows something else', async () => {
  await statistics.refreshDesktopStatisticsContext()
  // The view key is the same as before, so no second page view goes out.
  await statistics.refreshDesktopStatisticsContext()
  statistics.reportDesktopPage('desktop.chat')
  // Joins the refresh that `reportDesktopPage` has started, so that its page view is done before
  // the check.
  await statistics.refreshDesktopStatisticsContext()
  expect(bridge.pageView.mock.calls).toEqual([
    [3, '3:surface:#/desk:', undefined],
    [3, '3:surface:#/desk:desktop.chat', 'desktop.chat'],
  ])
  expect(bridge.track).toHaveBeenCalledExactlyOnceWith(3, 'GENERAL_CHAT_PAGE_VIEW', { scene: 'general_chat' })
})

test('an answer from before a change of page counts for nothing', async () => {
  let answerFirst: (answer: StatisticsContext) => void = () => {}
  bridge.context.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)))
  const refreshed = statistics.refreshDesktopStatisticsContext()
  // Raises the revision while the first question is still open. The answer with generation 2 was
  // asked for under the old revision and is dropped; the same refresh then asks again and gets
  // generation 3.
  statistics.reportDesktopPage('desktop.space')
  answerFirst({ ...context, generation: 2 })
  await refreshed
  expect(statistics.getStatisticsGeneration()).toBe(3)
  expect(bridge.pageView).toHaveBeenCalledExactlyOnceWith(3, '3:surface:#/desk:desktop.space', 'desktop.space')
})

test('where nothing may be collected, or no host answers, reports and decisions have their plain outcome', async () => {
  bridge.context.mockRejectedValueOnce(new Error('no'))
  await expect(statistics.getDesktopBusinessClientType()).rejects.toThrow('桌面会话不可用，请重新打开窗口')
  // The client type depends on the context alone, not on `canCollect`, so '8' is still returned
  // while `track` is never reached.
  bridge.context.mockResolvedValue({ ...context, canCollect: false })
  bridge.chatDecision.mockRejectedValue(new Error('no'))
  expect(await statistics.getDesktopBusinessClientType()).toBe('8')
  expect(await statistics.getDesktopChatDecision('chat')).toEqual({ route: 'v2' })
  expect(await statistics.trackDesktopEvent('share_button_click')).toBe(false)
  expect(bridge.track).not.toHaveBeenCalled()
})

test.each([
  ['copy_button_click', { chatId: 1 }, {}],
  ['file_upload_callback', { status: '1', name: 'secret.pdf' }, { status: '1' }],
  ['desktop_action', { action: 'logout', result: 'maybe' }, undefined],
  ['GENERAL_CHAT_SEND_ACCEPTED', {}, undefined],
  ['EDITOR', {}, undefined],
])('the collector reports of %s %j: %j', async (name, properties, reported) => {
  statistics.BrantCollector.onEvent(name, properties)
  // `onEvent` returns before its report is made. Waiting for the shared refresh, and one more
  // turn, lets `track` be called first.
  await statistics.refreshDesktopStatisticsContext()
  await Promise.resolve()
  expect(bridge.track.mock.calls).toEqual(reported ? [[3, name, reported, undefined]] : [])
})

test('of the response handles the oldest is forgotten first', () => {
  // These are 101 handles for a limit of 100, so adding `r100` drops `r0`. Ids are compared as
  // strings: chat 1 and chat '1' are the same.
  for (let id = 0; id <= 100; id += 1) statistics.rememberDesktopResponseHandle(1, `r${id}`, `h${id}`)
  expect(['r0', 'r1', 'r100'].map((id) => statistics.desktopResponseHandle('1', id))).toEqual([undefined, 'h1', 'h100'])
})
