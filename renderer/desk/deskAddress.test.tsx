/*
 * Runs the whole desk in a browser against a fake host and a fake service, and checks which
 * conversation ends up open. Requests come in by the page's address, a clicked link or a push from
 * the host. The service's answers to new conversations are held back, so a test can act between
 * request and answer. Host, requests and deletions are fresh for each test, but the atoms live in
 * the default store and have to be reset afterwards.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { openDraft } from '../conversation'
import {
  currentBotId,
  currentChatId,
  deskModeAtom,
  reportAnswer,
  startNewConversation,
  useAiCharacterStore,
} from '../conversationList'
import { configuration } from '../shell/configuration'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { setQueryString } from '../shell/utilities'
import { holdConversation } from '../shell/useHold'
import { ANALYSE_TABLES } from '../space/files/analyseTables'
import { WorkbenchShell } from './WorkbenchShell'

const { get } = getDefaultStore()
const entry = (name: string) => page.getByRole('button', { name, exact: true })

let host: ReturnType<typeof fakeHost>
/** What the service was asked to begin, and how it answers each. */
let begun: { body: object; answer: (created: object) => void }[]
let removed: unknown[]

beforeEach(() => {
  ;[begun, removed] = [[], []]
  // The promise stays open until a test calls `answer`, and `begun` keeps the requests in the
  // order they came.
  const begin = (body: object): Promise<object> => new Promise((answer) => begun.push({ body, answer }))
  host = fakeHost()
  fakeService({
    '/create-chat-list': begin,
    '/addPersonality': begin,
    '/addShare': begin,
    '/chat-list': () => [null, { id: 1, name: '黄山两日游' }, { id: 2, name: '智能体对话', botId: 7 }],
    '/quick-prompt/query': () => ({ buttonsName: 'normal' }),
    '/del-chat-list': ({ chatListId }) => void removed.push(chatListId),
  })
})
// The desk is taken down first, then the shared state is emptied. Without the last line, the
// answer left running by one test would make the next one refuse to switch.
afterEach(() => {
  endShow()
  startNewConversation({ newSession: true })
  reportAnswer('chat', { loading: false, complete: true })
})

async function openDesk(asked: Record<string, string>): Promise<void> {
  // The address has to be set before the desk is shown, because it is followed once on mounting.
  history.replaceState(null, '', setQueryString(asked))
  showForTest(<WorkbenchShell />)
  // an empty entry of the list takes nothing else away
  await expect.element(entry('黄山两日游')).toBeVisible()
}
/**
 * Chat, agent and character in one string; join writes null and undefined as nothing, so '5,7,' is
 * chat 5 with agent 7 and no character.
 */
const open = () => [get(currentChatId), get(currentBotId), useAiCharacterStore.getState().personalityId].join()

// In the last row the address holds only a key, so character 9 can come only from the service's
// answer.
test.each([
  ['an agent', { botId: '7' }, { botId: '7' }, { id: 5, botId: 7 }, '5,7,'],
  ['a character', { personalityId: '8' }, { personalityId: '8', marketId: null }, { id: 5, personalityId: 8 }, '5,,8'],
  ['a shared character', { shareKey: 'k+/=' }, { key: 'k+/=' }, { id: 5, personalityId: 9 }, '5,,9'],
])('an address begins one conversation with %s', async (_who, asked, body, created, expected) => {
  // 'k+/=' goes in as 'k%2B%2F%3D'; a bare plus would be read back as a space by URLSearchParams.
  await openDesk(Object.fromEntries(Object.entries(asked).map(([name, value]) => [name, encodeURIComponent(value)])))
  await expect.poll(() => begun.map((one) => one.body)).toEqual([body])
  begun[0]!.answer(created)
  await expect.poll(open).toBe(expected)
  expect(get(deskModeAtom)).toBe('chat')
  // The parameters must be gone, or a reload would begin another conversation.
  expect(location.search).not.toMatch(/botId|personalityId|shareKey/)
})

test.each([
  ['the conversation that it names', { chatId: '1' }, '1,,'],
  ['one with an agent, which goes on', { chatId: '2', botId: '7' }, '2,7,'],
])('an address opens %s', async (_which, asked, expected) => {
  await openDesk(asked)
  await expect.poll(open).toBe(expected)
  expect(begun).toEqual([])
})

test('an address opens no window, which the user may', async () => {
  await openDesk({ initPage: 'resume_bot' })
  // The address is emptied just before its wishes are followed, so waiting for this keeps the next
  // check from passing too early.
  await expect.poll(() => location.search).not.toContain('initPage')
  expect(host.heard('feature-window:open')).toBeUndefined()
  // The same name does open the window when it comes from the host, which shows that the address
  // was the reason for the refusal.
  host.push('desk:operation', { buttonsName: 'resume_bot' })
  await expect.poll(() => host.heard('feature-window:open')).toEqual(['job'])
})

test('a link to the desk leads on in this one, and not to another', async () => {
  await openDesk({})
  const link = document.body.appendChild(document.createElement('a'))
  // With this target the browser would open another page; the desk's click listener has to prevent
  // that and follow chatId=1 itself.
  Object.assign(link, { href: `${configuration.serviceOrigin}/desk?chatId=1`, target: '_blank', textContent: '继续聊' })
  await page.getByRole('link', { name: '继续聊' }).click()
  await expect.poll(open).toBe('1,,')
  link.remove()
})

test('a conversation that comes when the user has gone elsewhere stays closed, and is gone again', async () => {
  await openDesk({ botId: '7' })
  await expect.poll(() => begun).toHaveLength(1)
  await entry('黄山两日游').click()
  await expect.poll(open).toBe('1,,')
  // The answer for agent 7 comes only after conversation 1 was opened. Conversation 5 must then be
  // deleted at the service and must not replace the open one.
  begun[0]!.answer({ id: 5, botId: 7 })
  await expect.poll(() => removed).toEqual([5])
  expect(open()).toBe('1,,')
})

test('a running answer keeps its conversation', async () => {
  await openDesk({})
  // An answer that is no longer loading but not yet complete still counts as running.
  reportAnswer('chat', { loading: false, complete: false })
  host.push('desk:operation', { buttonsName: 'bot_deep_inference' })
  await expect.element(page.getByText('对话进行中，请稍后再试')).toBeVisible()
  expect(begun).toEqual([])
})

// Each way of asking is a function because the table is built before beforeEach has made the host.
test.each([
  ['an agent', () => host.push('desk:operation', { buttonsName: 'bot_deep_inference', force: true })],
  ['a capability', () => host.push('desk:operation', { buttonsName: 'text_translation' })],
  ['an analysis of tables', () => host.push('desk:ask-about-files', [], ANALYSE_TABLES)],
])('what is being written over a conversation is not lost to %s that another window asks for', async (_what, ask) => {
  await openDesk({})
  await entry('黄山两日游').click()
  await expect.poll(open).toBe('1,,')
  await expect.element(page.getByRole('textbox', { name: '提问题，找答案' })).toBeVisible()
  history.replaceState(null, '', '#/desk')
  // its next question needs a conversation of its own
  openDraft().isSetToService = true
  // holdConversation returns its own release, which runs when the test finishes, even a failed
  // one, so the hold can't block later tests.
  onTestFinished(holdConversation(() => true))
  ask()
  await expect.element(page.getByText('请先提交或关闭正在填写的内容，再切换任务')).toBeVisible()
  // Conversation 1 is still open and the service was asked for no new one.
  expect([open(), begun]).toEqual(['1,,', []])
})
