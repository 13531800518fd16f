/*
 * Checks the sending rules without a page, a network or a store: whether a question may go, what
 * its form holds, where it is sent, what a repeated question keeps and how a finished answer
 * enters the turns. The tables start from a shared base, emptyChat, asked or facts, and each row
 * states only its difference.
 */
import { expect, test, vi } from 'vitest'
import { CHAT_TYPE } from '../../../shared/files'
import type { ChatQuestionRecord } from '../../conversation/records'
import { emptyChat, type ChatState } from '../../conversation/ChatSession'
import { createNewLineStreamState } from '../../conversation/stream/state'
import { finishTurn } from './finishTurn'
import { judgeQuestion } from './judgeQuestion'
import { buildQuestion } from './questionRecord'
import { buildRequestForm, type RequestFacts } from './requestForm'

// Hoisted above the imports, so that modules which touch window while loading find an object.
vi.hoisted(() => vi.stubGlobal('window', {}))
// Replaces the statistics module with an empty one, so its real code isn't loaded.
vi.mock('../../shell/statistics', () => ({}))

// Rows change one part of emptyChat, which by itself lets a question through. The text ' \n' trims
// to nothing and so counts as empty.
test.each<[string, Partial<ChatState>, string, string]>([
  ['any text', {}, '好', 'ask'],
  ['no text', {}, ' \n', 'empty'],
  ['while the conversation loads', { history: { loading: true, failed: false, error: '' } }, '好', 'wait'],
  ['after it failed to load', { history: { loading: false, failed: true, error: '…' } }, '好', 'reload'],
  ['in a closed conversation', { enabled: false }, '好', 'wait'],
  ['while an answer runs', { answerComplete: false }, '好', 'wait'],
  ['before the last question has gone', { pending: true }, '好', 'wait'],
])('%s', (_when, change, text, verdict) => expect(judgeQuestion({ ...emptyChat, ...change }, text)).toBe(verdict))

const asked: ChatQuestionRecord = { origin: 'req', message: '黄山怎么玩？', resFunctionType: '' }
const facts: RequestFacts = {
  chatId: '7',
  lastSid: '',
  chatType: null,
  remembers: false,
  taskMemory: {},
  thinksDeeply: true,
  searches: true,
}
const task = { taskType: 't', sceneId: 's', intent: 'i' }

// The last column lists the form's fields in the order they were added, so reordering them fails
// the test. A capability appears by its value alone. The plain row ends its capabilities with a
// second brant_search; it goes when searching is off and also for files, although searches stays
// true there. With half a memory brant_memory is still sent, but no taskMemory field.
test.each<[string, Partial<ChatQuestionRecord>, Partial<RequestFacts>, string]>([
  ['a plain one', {}, {}, 'brant_search deep_think brant_search chatId=7'],
  ['without searching', {}, { searches: false }, 'brant_search deep_think chatId=7'],
  ['about files', {}, { chatType: CHAT_TYPE.OCR }, 'brant_search deep_think chatId=7'],
  ['for a picture', { resFunctionType: 'image_generation' }, {}, 'chatId=7'],
  [
    'with a quote, after an answer',
    { quote: '原文' },
    { lastSid: 's1', thinksDeeply: false, searches: false },
    'quote=原文 brant_search chatId=7 sid=s1',
  ],
  [
    'with half a memory',
    {},
    { remembers: true, taskMemory: { taskType: 't' }, searches: false, thinksDeeply: false },
    'brant_memory brant_search chatId=7',
  ],
  [
    'with a memory',
    {},
    { remembers: true, taskMemory: task, searches: false, thinksDeeply: false },
    `brant_memory taskMemory=${JSON.stringify(task)} brant_search chatId=7`,
  ],
])('the form of a question: %s', (_what, question, change, expected) => {
  // The time ends in 012345, which is what fd must hold: the last six digits as text, with the
  // leading zero kept.
  const { form } = buildRequestForm({ ...asked, ...question }, { ...facts, ...change }, 1_700_000_012_345)
  const fields = [...form].flatMap(([name, value]) => {
    // These three are the same kind of field in every row and are checked separately below; values
    // that aren't strings, such as files, are left out.
    if (['fd', 'isBot', 'text'].includes(name) || typeof value !== 'string') return []
    return name === 'capabilities' ? value : `${name}=${value}`
  })
  expect(fields.join(' ')).toBe(expected)
  expect([form.get('fd'), form.get('isBot'), form.get('text')]).toEqual(['012345', '0', asked.message])
})

// Only the end of the address is compared, so the rows hold whatever origin stands before the
// path.
test.each([
  [null, 'zidezeze-chat/u/chat_message/chat'],
  [CHAT_TYPE.Contract, 'zidezeze-chat/u/chat_message/chat'],
  [CHAT_TYPE.MultiDocument, 'zidezeze-longcontext/u/chat_message/multi/web/chat'],
])('files of kind %s are asked about at %s', (chatType, endpoint) =>
  expect(buildRequestForm(asked, { ...facts, chatType }, 0).endpoint).toMatch(new RegExp(`${endpoint}$`)),
)

test('a question asked again takes its quote, files and pictures along, and nothing that names the first asking', () => {
  const files = [{ fileName: 'a.pdf', fileUrl: 'https://files.test/a.pdf' }]
  const first = { ...asked, id: 'old', reqId: 'r', branchIndex: 1, quote: '原文', chatFileList: files }
  // Everything here but id, now and chatId must lose: the empty files and later.png stand for what
  // the composer holds at the second asking, as does the quote passed to buildQuestion.
  const surroundings = {
    id: 'new',
    now: 5,
    chatId: '7',
    files: [],
    pictures: { fileUrl: 'https://files.test/later.png' },
  }
  const reanswer = { question: first, requestFunctionType: '', imageUrl: 'https://files.test/a.png' }
  const question = buildQuestion({ text: asked.message, quote: '别的', reanswer }, surroundings)
  expect(question).toMatchObject({ id: 'new', conversationOrder: 5, quote: '原文', chatFileList: files, type: 1 })
  // The earlier question has no imageFileList, so the list comes from imageUrl alone, with a.png,
  // the end of the address, as its name.
  expect(question.imageFileList).toEqual([{ fileName: 'a.png', fileUrl: 'https://files.test/a.png' }])
  expect(Object.keys(question)).not.toContain('reqId')
})

test('a finished answer takes the place of the same turn in the history', () => {
  const session = { sid: 'r', reqId: 'r', requestId: 'q', conversationId: '7', chatType: 'new_line' as const }
  const stream = { ...createNewLineStreamState(), mode: 'new_line' as const, session, answer: '好', done: true }
  const request = { ...asked, reqId: 'r', conversationOrder: 3 }
  // Starting from no turns, the answer is added under the key 'r', taken from the request and
  // session.
  const turns = finishTurn([], request, stream)
  expect(turns).toMatchObject([
    { key: 'r', streaming: false, response: { sid: 'r', message: '好', terminalStatus: 'DONE' } },
  ])
  // The same key again: still one turn, now cancelled, not a second one beside it.
  const stopped = finishTurn(turns, request, { ...stream, cancelled: true })
  expect(stopped).toMatchObject([{ key: 'r', cancelled: true, response: { terminalStatus: 'CANCELLED' } }])
})
