import { expect, test, vi } from 'vitest'
import { CHAT_TYPE } from '../../shared/files'
import type { ChatQuestionRecord } from '../conversation/records'
import { emptyChat, type ChatState } from '../conversation/ChatSession'
import { judgeQuestion } from './handleSendBtnClick'
import { buildRequestForm, type RequestFacts } from './request/requestForm'

vi.hoisted(() => vi.stubGlobal('window', {}))
vi.mock('../shell/statistics', () => ({}))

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
  const { form } = buildRequestForm({ ...asked, ...question }, { ...facts, ...change }, 1_700_000_012_345)
  const fields = [...form].flatMap(([name, value]) => {
    if (['fd', 'isBot', 'text'].includes(name) || typeof value !== 'string') return []
    return name === 'capabilities' ? value : `${name}=${value}`
  })
  expect(fields.join(' ')).toBe(expected)
  expect([form.get('fd'), form.get('isBot'), form.get('text')]).toEqual(['012345', '0', asked.message])
})

test.each([
  [null, 'zidezeze-chat/u/chat_message/chat'],
  [CHAT_TYPE.Contract, 'zidezeze-chat/u/chat_message/chat'],
  [CHAT_TYPE.MultiDocument, 'zidezeze-longcontext/u/chat_message/multi/web/chat'],
])('files of kind %s are asked about at %s', (chatType, endpoint) =>
  expect(buildRequestForm(asked, { ...facts, chatType }, 0).endpoint).toMatch(new RegExp(`${endpoint}$`)),
)
