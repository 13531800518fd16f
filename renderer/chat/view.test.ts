import { expect, test } from 'vitest'
import { toolStatusLabel } from '../conversation/process/toolLabels'
import type { ChatRecord, NewLineTurn } from '../conversation/records'
import { formatElapsedChinese } from '../conversation/process/elapsed'
import { processSteps } from '../conversation/process/processSteps'
import { type ShareEntry, validateShareSelection } from './actions/sharing/shareSelection'
import { mergeTurnsWithLegacyMessages } from '../conversation/timeline/mergeTurnsWithLegacyMessages'

const turn = (key: string, order?: number, request: object = {}): NewLineTurn => ({
  key,
  chatId: 1,
  request: { origin: 'req', message: '', conversationOrder: order, ...request },
  response: null,
  processItems: [],
  tools: [],
  reasoning: '',
  answer: '',
  donePayload: null,
  error: null,
  streaming: false,
  cancelled: false,
})
const question = (id: string, more: object = {}): ChatRecord => ({ origin: 'req', message: '', id, ...more })
const answer = (sid: string, more: object = {}): ChatRecord => ({ origin: 'resp', message: '', sid, ...more })

test.each<[string, NewLineTurn[], ChatRecord[], string]>([
  ['the list begins with the newest', [], [answer('2'), question('1')], 'legacy:1 legacy:2'],
  ['by number', [turn('b', 2), turn('a', 0)], [answer('1', { conversationOrder: 1 })], 'new:a legacy:1 new:b'],
  ['without numbers after as many as there are turns', [turn('t', Date.now())], [answer('1')], 'legacy:1 new:t'],
  [
    'a turn before its equals',
    [turn('t', 1)],
    [question('2', { conversationOrder: 1 }), answer('1')],
    'new:t legacy:1 legacy:2',
  ],
  ['a question that became a turn', [turn('t', 0, { sameReqId: 'q' })], [question('', { reqId: 'q' })], 'new:t'],
  ['an answer of the newer protocol', [], [answer('1', { newLineData: {} })], ''],
  ['without any id', [], [question(''), question('')], 'legacy:0 legacy:1'],
])('%s', (_case, turns, messages, expected) => {
  const keys = mergeTurnsWithLegacyMessages(turns, messages).map(({ key }) => key)
  expect(keys.join(' ')).toBe(expected)
})

const entry = (reqId: string, shareOrder?: number, conversationId = 7): ShareEntry => ({
  conversationId,
  reqId,
  shareOrder,
})
const many = (count: number): ShareEntry[] => Array.from({ length: count }, (_, index) => entry(`r${index}`, index))

test('rounds are shared in their order, each once', () => {
  const entries = [entry('last'), entry('b', 2), entry(' a ', 1), entry('b', 3)]
  expect(validateShareSelection(entries)).toEqual({ chatId: 7, reqList: ['a', 'b', 'last'] })
  expect(validateShareSelection(many(50)).reqList).toHaveLength(50)
})

test.each<[string, ShareEntry[] | undefined]>([
  ['请先选择需要分享的对话', undefined],
  ['请先选择需要分享的对话', []],
  ['最多选择50轮对话', many(51)],
  ['分享会话标识无效', [entry('a', 0, 0)]],
  ['请选择同一会话中的对话', [entry('a', 0), entry('b', 1, 8)]],
  ['分享轮次标识无效', [entry(' ')]],
  ['分享轮次标识无效', [entry('a/b')]],
  ['分享轮次标识无效', [entry('a'.repeat(257))]],
])('%s', (message, entries) => expect(() => validateShareSelection(entries)).toThrow(message))

test.each([
  [65_200, '共用时 1 分 6 秒'],
  [0, '共用时 0 秒'],
  [3_600_000, '共用时 1 小时 0 秒'],
  [undefined, '共用时未知'],
  [-1, '共用时未知'],
])('%s ms: %s', (milliseconds, label) => expect(formatElapsedChinese(milliseconds)).toBe(label))

test.each([
  ['web_search', false, '', '正在联网搜索'],
  ['Web Search', true, '', '联网搜索已完成'],
  ['', false, '', '正在调用工具'],
  ['skill_view', true, '周报', '查看技能：周报已完成'],
  ['read_pdf', false, '', '正在查看技能：read_pdf'],
  ['browser_click_element', false, '', '正在点击网页'],
  ['constructor', false, '', '正在constructor'],
])('tool "%s", finished %s: %s', (name, finished, target, label) =>
  expect(toolStatusLabel(name, finished, target)).toBe(label),
)

test('thoughts and tools of an answer without a recorded course; unknown tools are left out', () => {
  const tool = { id: 't', name: 'glob', detail: '', status: 'done', streaming: false, isError: false, payload: {} }
  const course = { tools: [tool], reasoning: '想', streaming: true }
  expect(processSteps({ ...course, processItems: [] })).toMatchObject([{ text: '想' }, { label: '搜索文件已完成' }])

  const status = (content: string) => processSteps({ ...course, processItems: [{ id: 's', type: 'status', content }] })
  expect([status('整理中'), status('整理已完成')]).toMatchObject([[{ streaming: true }], [{ streaming: false }]])
  expect(processSteps({ ...course, processItems: [{ id: 'i', type: 'tool', toolId: 'x' }] })).toEqual([])
})
