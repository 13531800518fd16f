/*
 * Tests the path from messages to what is shown of a task: its duration, the split into process
 * and result, the stages with their titles, and the labels of tool calls. Small builders make the
 * messages, and most results are compared as strings of ids, in which suffixes such as `_result`
 * tell which part of a message was taken.
 */
import { expect, test } from 'vitest'
import type { NewLineProcessItem, NewLineToolItem } from '../../conversation/stream/types'
import type { TaskHelperMessage } from '../../conversation/tasks/types'
import { formatElapsed, formatElapsedChinese, timelineElapsedMs, turnElapsedMs } from './elapsed'
import { buildNewLineProcessGroups, processItemsOf } from './newLineGroups'
import { groupProcessMessages, processGroupTitle, splitProcessAndResult } from './splitProcess'
import { toolStatusLabel } from './toolLabels'

const says = (id: string, content: string, more: Partial<TaskHelperMessage> = {}): TaskHelperMessage => ({
  id,
  role: 'assistant',
  content,
  ...more,
})
/**
 * The id is the tool's name, so `ids` lists calls by name.
 */
const call = (toolName: string, phase: 'start' | 'result' = 'result', more: Partial<TaskHelperMessage> = {}) =>
  ({ id: toolName, role: 'tool', content: '', tool: { phase, toolName }, ...more }) satisfies TaskHelperMessage
const ids = (messages: readonly TaskHelperMessage[]): string => messages.map(({ id }) => id).join(' ')

// 65200 ms are 65.2 s, rounded up to 66 and shown as 1 m 6 s. Zero hours and minutes are dropped
// but seconds stay, and a negative time counts as unknown.
test.each([
  ['65200', '已用时 1 m 6 s', '共用时 1 分 6 秒'],
  [0, '已用时 0 s', '共用时 0 秒'],
  [3_600_000, '已用时 1 h 0 s', '共用时 1 小时 0 秒'],
  [undefined, '', '共用时未知'],
  [-1, '', '共用时未知'],
])('%s ms', (milliseconds, running, finished) => {
  expect(formatElapsed(milliseconds, true)).toBe(running)
  expect(formatElapsedChinese(milliseconds)).toBe(finished)
})

// The last two columns are the time shown and the time kept, both taken at 5000. A running task
// shows 5000 - 1000 = 4000 but keeps 2000 - 1000 = 1000, up to its last frame. Where start and
// last frame coincide, the 0 between them gives way to the stored 1000 on display, yet is kept as
// 0.
test.each([
  ['runs', { startAtMs: 1000, lastFrameAtMs: 2000 }, true, 4000, 1000],
  ['a stored duration, frames at one moment', { startAtMs: 5, lastFrameAtMs: 5, elapsed_ms: '1000' }, false, 1000, 0],
  ['frames only', { firstFrameAtMs: 100, lastFrameAtMs: 400 }, false, 300, 300],
  ['nothing known', { startAtMs: '' }, false, undefined, undefined],
])('time of a task: %s', (_what, metadata, active, shown, kept) => {
  expect(timelineElapsedMs(metadata, active, 5000)).toBe(shown)
  expect(turnElapsedMs(metadata, 5000)).toBe(kept)
})
// 1300 - 1000 = 300 is raised to the floor of 1000.
test('a task that was stopped at once took a second', () =>
  expect(turnElapsedMs({ startAtMs: 1000, lastFrameAtMs: 1300 }, 5000, 1000)).toBe(1000))

// The last two columns are the ids of process and result. The blank message in front is expected
// to vanish from both. An ended answer with a thought appears twice: as `a` for its reasoning and
// as `a_result` for its words.
test.each<[string, TaskHelperMessage, boolean, string, string]>([
  ['an ended answer', says('a', 'x', { reasoning: 'r', metadata: { finishReason: 'stop' } }), false, 't a', 'a_result'],
  ['without a mark', says('a', 'x'), false, 't a', ''],
  ['without a mark in an ended task', says('a', 'x'), true, 't', 'a_result'],
  ['a failure', says('a', 'x', { error: true }), false, 't', 'a_result'],
  ['a tool', call('glob'), true, 't glob', ''],
])('the last message is %s', (_what, last, done, process, result) => {
  const split = splitProcessAndResult([says('', ''), { ...call('t') }, last], done)
  expect([ids(split.processMessages), ids(split.resultMessages)]).toEqual([process, result])
})

// `n` has a thought and words: the thought closes the stage's steps, the words become its result.
// The calls after the last words form a stage without a result.
test('words between the steps end a stage', () => {
  const groups = groupProcessMessages([
    call('a'),
    says('n', 'x', { reasoning: 'r' }),
    call('b'),
    says('m', 'y'),
    call('c'),
  ])
  expect(groups.map(({ messages, result }) => [ids(messages), result?.id])).toEqual([
    ['a n_process_reasoning', 'n_process_result'],
    ['b', 'm_process_result'],
    ['c', undefined],
  ])
})

/**
 * An intro names the message it belongs to, and counts only if that is the stage's own.
 */
const intro = (id: string) => ({ metadata: { stage_intro: '写出初稿', stage_intro_message_id: id } })
// The long title is cut to 28 characters: 5 for the prefix, 6 for "skill-", 14 of the x's and 3
// dots. A call without name or call id has no label, so the steps are counted instead.
test.each<[string, TaskHelperMessage[], boolean, string]>([
  ['its own', [says('m', '', { reasoning: 'r', ...intro('m') }), call('glob')], true, '写出初稿'],
  ['that of another message', [says('m', '', { reasoning: 'r', ...intro('x') })], false, '思考已完成'],
  ['a long one', [call(`skill-${'x'.repeat(40)}`)], false, `查看技能：skill-${'x'.repeat(14)}...`],
  ['no name', [call('', 'result', { streaming: true })], false, '已完成 1 个步骤'],
])('title of a stage: %s', (_what, messages, active, title) =>
  expect(processGroupTitle({ key: '', messages }, active)).toBe(title),
)

// The output of `skill_view` is JSON text within JSON, hence the doubled escapes. `constructor`
// makes sure that the tables are asked only for their own keys.
test.each<[string, TaskHelperMessage, string]>([
  ['runs', call('web_search', 'start'), '正在联网搜索'],
  ['is done', call('Web Search'), '联网搜索已完成'],
  ['has failed', call('web_search', 'start', { error: true }), '联网搜索失败'],
  ['has no name', call('', 'start'), '正在调用工具'],
  [
    'reads a skill',
    call('skill_view', 'result', { content: '{"output": "{\\"name\\": \\"周报\\"}"}' }),
    '查看技能：周报已完成',
  ],
  ['is a skill', call('read_pdf', 'start'), '正在查看技能：read_pdf'],
  ['uses the browser', call('browser_click_element', 'start'), '正在点击网页'],
  ['is called as a member of all objects', call('constructor', 'start'), '正在constructor'],
])('a call that %s', (_what, message, label) => expect(toolStatusLabel(message)).toBe(label))

test('the way to a chat answer; unknown tools are left out', () => {
  const tool: NewLineToolItem = {
    id: 't',
    name: 'glob',
    detail: '',
    status: '',
    streaming: false,
    isError: false,
    payload: {},
  }
  // With no items given, thought and tool stand in for them, and share one stage because no words
  // come between.
  const [group, ...others] = buildNewLineProcessGroups(processItemsOf([], '想', [tool]), [tool], true)
  expect([others, group?.messages.map(({ reasoning, tool }) => reasoning ?? tool?.toolName)]).toEqual([
    [],
    ['想', 'glob'],
  ])

  const status = (content: string): NewLineProcessItem => ({ id: 's', type: 'status', content })
  const isRunning = (...items: NewLineProcessItem[]) =>
    buildNewLineProcessGroups(items, [], true)[0]?.messages[0]?.streaming
  expect([isRunning(status('整理中')), isRunning(status('整理已完成'))]).toEqual([true, false])
  // Without its tool the item yields no message, and without messages there is no stage.
  expect(buildNewLineProcessGroups([{ id: 'i', type: 'tool', toolId: 'x' }], [tool], true)).toEqual([])
})
