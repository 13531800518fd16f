/*
 * Drives the work-mode page in a browser by typing, keys and clicks, against a fake host and a
 * fake service. The tests follow a question or file from the composer through the creation of its
 * conversation to the service, and check where it ends up when a step fails, hangs or is stopped.
 * The answers for history and uploads are looked up at each request, so a test can swap them while
 * the page is shown. Drafts and the current conversation live outside the page, which is why they
 * are reset after each test.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { isAnswering } from '../conversationList/answering'
import { currentChatId } from '../conversationList/state'
import { skillsToMessageText } from '../conversation/tasks/skills'
import { eventBus } from '../shell/eventBus'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import type { IncomingCapability } from './capability'
import { putDraftsAway } from './draft/drafts'
import { WorkModePage } from './WorkModePage'

const patience = { timeout: 10_000 }
const create = vi.fn(() => ({ id: 8 }))
const removed = vi.fn()
const saved = vi.fn()
let history: () => unknown
let uploadAddress: () => unknown

beforeEach(() => {
  // Forgets the recorded calls, so that toHaveBeenCalledOnce counts those of one test; create
  // keeps its default answer.
  vi.clearAllMocks()
  fakeHost()
  history = () => ({ messages: [] })
  uploadAddress = () => ({ uploadUrl: `${location.origin}/store`, storageKey: 'k1' })
  fakeService({
    '/create-chat-list': create,
    '/batch-delete-chat-list': removed,
    '/quick-prompt/save': saved,
    '/conversation/messages': () => history(),
    '/attachment/upload-url': () => uploadAddress(),
  })
})
afterEach(() => {
  endShow()
  putDraftsAway()
  getDefaultStore().set(currentChatId, '')
})

function show(incomingCapability: IncomingCapability | null = null): void {
  showForTest(
    <WorkModePage
      incomingCapability={incomingCapability}
      onCapabilityConsumed={() => {}}
      onOpenCatalog={() => {}}
      onConversationChanged={() => {}}
    />,
  )
}

const input = page.getByRole('textbox', { name: '任务要求' })
async function ask(text: string): Promise<void> {
  await input.fill(text)
  await userEvent.keyboard('{Enter}')
}

test('a question that fails before it is sent ends its turn and says why', async () => {
  show()
  await expect.element(input).toHaveFocus()
  await ask('写报告')
  // without a client type nothing can be sent, and asking again wouldn't help
  await expect.element(page.getByText('桌面会话不可用，请重新打开窗口'), patience).toBeVisible()
  await expect.element(page.getByRole('group', { name: '提问' })).toHaveTextContent('写报告')
  expect(isAnswering()).toBe(false)
  expect(saved).toHaveBeenCalledWith(
    expect.objectContaining({ chatId: 8, buttonsName: 'task_helper', prompt: '写报告' }),
  )
})

test('a question that came back is asked again alone, and leaves the composer', async () => {
  let refuse = (_reason: Error): void => {}
  // The creation hangs until refuse is called, which leaves time to type the next question while
  // the first is under way.
  create.mockImplementationOnce(() => new Promise((_resolve, reject) => (refuse = reject)) as never)
  show()
  await ask('写报告')
  await userEvent.keyboard('再写一份')
  refuse(new Error('满了'))
  // The question that came back goes in front of what was typed since, on a line of its own.
  await expect.element(input).toHaveValue('写报告\n再写一份')
  // This creation never settles, so the turn that is asked again stays on the screen to be looked
  // at.
  create.mockImplementationOnce(() => new Promise<never>(() => {}) as never)
  await page.getByRole('button', { name: '重试' }).click()
  await expect.element(page.getByRole('group', { name: '提问' }).last()).toHaveTextContent(/^写报告$/)
  // Only the sent text leaves: behind '写报告' stands a line break and '再写一份', and the draft trims
  // the break away.
  await expect.element(input).toHaveValue('再写一份')
})

test('a task that the service refuses with its first word is asked again with all that belongs to it', async () => {
  // Supplies the client type without which a question ends before it is sent.
  Object.assign(window, {
    rerovuZuzutopStatistics: { context: async () => ({ generation: 1, businessClientType: 8 }) },
  })
  // Bound to window because the browser's fetch refuses another receiver. Requests other than the
  // chat stream still go to the fetch that stood here before.
  const answerOthers = window.fetch.bind(window)
  const sent: unknown[] = []
  window.fetch = async (address, init) => {
    if (!(address as string).endsWith('/sse/chat')) return answerOthers(address, init)
    sent.push(JSON.parse(init!.body as string))
    // The empty line made by the two line breaks ends an event in an event stream.
    const refusal = `data: ${JSON.stringify({ code: 80_021_001, msg: '人太多了' })}\n\n`
    return new Response(refusal, { headers: { 'Content-Type': 'text/event-stream' } })
  }
  show({ id: 1, kind: 'mcp', key: 'calendar', title: '日历', icon: '' })
  await expect.element(page.getByText('日历')).toBeVisible()
  await ask('写报告')
  await expect.element(input, patience).toHaveValue('写报告')
  // what stands in the composer by then needn't be what is asked again
  await input.fill('')
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(() => sent.length, patience).toBe(2)
  // Whole bodies are compared: clearing the composer in between must change neither the text nor
  // the skills.
  expect(sent[1]).toEqual(sent[0])
  expect(sent[1]).toMatchObject({ text: '写报告', skillSelections: [{ name: 'calendar' }] })
  delete window.rerovuZuzutopStatistics
})

test('a task that is stopped before it was handed over returns to the composer', async () => {
  // With a creation that never settles, the question has left the composer but not reached the
  // service when the stop button is clicked.
  create.mockImplementationOnce(() => new Promise<never>(() => {}) as never)
  show()
  await ask('写报告')
  await page.getByRole('button', { name: '停止生成' }).click()
  await expect.element(input).toHaveValue('写报告')
  await expect.element(page.getByRole('group', { name: '提问' })).not.toBeInTheDocument()
  expect(isAnswering()).toBe(false)
})

test('a task that was not handed over yet waits in the composer when another page takes the place', async () => {
  create.mockImplementationOnce(() => new Promise<never>(() => {}) as never)
  show()
  await ask('写报告')
  await expect.element(page.getByRole('group', { name: '提问' })).toHaveTextContent('写报告')
  // Takes the page down but leaves the drafts alone, so the second page can find the question that
  // was given back.
  endShow()
  show()
  await expect.element(input).toHaveValue('写报告')
  expect(isAnswering()).toBe(false)
})

test('a conversation that would reopen as a chat is not kept', async () => {
  // The conversation exists by now and only its record can't be saved, so it has to be deleted
  // again under the id 8.
  saved.mockImplementationOnce(() => {
    throw new Error('满了')
  })
  show()
  await ask('写报告')
  await expect.element(page.getByText('满了', { exact: false }), patience).toBeVisible()
  expect(removed).toHaveBeenCalledWith({ chatListIds: [8] })
  expect(getDefaultStore().get(currentChatId)).toBe('')
})

test('what breaks a limit is refused before anything is created', async () => {
  // The character takes three bytes in UTF-8: 86 of them make 258, just over the limit of 256,
  // while 85 would make 255.
  show({ id: 1, kind: 'skill', key: 'long', title: '长'.repeat(86), icon: '' })
  await ask('写报告')
  await expect.element(page.getByText('技能展示名称不能超过 256 字节')).toBeVisible()
  await expect.element(input).toHaveValue('写报告')
  expect(create).not.toHaveBeenCalled()
})

test('nothing is sent while a file uploads or has failed; the first one creates the conversation', async () => {
  let fail = (_reason: Error): void => {}
  // Keeps the file uploading until fail is called. The retry further down asks again and hangs in
  // the same way.
  uploadAddress = () => new Promise((_resolve, reject) => (fail = reject))
  show()
  await expect.element(input).toHaveFocus()
  eventBus.emit('work-files', [new File(['1'], '笔记.txt')])
  await expect.element(page.getByText('上传中')).toBeVisible()
  await ask('读一读')
  await expect.element(page.getByText('文件正在上传，请稍后再试')).toBeVisible()
  // The question was refused, so this id can only come from the upload.
  await expect.poll(() => getDefaultStore().get(currentChatId)).toBe(8)
  fail(new Error('满了'))
  await expect.element(page.getByText('满了', { exact: false })).toBeVisible()
  // The text is still there to be sent, because a refusal comes before the draft is taken.
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('请先删除上传错误的文件')).toBeVisible()
  await expect.element(input).toHaveValue('读一读')
  await page.getByRole('button', { name: '重试上传 笔记.txt' }).click()
  // under the pointer its name shows, too
  await expect.element(page.getByText('上传中').first()).toBeVisible()
  await page.getByRole('button', { name: '移除 笔记.txt' }).click()
  await expect.element(page.getByRole('button', { name: '发送' })).toBeEnabled()
  // The retried upload used the conversation of the first attempt, and the refused questions
  // created none.
  expect(create).toHaveBeenCalledOnce()
})

test('a copied question brings its skills along', async () => {
  show()
  await expect.element(input).toHaveFocus()
  const clipboardData = new DataTransfer()
  const question = { text: '写一份方案', skills: [{ name: 'docs', displayname: '云文档', type: 'mcp' }] }
  // The skills travel inside the plain text, and the composer has to take them out again.
  clipboardData.setData('text/plain', skillsToMessageText(question.text, question.skills))
  // It has to bubble, since React listens at the root of the page and not at the field.
  input.element().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await expect.element(page.getByRole('button', { name: '移除 云文档' })).toBeVisible()
  await expect.element(input).toHaveValue('写一份方案')
})

// Each row holds the name of the case, the reason in the service's answer and the text to be
// shown; without a reason the page falls back on a text of its own.
test.each([
  ['no reason', '', '签发上传 URL 失败'],
  ['a reason', '空间已满', '空间已满'],
])('a file that the service refuses with %s says what went wrong', async (_with, desc, shown) => {
  const answer = window.fetch.bind(window)
  window.fetch = async (address, init) => {
    // fetch takes a string, a URL or a Request, and a Request keeps its address in url.
    const { pathname } = new URL(address instanceof Request ? address.url : address)
    // The refusal comes as a successful HTTP response, so it can be told only from the body.
    return pathname.endsWith('/upload-url') ? Response.json({ code: 0, flag: false, desc }) : answer(address, init)
  }
  show()
  await expect.element(input).toHaveFocus()
  eventBus.emit('work-files', [new File(['1'], '笔记.txt')])
  await expect.element(page.getByText(shown, { exact: false })).toBeVisible()
})

test('a broken history says so and can be loaded again', async () => {
  // An answer without messages counts as broken, unlike one with an empty list.
  history = () => ({})
  // Set before the page is shown, because the page opens the current conversation as it mounts.
  getDefaultStore().set(currentChatId, 7)
  show()
  await expect.element(page.getByText('工作对话历史加载失败，请重新打开对话')).toBeVisible()
  history = () => ({ messages: [{ role: 'user', id: 'q', content: '昨天的问题' }] })
  await page.getByRole('button', { name: '重试' }).click()
  await expect.element(page.getByText('昨天的问题'), patience).toBeVisible()
})
