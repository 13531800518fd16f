/*
 * Runs the whole desk in a browser against a fake host and a fake service. Each test starts from a
 * freshly shown shell whose history list has arrived; it then acts as the user through clicks and
 * keys, or as the host through `host.push`, and reads the outcome from the page, from what the
 * host heard and from the store. Running answers are simulated with `reportAnswer`, where
 * `canBeLeft` decides whether the desk may move on.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { useTaskHelperStore } from '../conversation/tasks/store'
import { reportAnswer } from '../conversationList/answering'
import { currentChatId } from '../conversationList/state'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { showForTest } from '../shell/showForTest'
import { WorkbenchShell } from './WorkbenchShell'

const conversations = [
  { id: 1, chatListName: '黄山两日游' },
  { id: 2, title: '旧的智能体对话', botId: 7 },
  { id: 3, name: '周报' },
]
/**
 * Answers of the prompt query by conversation id. In the first test 1 opens in chat mode, 3 in
 * work mode, and 2 shows the notice about a retired function.
 */
const records: Record<string, object> = { 1: { buttonsName: 'normal' }, 2: {}, 3: { type: 'task_helper' } }

let host: ReturnType<typeof fakeHost>
let list: () => unknown
let leave: () => void

beforeEach(async () => {
  host = fakeHost()
  list = () => conversations
  // The list is asked through `list` at the time of the request, so a test can replace it midway.
  // Creating a conversation stays pending for good.
  fakeService({
    '/chat-list': () => list(),
    '/quick-prompt/query': ({ chatId }) => records[String(chatId)],
    '/create-chat-list': () => new Promise(() => {}),
  })
  leave = showForTest(<WorkbenchShell />)
  await expect.element(entry('黄山两日游')).toBeVisible()
})
// The stores belong to the module, not to the shown shell: a running answer or an open id would
// otherwise carry over into the next test.
afterEach(() => {
  leave()
  reportAnswer('chat', { loading: false, complete: true })
  getDefaultStore().set(currentChatId, '')
  useTaskHelperStore.getState().setIsAnswering(false)
})

/**
 * Exact, because a name otherwise matches as a part of a longer one. It finds plain buttons such
 * as 取消 as well as conversations.
 */
const entry = (name: string) => page.getByRole('button', { name, exact: true })
const mode = (name: string) => page.getByRole('radio', { name })
const openId = () => getDefaultStore().get(currentChatId)
const title = () => host.heard('workbench:layout')[0].title

test('opens on a new task and then the conversations that are chosen, each in its mode', async () => {
  await expect.element(mode('工作')).toBeChecked()
  expect(title()).toBe('新任务')

  await entry('黄山两日游').click()
  await expect.element(entry('黄山两日游')).toHaveAttribute('aria-current', 'page')
  await expect.element(mode('对话')).toBeChecked()
  expect(title()).toBe('黄山两日游')

  await entry('周报').click()
  await expect.element(mode('工作')).toBeChecked()

  await entry('旧的智能体对话').click()
  await expect.element(page.getByText('此记录来自已停用的专用功能', { exact: false })).toBeVisible()
})

test('other windows hand over prompts, whatever is shown, and their usage events', async () => {
  const track = vi.fn(async () => true)
  const context = async () => ({ generation: 1, canCollect: true })
  Object.assign(window, { rerovuZuzutopStatistics: { context, track, pageView: track } })
  // Leaves the conversation first, so that the prompt has to bring the composer back on screen.
  await entry('技能与连接器').click()
  host.push('desk:prompt', '截图里是什么？')
  await expect.element(page.getByRole('textbox', { name: '提问题，找答案' })).toHaveValue('截图里是什么？')

  host.push('telemetry:event', { eid: 'copy_button_click', params: {}, mid: 'APP' })
  // The leading 1 equals the generation that `context` returns above.
  await expect.poll(() => track.mock.calls).toContainEqual([1, 'copy_button_click', {}, undefined])
  delete window.rerovuZuzutopStatistics
})

test('a mode leads back to its conversation from elsewhere, and to a new one from there', async () => {
  await entry('黄山两日游').click()
  await expect.element(mode('对话')).toBeChecked()
  await page.getByRole('button', { name: '管理历史记录' }).click()
  await expect
    .poll(() => host.heard('workbench:layout')[0])
    .toMatchObject({ title: '历史对话', contentSurface: 'surface' })

  // Chat is still the mode while the history is shown, so this click just returns to the open
  // conversation. The next one finds that conversation on screen and begins a new one.
  await mode('对话').click()
  await expect.poll(title).toBe('黄山两日游')
  await mode('对话').click()
  await expect.poll(title).toBe('新对话')
  mode('对话').element().focus() // the composer has taken the focus after the click
  // The focus moves once the switch has been accepted, hence the wait for it.
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(mode('工作')).toHaveFocus()
  await expect.poll(title).toBe('新任务')
})

test('a right click on a conversation offers to rename and to delete that one', async () => {
  await entry('黄山两日游').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '重命名' }).click()
  await expect.element(page.getByRole('textbox', { name: '输入新名称' })).toHaveValue('黄山两日游')
  await userEvent.keyboard('{Escape}')
  await expect.element(entry('黄山两日游')).toHaveFocus()

  await entry('周报').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await expect.element(page.getByText(/^“周报”/)).toBeVisible()
  await entry('取消').click()
  // Neither the right clicks nor the cancelled dialogs have opened a conversation.
  expect(openId()).toBe('')

  // the open one makes place for the next question
  await mode('对话').click()
  await entry('黄山两日游').click()
  await entry('黄山两日游').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await entry('删除').click()
  await expect.element(page.getByRole('textbox', { name: '提问题，找答案' })).toHaveFocus()
  // An empty id stands for a new conversation that the service doesn't know yet.
  expect(openId()).toBe('')
})

test('nothing leads away from a running answer', async () => {
  // Tasks and chat keep separate records of a running answer; both are set here and both are reset
  // after the test.
  useTaskHelperStore.getState().setIsAnswering(true)
  reportAnswer('chat', { loading: true, complete: false })
  await entry('黄山两日游').click()
  await expect.element(page.getByText('请先停止当前回复，再切换任务')).toBeVisible()
  host.push('desk:question', { question: '今天天气如何？' })
  expect(title()).toBe('新任务')
  await expect.poll(() => host.heard('preferences:activity')).toEqual([true])
})

test('who leaves right after sending is led on once the service has the question', async () => {
  reportAnswer('chat', { loading: true, complete: false, canBeLeft: 'soon' })
  // Two clicks while leaving has to wait: the later one wins, so 1 opens in the end and not 3.
  await entry('周报').click()
  await entry('黄山两日游').click()
  await expect.element(entry('黄山两日游')).toHaveAttribute('aria-current', 'page')
  // The entry is already marked as current, but the store keeps the old id until the service has
  // the question.
  expect(openId()).toBe('')
  reportAnswer('chat', { loading: true, complete: false, canBeLeft: true })
  await expect.poll(openId).toBe(1)

  // an answer that can't be left after all
  reportAnswer('chat', { loading: true, complete: false, canBeLeft: 'soon' })
  await mode('工作').click()
  // The wait ends in a refusal this time: the message appears and conversation 1 stays open.
  reportAnswer('chat', { loading: false, complete: false, canBeLeft: false })
  await expect.element(page.getByText('请先停止当前回复，再切换任务')).toBeVisible()
  expect(openId()).toBe(1)
})

test('a question of another window waits until the service has the one that was just sent', async () => {
  reportAnswer('chat', { loading: true, complete: false, canBeLeft: 'soon' })
  host.push('desk:question', { question: '今天天气如何？' })
  // Gives the desk a frame in which a question that didn't wait would have changed the title.
  await new Promise(requestAnimationFrame)
  expect(title()).toBe('新任务')
  reportAnswer('chat', { loading: true, complete: false, canBeLeft: true })
  // nor does a click in that moment take its place
  await entry('周报').click()
  await expect.element(page.getByRole('group', { name: '提问' })).toHaveTextContent('今天天气如何？')
})

test('says that the list was not loaded, keeps the old one and tries again', async () => {
  const fail = (): never => {
    throw new Error('broken')
  }
  // Takes effect with the next request, which the push below sets off.
  list = fail
  host.push('desk:conversations-changed')
  await expect.element(page.getByText('历史列表加载失败，请重试')).toBeVisible()
  await expect.element(entry('黄山两日游')).toBeVisible()

  list = () => [{ id: 4, name: '新的对话' }]
  await entry('刷新历史').click()
  await expect.element(entry('新的对话')).toBeVisible()
  await expect.element(page.getByText('历史列表加载失败，请重试')).not.toBeInTheDocument()

  // a list that never came isn't an empty one; it says so itself, once
  list = fail
  // The changed session empties the list before it is loaded again. With no entries left, the
  // failure shows in the list's place with 重试, and the alert that goes with a kept list stays
  // away.
  host.push('statistics:session-changed', { generation: 3 })
  await expect.element(entry('重试')).toBeVisible()
  await expect.element(page.getByText('历史列表加载失败，请重试')).not.toBeInTheDocument()
  list = () => [{ id: 4, name: '新的对话' }]
  // nobody has to press anything for what only the connection was missing for
  host.push('network:restored')
  await expect.element(entry('新的对话')).toBeVisible()
})

test('another account sees nothing of the former one, however late its list comes', async () => {
  const waiting: ((items: object[]) => void)[] = []
  list = () => new Promise((resolve) => waiting.push(resolve))
  host.push('task-search:request', 'search-1')
  // Makes sure that the former account's request is under way before the account changes.
  await expect.poll(() => waiting).toHaveLength(1)

  list = () => [{ id: 9, name: '另一个账户的对话' }]
  host.push('statistics:session-changed', { generation: 2 })
  await expect.element(entry('另一个账户的对话')).toBeVisible()
  // The old answer arrives last, after the new list is on screen, and must be dropped. The search
  // that was asked for before the change then gets the new account's row alone.
  waiting[0]?.(conversations)
  await expect
    .poll(() => host.heard('task-search:data'))
    .toEqual([{ id: 'search-1', rows: [{ id: 9, title: '另一个账户的对话' }] }])
  await expect.element(entry('黄山两日游')).not.toBeInTheDocument()
})

test('the title bar hears the widths of its parts again when the page is zoomed', async () => {
  // Spied on from here, so the layout sent when the shell opened isn't counted and exactly one
  // message is expected.
  const send = vi.spyOn(window.pageChannel!, 'send')
  vi.stubGlobal('devicePixelRatio', devicePixelRatio * 1.2)
  onTestFinished(() => void vi.unstubAllGlobals())
  // Replacing devicePixelRatio fires no event by itself, so the resize that comes with zooming is
  // sent by hand.
  window.dispatchEvent(new Event('resize'))
  await expect.poll(() => send.mock.calls.map(([name]) => name)).toEqual(['workbench:layout'])
})

test('the title bar folds the sidebar away, and the search opens from the keyboard', async () => {
  host.push('workbench:sidebar-toggled')
  await expect.poll(() => host.heard('workbench:sidebar')).toEqual([true])
  // The width is reported as 0 and the sidebar leaves the document altogether, so it can't be
  // reached with Tab either.
  await expect.poll(() => host.heard('workbench:layout')[0].canvasWidth).toBe(0)
  await expect.element(page.getByRole('complementary')).not.toBeInTheDocument()
  await userEvent.keyboard('{Control>}k{/Control}')
  expect(host.heard('workbench:search-history')).toEqual([])
})
