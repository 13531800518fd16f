/*
 * Checks that asking again sends the same question, puts it in the right place and is offered
 * where it should be. The fake service writes down each question in `sent` and each conversation
 * name in `names`, then refuses the question, so two attempts can be compared. `askTwice` takes a
 * question through both attempts on one page. The agent lives in stores that outlast a test, so
 * each test sets it through `withAgent` before it matters. The tests without `askTwice` build a
 * conversation by hand, one to use the retry menu, the other to ask `canReAnswer` directly.
 */
import { getDefaultStore } from 'jotai'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page as screen } from 'vitest/browser'
import type { OutsideScripts } from '../../shared/service/outsideScripts'
import { type ChatAnswerRecord, type ChatQuestionRecord, gatherSettings, isBusy, type Question } from '../conversation'
import { withAnswer } from '../conversation/asking/lists'
import { currentBotId, currentChatId, isBotMode, isCreateNewDialogAtom, useBotStore } from '../conversationList'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { showForTest } from '../shell/showForTest'
import { LegacyActions } from './actions/LegacyActions'
import { ChatPage } from './ChatPage'
import { followChoice } from './followChoice'
import { canReAnswer, reAnswer } from './reAnswer'

vi.mock('../shell/utilities', async (original) => ({
  ...(await original<object>()),
  loadScript: () => Promise.resolve(),
}))

let sent: Record<string, unknown>[]
let names: unknown[]

beforeEach(() => {
  sent = []
  names = []
  fakeHost({ 'store:get': () => 'session' })
  Object.assign(window, {
    rerovuZuzutopStatistics: {
      context: async () => ({ generation: 1, businessClientType: 8, canCollect: false }),
      // Sends all questions by the older route, whose fields these tests look at.
      chatDecision: async () => ({ route: 'legacy' }),
    },
  })
  const guard: OutsideScripts = window as Window & OutsideScripts
  // Calls back at once with a token, so that no question waits for the device check.
  guard.initGeeGuard = (_options, callback) => callback({ data: { gee_token: 'token' } })
  fakeService({
    '': ({ fd, chatListName, ...fields }) => {
      if (chatListName) names.push(chatListName)
      // Calls without `fd` are not counted as questions and get no data back. `fd` and
      // `chatListName` are left out of `sent` and so out of the comparison.
      if (!fd) return undefined
      // Written down before the refusal is thrown; the other way round nothing would be recorded.
      sent.push(fields)
      throw new Error('人太多了')
    },
  })
})

/** Asks, is refused by the service, and asks again. */
async function askTwice(question: Question): Promise<void> {
  const page = new ChatPage({} as never)
  page.conversation.clear('7')
  page.ask(question)
  // Both halves are needed: the page may not be busy yet just after `ask`, and the request goes
  // out before its refusal has been dealt with.
  await expect.poll(() => sent.length === 1 && !isBusy(page.session.state)).toBe(true)
  const { mergedList, turns } = page.session.state
  // The refused question may stand in the older list or in a turn, so both are searched. `false`
  // says that it brought no answer, which makes the new one take its place.
  reAnswer(page, mergedList.find((record) => record.origin === 'req') ?? turns[0]!.request!, false)
  await expect.poll(() => sent.length === 2 && !isBusy(page.session.state)).toBe(true)
}

/**
 * Without an agent all three places are cleared, which removes the one from the test before.
 */
function withAgent(agent?: Question['agent']): void {
  getDefaultStore().set(currentBotId, agent?.id ?? '')
  getDefaultStore().set(isBotMode, agent !== undefined)
  useBotStore.setState({ botDetailInfo: (agent ?? null) as never })
}

const files = [{ fileId: 'f1', fileName: '协议.md', fileUrl: 'https://files.test/f1' }]
const agent = { id: 5, channel: '', version: 0 }

// The last column holds fields that the first request must carry. In 'f1,' the comma belongs to
// the expected value.
test.each<[string, Partial<Question>, Record<string, string>]>([
  ['slides', { capability: 'ppt_generation', files, slideTemplate: 202 }, { templateId: '202', fileId: 'f1' }],
  [
    'branded writing',
    { capability: 'zq_melvar', files, writing: { kind: 'common', category: '演讲', style: '轻松' } },
    { fileIds: 'f1,', category: '演讲' },
  ],
  ['a report', { deepReport: 'life-skill-mbti' }, { path: 'life-skill-mbti' }],
  ['a deep search', { capability: 'ai_search_deep' }, { text: '夜市' }],
  ['one of several people', { agent: { ...agent, channel: 'politician', personId: 3 } }, { personId: '3' }],
  [
    'a step of a workflow',
    { agent: { ...agent, version: 2 }, workflowOperation: 'ignore' },
    { workflowOperation: 'ignore' },
  ],
])('a question that was refused goes whole the next time: %s', async (_kind, question, fields) => {
  // Has to come before `gatherSettings`, which reads the chosen agent.
  withAgent(question.agent)
  await askTwice({ ...gatherSettings(), text: '夜市', ...question })
  // Without this check, two requests that both lack the field would still count as equal.
  expect(sent[0]).toMatchObject(fields)
  expect(sent[1]).toEqual(sent[0])
})

test('a question whose answer never came is asked in its own place, whichever way is chosen', async () => {
  withAgent()
  const page = new ChatPage({} as never)
  page.conversation.clear('7')
  const question = { origin: 'req', id: 'q', message: '夜市' } as ChatQuestionRecord
  // The empty `sid` marks an answer that never came; with it, `canReAnswer` agrees before it looks
  // at anything else.
  const answer = { origin: 'resp', sid: '', message: '', conversationOrder: 1 } as ChatAnswerRecord
  page.session.update(({ trees }) => withAnswer({ mergedList: [question], turns: [], trees }, answer))
  onTestFinished(showForTest(<LegacyActions page={page} answer={answer} index={0} onShare={() => {}} />))
  await screen.getByRole('button', { name: '重新回答的方式' }).click()
  await screen.getByRole('menuitem', { name: '重试并展示思考过程' }).click()
  await expect.poll(() => sent.length === 1 && !isBusy(page.session.state)).toBe(true)
  const { mergedList, turns } = page.session.state
  // Counts the question across both lists: a second entry would mean that it was added instead of
  // taking its own place.
  expect([...mergedList.filter(({ origin }) => origin === 'req'), ...turns]).toHaveLength(1)
})

test('the name that a question gave its conversation stays when it is asked again', async () => {
  withAgent()
  await askTwice({ text: '夜市', conversationName: '文本翻译：夜市' })
  // `reAnswer` clears the name only for an answered question, so after a refusal it is sent a
  // second time.
  await expect.poll(() => names).toEqual(['文本翻译：夜市', '文本翻译：夜市'])
})

test('an answer can be had anew in a conversation that something else has made for the empty page', () => {
  const page = new ChatPage({} as never)
  const store = getDefaultStore()
  store.set(currentChatId, '')
  // Begins while no conversation is chosen, so that the page goes through the change to '8'
  // itself.
  const end = followChoice(page)
  store.set(isCreateNewDialogAtom, true)
  store.set(currentChatId, '8')
  const question = { origin: 'req', id: 'q', message: '夜市' } as ChatQuestionRecord
  const answer = { origin: 'resp', sid: 's', message: '好的', conversationOrder: 1 } as ChatAnswerRecord
  page.session.update(({ trees }) => withAnswer({ mergedList: [question], turns: [], trees }, answer))
  // An agent on this channel is neither one that keeps its answers nor one that answers once.
  // `canReAnswer` therefore goes on to ask for the newest answer and a topic whose history is not
  // empty.
  withAgent({ ...agent, channel: 'pictureBook' })
  expect(canReAnswer(page.session.state, answer, question)).toBe(true)
  // Ends the following of the shared store, which later changes would otherwise still reach.
  end()
})
