/*
 * Runs the composer in a real browser, with the host, the service and the chat page's handlers
 * replaced by fakes. Each test starts from an AskWindow drawn in conversation 1, types or clicks
 * as a user would, and then looks at what reached the handlers, the field or the shared jotai
 * store. That store and the drafts in it outlive a test, so what a test changes there has to be
 * put back before the next one. Sending passes through several awaited steps, which is why most
 * results are polled for.
 */
import { getDefaultStore } from 'jotai'
import { flushSync } from 'react-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { buttonsInfo, openDraft, questionAtom } from '../../conversation/draft/drafts'
import { chatWithTaskMemoryAtom } from '../../conversation/memory'
import { curDialogRound } from '../../conversation/state'
import { currentChatId } from '../../conversationList/state'
import { useQuoteStore } from '../../markdown/quote/quoteStore'
import { isEbgPageAtom } from '../../shell/state/account'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { AskWindow } from './AskWindow'
import type { AskWindowProps } from './props'

const { get, set } = getDefaultStore()
/**
 * For results that come only after the sender's awaited steps, such as the session lookup and the
 * text inspection.
 */
const patience = { timeout: 10_000 }
const saved = vi.fn()
const handleSendBtnClick = vi.fn<AskWindowProps['handleSendBtnClick']>()
const stopAnswer = vi.fn()
const handleRecoverBySendMsg = vi.fn()

let host: ReturnType<typeof fakeHost>

/**
 * Every call starts from the defaults, so a plain show() takes back an earlier change: after
 * show({ isAnswerComplete: false }) it reports the answer as complete again.
 */
function show(change: Partial<AskWindowProps> = {}): void {
  showForTest(
    <div style={{ paddingTop: 300 }}>
      <AskWindow
        isAnswerComplete
        mergedList={[]}
        handleSendBtnClick={handleSendBtnClick}
        stopAnswer={stopAnswer}
        handleRecoverBySendMsg={handleRecoverBySendMsg}
        {...change}
      />
    </div>,
  )
}

beforeEach(() => {
  vi.resetAllMocks()
  // Has to follow the reset, which drops return values. Without it the handler would return
  // undefined, which the sender takes for a refusal and gives the question back.
  handleSendBtnClick.mockReturnValue(true)
  // The sender asks the host for a session first and drops the request when there is none, so a
  // truthy answer is needed for any question to get through.
  host = fakeHost({ 'store:get': () => 'session' })
  // The user's own prompts come only with a keyword: "/" offers the two recommended ones, "/报"
  // offers 我的报告 as well.
  fakeService({
    '/quick-prompt/save': saved,
    '/csend': ({ text }) => !String(text).includes('违禁'),
    '/prompt/slash': ({ keyword }) => ({
      recommend_prompts: ['周报', '翻译'].map((title) => ({ title, content: `帮我写${title}` })),
      user_prompts: keyword ? [{ title: '我的', content: '我的报告' }] : [],
    }),
  })
  set(currentChatId, 1)
  show()
})
afterEach(async () => {
  await input.fill('') // else the text would wait for the next composer of this conversation
  endShow()
  // The account flag and the chosen capability are in the shared store and would change how the
  // next test's question is sent.
  set(isEbgPageAtom, false)
  openDraft().choose('')
  delete window.tabAPI
})

const input = page.getByRole('textbox', { name: '提问题，找答案' })
const send = page.getByRole('button', { name: '发送' })
/**
 * The texts of all calls in order, so a check of the length also shows that nothing was sent
 * twice.
 */
const asked = () => handleSendBtnClick.mock.calls.map(([{ text }]) => text)

test('sends once and at once; what is typed meanwhile is the next question', async () => {
  let accept = (_accepted: boolean): void => {}
  // The promise stays open until accept is called, which keeps the sender busy while more is
  // typed.
  handleSendBtnClick.mockReturnValue(new Promise((resolve) => (accept = resolve)))
  await expect.element(input).toHaveFocus()
  await expect.element(send).toBeDisabled()
  await userEvent.keyboard('黄山怎么玩？{Shift>}{Enter}{/Shift}两天{Enter}')
  // The short limit is the "at once" of the title. Shift+Enter has to give a line break and only
  // the plain Enter a question.
  await expect.poll(asked, { timeout: 500 }).toEqual(['黄山怎么玩？\n两天'])
  await expect.element(send).toHaveAttribute('aria-busy', 'true')
  // Both Enters meet a busy sender, which returns at once. Only the text of the first submit is
  // taken from the draft, so 还有 stays in the field.
  await userEvent.keyboard('{Enter}还有{Enter}')
  accept(true)
  await expect.element(send).toHaveAttribute('aria-busy', 'false')
  await expect.element(input).toHaveValue('还有')
  expect(asked()).toHaveLength(1)

  // The handler is a mock, so the test reports the sending itself. The saved entry must carry
  // conversation 1, where the question was asked, and not the 5 reported here.
  handleSendBtnClick.mock.calls[0]?.[0].onSent?.(5)
  await expect.poll(() => saved.mock.calls[0]?.[0]).toMatchObject({ funcType: '通用', chatId: 1 })
})

test('keeps a question that was refused', async () => {
  // On false the sender calls giveBack, which puts the taken text into the draft again.
  handleSendBtnClick.mockReturnValue(false)
  await input.fill('再说一次')
  await send.click()
  await expect.poll(asked, patience).toHaveLength(1)
  await expect.element(send).toBeEnabled()
  await expect.element(input).toHaveValue('再说一次')
})

test('files that are dropped while an answer runs are left to the desk, which says what becomes of them', async () => {
  show({ isAnswerComplete: false })
  // Waits until the composer is drawn as answering; before that it would still take the drop
  // itself.
  await expect.element(input).toHaveAttribute('readonly')
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['周一开会'], '安排.txt'))
  const heard = vi.fn()
  window.addEventListener('drop', heard, { once: true })
  input.element().dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
  expect(heard).toHaveBeenCalled()
  show()
  await expect.element(input).not.toHaveAttribute('readonly')
})

test('Enter that ends the composition of a word sends nothing', async () => {
  await input.fill('你好')
  // With an input method, this Enter confirms the word. Its default must not be prevented, or the
  // word could not be completed.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true, cancelable: true })
  input.element().dispatchEvent(enter)
  expect(enter.defaultPrevented).toBe(false)
  await expect.element(send).toHaveAttribute('aria-busy', 'false')
})

test('opens an address beside the assistant instead of asking it', async () => {
  const createTab = vi.fn(async () => ({ id: 2, tabs: [] }))
  Object.assign(window, { tabAPI: { createTab } })
  await input.fill(' example.com ')
  await userEvent.keyboard('{Enter}')
  expect(createTab).toHaveBeenCalledWith('https://example.com')
  expect(host.heard('side-panel:show')).toEqual([])
  await expect.element(send).toHaveAttribute('aria-busy', 'false')
  // the user looks at the page, comes back and presses into the field
  ;(document.activeElement as HTMLElement).blur()
  await input.click()
  await userEvent.keyboard('你好')
  await expect.element(input).toHaveValue('你好')
})

test('offers prompts after "/", to the keyboard and the mouse', async () => {
  await input.click()
  await userEvent.keyboard('/')
  await expect.element(page.getByRole('option', { name: '翻译' })).toBeVisible()
  // Nothing is active at first (-1), so the first ArrowDown goes to 0 and the second to 1, which
  // is 翻译. Enter then picks the prompt instead of sending.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  await expect.element(input).toHaveValue('帮我写翻译')
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()

  await input.fill('/报')
  await page.getByRole('option', { name: '我的报告' }).click()
  await expect.element(input).toHaveValue('我的报告')
  // Pressing on an option must not take the focus from the field.
  await expect.element(input).toHaveFocus()
})

test('stops an answer, takes no text meanwhile and has the focus again afterwards', async () => {
  await input.fill('你好')
  await userEvent.keyboard('{Enter}')
  await expect.poll(asked, patience).toHaveLength(1)
  const ground = () => getComputedStyle(input.element().parentElement!).backgroundColor
  const usual = ground()
  show({ isAnswerComplete: false })
  await expect.element(input).toHaveAttribute('readonly')
  await expect.element(input).toHaveAttribute('placeholder', '回答结束后可以继续输入')
  await expect.poll(ground).not.toBe(usual)
  await page.getByRole('button', { name: '停止生成' }).click()
  expect(stopAnswer).toHaveBeenCalledOnce()

  ;(document.activeElement as HTMLElement).blur()
  show()
  await expect.element(input).toHaveFocus()
})

test('another conversation begins empty; what was typed waits in its own', async () => {
  await input.fill('刚写一半')
  set(currentChatId, 2)
  await expect.element(input).toHaveValue('')
  // The atom must follow the conversation too, not just the field, since other code reads the
  // question from there.
  expect(get(questionAtom)).toBe('')

  await input.fill('还没发出')
  set(currentChatId, 1)
  await expect.element(input).toHaveValue('刚写一半')
  set(currentChatId, 2)
  await expect.element(input).toHaveValue('还没发出')
  expect(asked()).toEqual([])
})

test('a closed conversation hands its question on', async () => {
  show({ dialogEnable: 0 })
  await input.fill('  还在吗？ ')
  await userEvent.keyboard('{Enter}')
  // With dialogEnable 0 the sender passes the trimmed text to handleRecoverBySendMsg and returns
  // before the question is taken from the draft.
  await expect.poll(() => handleRecoverBySendMsg.mock.calls, patience).toEqual([['还在吗？']])
  expect(asked()).toEqual([])
})

test('what must be inspected goes only when it passes', async () => {
  // Texts are inspected only while this atom is true. The fake service refuses those that contain
  // 违禁, and the sender then empties the field if it still holds the inspected text.
  set(isEbgPageAtom, true)
  await input.fill('违禁内容')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('输入内容存在敏感词'), patience).toBeVisible()
  await expect.element(input).toHaveValue('')
  expect(asked()).toEqual([])
})

test('takes texts from elsewhere and grows with them up to a limit', async () => {
  await expect.element(input).toHaveFocus()
  const height = () => input.element().getBoundingClientRect().height
  const rest = height()
  openDraft().setText('一\n二\n三\n四')
  await expect.poll(height).toBeGreaterThan(rest)
  // Far more lines than fit: the field must stop growing at 240 pixels at most.
  openDraft().setText('行\n'.repeat(500))
  await expect.poll(height).toBeGreaterThan(150)
  expect(height()).toBeLessThanOrEqual(240)
  openDraft().setText('')
  await expect.poll(height).toBe(rest)
})

test('a chosen task memory ends with its capability, but only before the first question', async () => {
  const memory = { taskType: 'trip', sceneId: 'plan', intent: 'days' }
  // flushSync lets the composer draw and react to the choice before the next line reads the store.
  const choose = (buttonsName: string) => flushSync(() => openDraft().choose(buttonsName))
  await expect.element(input).toBeVisible()
  set(curDialogRound, 1)
  set(chatWithTaskMemoryAtom, memory)
  choose('image_generation')
  expect(get(chatWithTaskMemoryAtom)).toEqual(memory)
  set(curDialogRound, 0)
  choose('answer_question')
  expect(get(chatWithTaskMemoryAtom)).toEqual({})
})

test('a conversation is set to a service when its question goes, and left when another one is wanted', async () => {
  const services = [{}, { code: 'translate' }]
  const [load, setService] = [vi.fn(() => services), vi.fn()]
  // The first loading fails when the capability is chosen. Sending must load the services again
  // and still set the conversation to translate before the question goes.
  load.mockImplementationOnce(() => {
    throw new Error('down')
  })
  fakeService({ '/getPromptList': load, '/set-service-type': setService })
  handleSendBtnClick.mockReturnValue(false)
  flushSync(() => openDraft().choose('text_translation'))
  await expect.poll(() => load).toHaveBeenCalledOnce()
  expect(setService).not.toHaveBeenCalled()
  await input.fill('早上好')
  await send.click()
  await expect.poll(asked).toEqual(['早上好'])
  expect(setService.mock.calls[0]?.[0]).toEqual({ chatId: 1, serviceType: 'translate' })

  // the service would translate whatever is asked there
  await page.getByRole('button', { name: '清除对话能力' }).click()
  // Both are empty: the conversation was left along with the capability, while the unsent text
  // moves on to the new one.
  expect([get(currentChatId), get(buttonsInfo).buttonsName]).toEqual(['', ''])
  await expect.element(input).toHaveValue('早上好')
})

test('a quoted passage belongs to a plain question', async () => {
  flushSync(() => openDraft().choose('image_generation'))
  useQuoteStore.getState().setQuoteContent('some words')
  await expect.poll(() => get(buttonsInfo).buttonsName).toBe('')
  // The quote store isn't reset in afterEach, so the passage would stay for later tests.
  useQuoteStore.getState().setQuoteContent('')
})
