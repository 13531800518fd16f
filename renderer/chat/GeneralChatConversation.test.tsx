/*
 * Tests how a conversation is drawn, without the page around it. Instead of asking a service, the
 * tests write into a ChatSession: answering feeds events through the real stream code and shows
 * them as the live answer, and finish turns that into a completed turn. The drawn page is then
 * checked for progress, errors, scrolling, ratings and the buttons below an answer. The session is
 * shared by Chat and answering and is new for each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { openDraft } from '../conversation/draft/drafts'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import type { ChatQuestionRecord, NewLineTurn } from '../conversation/records'
import { ChatSession } from '../conversation/ChatSession'
import { createNewLineStreamState } from '../conversation/stream/state'
import { dispatchNewLineFrame } from '../conversation/stream/dispatchNewLineFrame'
import { buildConversationTurns } from '../conversation/turns/conversationTurns'
import { GeneralChatConversation } from './GeneralChatConversation'
import { TurnActionToolbar } from '../answers/turns/TurnActionToolbar'
import { useTurnFeedbackModal } from './actions/feedback/useTurnFeedbackModal'

let session: ChatSession
beforeEach(() => {
  fakeHost()
  // Has to be set before Chat is shown, since Chat reads the variable when it renders.
  session = new ChatSession()
  showForTest(<Chat />)
})
afterEach(endShow)

const nothing = (): void => {}
function Chat() {
  const feedback = useTurnFeedbackModal()
  return (
    <GeneralChatConversation
      session={session}
      composer={<input aria-label="问题" />}
      feedback={feedback.element}
      renderActions={(turn) => (
        <TurnActionToolbar
          status={feedback.statuses.get(turn.response?.sid ?? '')}
          onCopy={nothing}
          onRetry={nothing}
          onShare={nothing}
          onFeedback={(kind) => feedback.open(turn, kind)}
        />
      )}
    />
  )
}

const asked = (id: string, message: string): ChatQuestionRecord => ({
  origin: 'req',
  id,
  reqId: id,
  chatId: 7,
  message,
})

/** Gives the answer event by event. */
function answering(id: string, message: string) {
  // The state after the latest event. It belongs to one call of answering, so several answers can
  // be made without mixing.
  let stream = createNewLineStreamState()
  const request = asked(id, message)
  return {
    send: (event: string, data: object = {}): void => {
      // The common fields come first, so an event can replace them by its own data.
      const frame = { event, data: JSON.stringify({ chatType: 'new_line', reqId: id, conversationId: '7', ...data }) }
      stream = dispatchNewLineFrame(stream, frame).state
      // The question now comes with live, so mergedList is emptied in the same update; otherwise
      // it would stand in both.
      session.update({ mergedList: [], live: { request, stream }, answerLoading: false, answerComplete: false })
    },
    finish: (): void => {
      const [turn] = buildConversationTurns({ liveRequest: request, liveStream: stream })
      // The sid is the id of the question, which is why the rating test finds 'q' as its
      // messageId.
      const response = { origin: 'resp' as const, sid: id, message: stream.answer }
      // Ends the live answer and adds the turn in one update, so there is no moment at which the
      // answer is in neither place.
      session.update({ live: null, answerComplete: true, turns: [...session.state.turns, { ...turn!, response }] })
    },
  }
}
const found = { results: [{ title: '海城天气', url: 'https://weather.test/' }] }
const says = (content: string) => ({ message: { role: 'assistant', content } })

test('an answer comes with its thoughts and steps, which fold away when it is complete', async () => {
  const suggestions = page.getByRole('region', { name: '对话推荐问题' }).getByRole('button')
  await expect.element(page.getByRole('heading', { name: '今天有什么可以帮你？' })).toBeVisible()
  await suggestions.first().click()
  // A suggestion is written into the draft and not sent, so the session is still empty here.
  expect(openDraft().now.text).toBe(suggestions.first().element().textContent)

  session.update({ mergedList: [asked('q', '天气怎么样')], answerLoading: true, answerComplete: false })
  await expect.element(page.getByRole('group', { name: '提问' })).toHaveTextContent('天气怎么样')
  await expect.element(page.getByRole('status')).toHaveTextContent('正在思考')
  await expect.element(suggestions.first()).not.toBeInTheDocument()
  // what comes by the older protocol is announced as well
  session.update({ answerLoading: false })
  await expect.element(page.getByRole('status')).toHaveTextContent('正在生成')

  const { send, finish } = answering('q', '天气怎么样')
  send('reasoning', { content: '先查一查' })
  send('tool', { toolCallId: 't', name: 'web_search', phase: 'start' })
  await expect.element(page.getByRole('listitem')).toHaveTextContent('正在联网搜索')
  // The same toolCallId as at the start: the event completes that step instead of adding a second
  // one.
  send('tool', { toolCallId: 't', name: 'web_search', phase: 'completed', result: found })
  send('message', says('明天**晴**'))
  const answer = page.getByRole('group', { name: '回答' })
  await expect.element(answer.getByText('晴')).toBeVisible()
  await expect.element(answer).toHaveAttribute('aria-busy', 'true')
  const drawn = document.querySelector('.cw')

  send('done')
  finish()
  await expect.element(page.getByRole('status')).toHaveTextContent('回答已结束')
  // Compares the element, not its text: passing from the live answer to a finished turn must not
  // build the answer anew.
  expect(document.querySelector('.cw')).toBe(drawn)
  await expect.element(page.getByText('联网搜索已完成')).not.toBeInTheDocument()
  // The finished steps are folded twice: the button with the time taken opens the list, and the
  // step in it opens its details.
  await page.getByRole('button', { name: /^共用时/ }).click()
  await page.getByRole('button', { name: '联网搜索已完成' }).click()
  await expect.element(page.getByRole('region', { name: '工具详情' })).toHaveTextContent('海城天气')
})

test('a broken answer keeps what had come and says what happened', async () => {
  const { send, finish } = answering('q', '问')
  send('message', says('前半句'))
  // Comes in place of done, so the answer ends without having been completed. The text so far must
  // stay beside the error.
  send('handoff')
  finish()
  await expect.element(page.getByText('前半句')).toBeVisible()
  await expect.element(page.getByRole('alert')).toHaveTextContent('抱歉，我刚才开小差了，请刷新再试。')
})

test('of a long conversation only what is near the screen is drawn, and all of it can be found', async () => {
  // Each round finishes an answer in the session and takes out the turn this added, so the 300
  // turns have the shape that finish gives them.
  const turns = Array.from({ length: 300 }, (_, index): NewLineTurn => {
    const { send, finish } = answering(`t${index}`, `第 ${index} 问`)
    send('message', says(`第 ${index} 答\n\n- 一\n- 二\n- 三\n- 四`))
    send('done')
    finish()
    return session.state.turns.at(-1)!
  })
  // Goes to another conversation with no turns first and then brings all 300 at once, as when a
  // stored conversation is opened.
  session.update({ turns: [], chatId: '8' })
  session.update({ turns })
  await expect.element(page.getByText('第 299 答')).toBeInViewport()
  const area = document.querySelector('#out-wrap')!
  // The distance from the lower end of the scroll area; less than 2 rather than 0 leaves room for
  // fractions of a pixel.
  await expect.poll(() => area.scrollHeight - area.clientHeight - area.scrollTop).toBeLessThan(2)
  expect(document.querySelectorAll('.cw').length).toBeLessThan(50)
  // put in while the page has nothing else to do
  await expect.poll(() => area.textContent, { timeout: 12_000 }).toContain('第 0 答')

  const finished = [...document.querySelectorAll('.cw')].at(-1)!
  // Waits until the last answer has its four list items, so that the end of its own drawing isn't
  // counted as a change below.
  await expect.poll(() => finished.querySelectorAll('li').length).toBe(4)
  // Counts changes of nodes, attributes or text within the finished answer. None may happen while
  // another answer comes in, or a long conversation would be redrawn with each event.
  const redrawn = vi.fn()
  new MutationObserver(redrawn).observe(finished, {
    subtree: true,
    childList: true,
    attributes: true,
    characterData: true,
  })
  const { send } = answering('new', '还有呢')
  send('message', says('还有'))
  await expect.element(page.getByText('还有', { exact: true })).toBeInViewport()
  expect(redrawn).not.toHaveBeenCalled()

  await userEvent.click(page.getByText('还有呢'))
  // A user's scrolling begins with a wheel event, while setting scrollTop alone looks like the
  // page scrolling by itself. It goes first, so that the page doesn't return to the incoming
  // answer.
  area.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, bubbles: true }))
  area.scrollTop = 0
  await expect.poll(() => document.querySelector('.cw')?.textContent).toContain('第 0 答')
})

test('a rating asks for its reason, survives a refusal of the service and then stays', async () => {
  const bodies: object[] = []
  fakeService({
    'chat-process/feedback': (body) => {
      // push returns the new length: the first request gives 1 and is refused, the second gives 2
      // and passes.
      if (bodies.push(body) === 1) throw new Error('busy')
    },
  })
  const { send, finish } = answering('q', '问')
  send('message', says('答'))
  send('done')
  finish()
  const like = page.getByRole('button', { name: '点赞' })
  await like.click()
  // The pattern allows one character between the two of the label, such as a space put there for
  // looks.
  const submit = page.getByRole('dialog', { name: '哪些地方做得好？' }).getByRole('button', { name: /提.?交/ })
  await submit.click()
  await expect.element(page.getByText('请选择原因或填写反馈')).toBeVisible()

  await page.getByText('有帮助').click()
  await page.getByRole('textbox', { name: '补充反馈' }).fill(' 很细 ')
  await submit.click()
  await expect.element(page.getByText('反馈提交失败，请重试')).toBeVisible()
  // Nothing is filled in again: the dialog must have kept reason and text through the refusal.
  await submit.click()
  await expect.element(page.getByText('反馈已提交')).toBeVisible()
  const status = 'CONVERSATION_CHAT_FEEDBACK_STATUS_LIKE'
  // The body at 0 is the refused try, the one at 1 its repetition. The spaces around the text are
  // gone, and chatId 7 comes from the question record.
  expect(bodies[1]).toEqual({ operation: 'SET', status, reason: '有帮助', feedback: '很细', chatId: 7, messageId: 'q' })
  await expect.element(like).toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByRole('button', { name: '点踩' })).toBeDisabled()
})

// The expected text is the names of all buttons in their order, joined by spaces. A failed answer
// offers just another try, and with readOnly not even that, which leaves the empty string.
test.each([
  [{}, '复制回答 点赞 点踩 重新回答 分享'],
  [{ failed: true }, '重新回答'],
  [{ failed: true, readOnly: true }, ''],
  [{ readOnly: true, onRead: nothing, playing: true }, '复制回答 停止朗读'],
  [{ readOnly: true, onRead: nothing, playing: true, loading: true }, '复制回答 加载语音中...'],
])('an answer in the state %j offers: %s', async (state, expected) => {
  // Has to replace the Chat from beforeEach: offered looks through the whole document and would
  // count the buttons of its suggestions too.
  showForTest(
    <TurnActionToolbar onCopy={nothing} onRetry={nothing} onShare={nothing} onFeedback={nothing} {...state} />,
  )
  const offered = (): string =>
    Array.from(document.querySelectorAll('button'), (button) => button.ariaLabel ?? button.textContent).join(' ')
  await expect.poll(offered).toBe(expected)
})
