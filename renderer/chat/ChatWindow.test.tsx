/*
 * Runs the whole chat window in a browser against a fake host and a fake service, and follows
 * questions from the composer to the request. Conversation 7 is the stored one, 8 is the id the
 * service gives to a new one, and asked records the bodies of the chat requests. Tests change
 * entries of answers to make the service fail, wait or reply differently. The page is steered
 * through atoms of the default jotai store, which outlives a test, so afterEach puts them back.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { OutsideScripts } from '../../shared/service/outsideScripts'
import { createConversation, openConversation, startNewConversation } from '../conversationList'
import {
  answerComplete,
  currentChatId,
  deskModeAtom,
  dialogListAtom,
  specialChatIdsAtom,
} from '../conversationList/state'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { openDraft } from '../conversation'
import { emptyChat } from '../conversation/ChatSession'
import { ChatWindow } from './ChatWindow'
import { handleSendBtnClick } from './handleSendBtnClick'
import { EMAIL_PLUGINID } from '../markdown'
import { useQuoteStore } from '../markdown/quote/quoteStore'
import type { ChatWindowProps } from './chatWindowProps'

// Vitest lifts this call above the imports, so the page already gets the replaced loadScript,
// while the rest of the module stays real. No script is fetched; beforeEach puts initGeeGuard on
// the window itself.
vi.mock('../shell/utilities', async (original) => ({
  ...(await original<object>()),
  loadScript: () => Promise.resolve(),
}))

const { get, set } = getDefaultStore()
/**
 * For polls that wait on a whole chain, such as creating a conversation and then sending the
 * question into it.
 */
const patience = { timeout: 10_000 }
const message = (role: string, content: string) => ({ role, content, reqId: 'r1', message_id: `r1-${role}` })
const stored = [
  {
    chatId: 7,
    historyList: [],
    newHistory: { conversationId: 7, messages: [message('user', '你好'), message('assistant', '你好呀')] },
  },
]
const asked = vi.fn()
/**
 * Keyed by path. Tests replace entries after fakeService has got this same object, and count on
 * the next request finding the new one.
 */
const answers: Record<string, (body: Record<string, unknown>) => unknown> = {}
const createNewDialog = vi.fn<ChatWindowProps['createNewDialog']>(() => true)

/**
 * Draws the window with the props the desk would give. Called again within a test, it stands for
 * the desk drawing the page with changed props; change is spread last, so it wins over the
 * defaults.
 */
function show(change: Partial<ChatWindowProps> = {}): void {
  const desk = {
    incomingQuestion: null,
    newPrompt: '',
    createNewDialog,
    onIncomingConsumed: vi.fn(),
    setParentPrompt: vi.fn(),
    ...change,
  }
  showForTest(<ChatWindow {...(desk as unknown as ChatWindowProps)} />)
}

beforeEach(() => {
  // Forgets recorded calls, which the tests read through lastCall and calls.length, but keeps
  // implementations.
  vi.clearAllMocks()
  fakeHost({ 'store:get': () => 'session' })
  // The first test finds these values in its request: 8 as the string '8' in clientType, and v2 as
  // the routeVersion within options.
  Object.assign(window, {
    rerovuZuzutopStatistics: {
      context: async () => ({ generation: 1, businessClientType: 8, canCollect: false }),
      chatDecision: async () => ({ route: 'v2' }),
    },
  })
  const guard: OutsideScripts = window as Window & OutsideScripts
  // Answers at once, so no question waits for the check; the token comes back in the request as
  // GtToken.
  guard.initGeeGuard = (_options, callback) => callback({ data: { gee_token: 'token' } })
  // Puts these three paths back to their usual replies before a test. Entries that a test adds
  // under other paths stay in the object.
  Object.assign(answers, {
    '/chat_history/all/7': () => stored,
    '/create-chat-list': () => ({ id: 8 }),
    '/chat_message/chat': asked,
  })
  fakeService(answers)
})
afterEach(() => {
  // The page goes before the atoms are reset, or it would still be there to react to the changed
  // conversation.
  endShow()
  set(deskModeAtom, 'chat')
  set(currentChatId, '')
  set(specialChatIdsAtom, [])
  set(dialogListAtom, [])
})

const input = page.getByRole('textbox', { name: '提问题，找答案' })
async function ask(text: string): Promise<void> {
  await input.fill(text)
  await userEvent.keyboard('{Enter}')
}

test('a question takes the marked passage along, once', async () => {
  set(currentChatId, 7)
  show()
  await expect.element(page.getByText('你好呀')).toBeVisible()
  useQuoteStore.getState().setQuoteContent('你好呀')
  await ask('什么意思？')
  await expect
    .poll(() => asked.mock.lastCall?.[0], patience)
    .toMatchObject({
      chatId: '7',
      text: '什么意思？',
      quote: '你好呀',
      GtToken: 'token',
      clientType: '8',
      options: '{"chatOption":{"thinkPattern":"auto","routeVersion":"v2"}}',
    })
  // The passage is used up by the question; if it stayed, the next question would carry it as
  // well.
  expect(useQuoteStore.getState().quoteContent).toBe('')
})

test('opening a conversation ends the choice of answers to share, so that its composer is there', async () => {
  set(currentChatId, 7)
  show()
  await page.getByRole('button', { name: '分享' }).click()
  // While answers are being chosen, the toolbar of useTurnSharing takes the composer's place in
  // ChatWindow, so there is no text box.
  await expect.element(input).not.toBeInTheDocument()
  // Conversation 7 is already the open one, so its id doesn't change. The choice has to end all
  // the same.
  await openConversation({ id: 7 })
  await expect.element(input).toBeVisible()
})

test('a conversation that did not load says so, and takes no question before it is there', async () => {
  answers['/chat_history/all/7'] = () => {
    throw new Error('down')
  }
  set(currentChatId, 7)
  show()
  await expect.element(page.getByText('历史对话加载失败，请重试')).toBeVisible()
  // From here on the history can be loaded. The question asked next is still held back: the
  // conversation appears, the text stays in the box to be sent again, and no chat request is made.
  answers['/chat_history/all/7'] = () => stored
  await ask('还在吗？')
  await expect.element(page.getByText('历史对话已恢复，请重新发送'), patience).toBeVisible()
  await expect.element(page.getByText('你好呀')).toBeVisible()
  await expect.element(input).toHaveValue('还在吗？')
  expect(asked).not.toHaveBeenCalled()
})

test('a question that is sent while the conversation loads goes once it is there', async () => {
  // Becomes the resolve function once the page requests the history, so the test decides when the
  // conversation arrives. Before that request, calling it does nothing.
  let load = (_trees: unknown): void => {}
  answers['/chat_history/all/7'] = () => new Promise((resolve) => (load = resolve))
  set(currentChatId, 7)
  show()
  await ask('接着说')
  // Unlike after a failed load, the question waits here by itself: the button is busy and the text
  // stays in the box until the question has gone.
  await expect.element(page.getByRole('button', { name: '发送' })).toHaveAttribute('aria-busy', 'true')
  await expect.element(input).toHaveValue('接着说')
  load(stored)
  await expect.poll(() => asked.mock.lastCall?.[0], patience).toMatchObject({ chatId: '7', text: '接着说' })
  await expect.element(input).toHaveValue('')
})

test('a question into a closed conversation begins a new one, with its plugin and what it is about', async () => {
  // Plays the desk: it begins a new conversation and draws the page again, with the text and the
  // ask callback as its incoming question. Without the callback the new page would have the text
  // but not the quote or the plugin.
  createNewDialog.mockImplementation((text = '', ask) => {
    startNewConversation()
    show({ incomingQuestion: { id: 3, text, ask } })
    return true
  })
  answers['/chat_history/all/7'] = () => [{ ...stored[0], enabledPluginIds: EMAIL_PLUGINID }]
  const install = vi.fn(() => [EMAIL_PLUGINID])
  // Both chat paths end in the same mock, so the test finds the question whichever of them it
  // takes.
  Object.assign(answers, { '/set-plugin-info-id': install, '/chat_message/mail_chat': asked })
  // With enable 0 conversation 7 is closed, so the question must arrive in 8, the id that
  // /create-chat-list gives.
  set(specialChatIdsAtom, [{ id: 7, enable: 0 }])
  set(currentChatId, 7)
  show()
  await expect.element(page.getByText('你好呀')).toBeVisible()
  useQuoteStore.getState().setQuoteContent('你好呀')
  await ask('再写一封')
  await expect
    .poll(() => asked.mock.lastCall?.[0], patience)
    .toMatchObject({ chatId: '8', text: '再写一封', quote: '你好呀' })
  // The plugin is known from enabledPluginIds of conversation 7 and has to be installed again for
  // 8.
  expect(install).toHaveBeenCalledWith({ chatListId: '8', pluginIds: [EMAIL_PLUGINID] })
  await expect.element(input).toHaveValue('')
})

test('the question of a dialog goes on in a new conversation, too, also one without words', async () => {
  // Stands for the page of the new conversation, with no more than the hand-over touches; hence
  // the casts to never.
  const next = { session: { state: emptyChat }, desk: {}, ask: vi.fn() }
  // Runs the callback at once on the next page. Its result decides whether the question counts as
  // taken over.
  const createNewDialog: ChatWindowProps['createNewDialog'] = (_text, ask) => Boolean(ask?.(next as never))
  const closed = { session: { state: { ...emptyChat, enabled: false } }, desk: { createNewDialog } }
  const question = { text: '', pictures: { fileUrl: 'a.png' }, plugins: { selected: [EMAIL_PLUGINID], enabled: 'x' } }
  expect(await handleSendBtnClick(closed as never, question)).toBe(true)
  // The selected plugin goes along, but enabled turns from 'x' into '': what was enabled in the
  // closed conversation doesn't hold for the new one.
  const asked = { ...question, plugins: { selected: [EMAIL_PLUGINID], enabled: '' } }
  await expect.poll(() => next.ask.mock.lastCall?.[0]).toMatchObject(asked)
})

test('a question from elsewhere is asked once in a conversation of its own', async () => {
  const question = { id: 5, text: '从别处来' }
  show({ incomingQuestion: question })
  // A copy with the same id 5, as when the desk draws again before it has cleared the question.
  // Comparing objects would not be enough to see that it was asked already.
  show({ incomingQuestion: { ...question } })
  await expect.element(page.getByRole('group', { name: '提问' })).toHaveTextContent('从别处来')
  await expect.poll(() => asked.mock.calls.length, patience).toBe(1)
  expect(get(currentChatId)).toBe(8)
})

test('what comes from elsewhere and is not asked joins what is being written', async () => {
  // Without a conversation the incoming question can't be asked, so its text has to end up in the
  // composer.
  answers['/create-chat-list'] = () => {
    throw new Error('down')
  }
  show()
  await input.fill('写到一半')
  show({ newPrompt: '截图里的字' })
  await expect.element(input).toHaveValue('写到一半\n截图里的字')
  show({ incomingQuestion: { id: 6, text: '从别处来' } })
  // The prompt was added below what the user had written, whereas the question that couldn't be
  // asked is put above it. Neither replaces the user's own text.
  await expect.element(input, patience).toHaveValue('从别处来\n写到一半\n截图里的字')
  // The draft is kept outside the page, so it is emptied here lest a later test begin with this
  // text.
  openDraft().setText('')
})

test('a conversation that is left for a task is not taken for an empty one', async () => {
  set(dialogListAtom, [{ id: 7, name: '你好', createTime: '', updateTime: '' }])
  set(currentChatId, 7)
  show()
  await expect.element(page.getByText('你好呀')).toBeVisible()
  startNewConversation({ mode: 'work' })
  endShow()
  // An id of 7 would mean that createConversation had taken the conversation just left for an
  // unused one and given it out again.
  expect((await createConversation()).id).toBe(8)
})

test('a task that opens from here is not taken for an empty conversation', async () => {
  // The task has no chat history, which makes it look just like an empty conversation; its being
  // opened in work mode is the difference.
  answers['/chat_history/all/7'] = () => []
  set(dialogListAtom, [{ id: 7, name: '夜市调研', createTime: '', updateTime: '' }])
  show()
  await expect.element(input).toBeVisible()
  set(deskModeAtom, 'work')
  set(currentChatId, 7)
  // Nothing visible shows that the page left the task alone, so it gets 100 ms in which it could
  // wrongly note it as empty.
  await new Promise((resolve) => setTimeout(resolve, 100))
  endShow()
  expect((await createConversation()).id).toBe(8)
})

test('a question that gets no conversation returns to the composer', async () => {
  answers['/create-chat-list'] = () => {
    throw new Error('down')
  }
  show()
  await ask('第一问')
  await expect.element(page.getByText('Error: down'), patience).toBeVisible()
  await expect.element(input).toHaveValue('第一问')
  // The question stands in the composer again, so it must not remain in the conversation as well.
  await expect.element(page.getByRole('group', { name: '提问' })).not.toBeInTheDocument()
})

test('a question stopped before it has a conversation leaves none behind', async () => {
  // Lets the test create the conversation late, after the user has pressed stop.
  let resolve = (_created: { id: number }): void => {}
  const promise = new Promise((settle) => (resolve = settle))
  const removed = vi.fn()
  Object.assign(answers, { '/create-chat-list': () => promise, '/batch-delete-chat-list': removed })
  show()
  await ask('不问了')
  await page.getByRole('button', { name: '停止生成' }).click()
  await expect.element(input).toHaveValue('不问了')
  // Conversation 9 arrives when nobody wants it any more. It must be deleted, must not become the
  // current one, and the question must not be sent into it.
  resolve({ id: 9 })
  await expect.poll(() => removed.mock.lastCall, patience).toEqual([{ chatListIds: [9] }])
  expect(get(currentChatId)).toBe('')
  expect(asked).not.toHaveBeenCalled()
})

test('another session leaves nothing of the former one', async () => {
  set(currentChatId, 7)
  show()
  await expect.element(page.getByText('你好呀')).toBeVisible()
  // Never settles, so the answer can't end by itself and answerComplete can turn true again only
  // through the change of session.
  answers['/chat_message/chat'] = () => new Promise(() => {})
  await ask('还没答完')
  await expect.poll(() => get(answerComplete), patience).toBe(false)
  startNewConversation({ newSession: true })
  await expect.element(page.getByText('你好呀')).not.toBeInTheDocument()
  expect(get(answerComplete)).toBe(true)
})

test('a picture in an answer opens over the page', async () => {
  // Uses the origin of the test page, so the picture comes from the same server as the test.
  const picture = `![山](${location.origin}/main/assets/icon.png)`
  const newHistory = { conversationId: 7, messages: [message('user', '山？'), message('assistant', picture)] }
  answers['/chat_history/all/7'] = () => [{ ...stored[0], newHistory }]
  set(currentChatId, 7)
  show()
  await page.getByRole('img', { name: '山' }).click()
  await expect.element(page.getByRole('dialog').getByRole('img').first()).toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('an older answer that is a picture can be shared, and the preview shows it', async () => {
  const url = `${location.origin}/main/assets/icon.png`
  // The older form of a history: the entry with an id is the question, the one with a sid its
  // answer. The answer has an empty message and carries the picture in url, so it must not be
  // passed over as blank.
  const historyList = [
    { id: 'q1', message: '画一座山' },
    { sid: 's1', reqId: 'r', message: '', type: 'multi_image_url', url },
  ]
  answers['/chat_history/all/7'] = () => [{ chatId: 7, historyList }]
  set(currentChatId, 7)
  show()
  await page.getByRole('button', { name: '分享' }).click()
  await page.getByRole('button', { name: /预.?览/ }).click()
  await expect.element(page.getByRole('dialog').getByRole('button', { name: '放大图片' })).toBeVisible()
})

test('an older answer can be exchanged for its other versions', async () => {
  const versions = ['s1', 's2']
  // Builds the history with one of the two versions chosen. As brotherIds is s1, s2 in that order,
  // s2 is shown as 2 / 2 and the button for the previous answer leads to s1.
  const tree = (sid: string, text: string) => ({
    chatId: 7,
    historyList: [
      { id: 'q1', message: '哪个好？' },
      { sid, reqId: 'r', sameId: sid, brotherIds: versions, message: text },
    ],
  })
  answers['/chat_history/all/7'] = () => [tree('s2', '第二个好')]
  // The first try to exchange the answer fails, which has to be reported and must not keep a later
  // try from working.
  answers['/chat_history/tree'] = () => {
    throw new Error('busy')
  }
  set(currentChatId, 7)
  show()
  await expect.element(page.getByRole('group', { name: '回答版本' })).toHaveTextContent('2 / 2')
  await page.getByRole('button', { name: '上一个回答' }).click()
  await expect.element(page.getByText('busy')).toBeVisible()
  // Replies with a tree for s1 and false for another id, so the text can appear only if the page
  // asked for the right version.
  answers['/chat_history/tree'] = ({ id }) => id === 's1' && tree('s1', '第一个好')
  // Presses in each round of the poll until the other version is there. It calls click on the
  // element itself, which doesn't wait for the button to be enabled and has no effect once it is
  // disabled at the first version.
  const pressAgain = (): number => {
    ;(page.getByRole('button', { name: '上一个回答' }).element() as HTMLElement).click()
    return page.getByText('第一个好').elements().length
  }
  // a press right after another one counts as the same
  await expect.poll(pressAgain, { timeout: 10_000 }).toBe(1)
  await expect.element(page.getByText('第二个好')).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: '上一个回答' })).toBeDisabled()
})
