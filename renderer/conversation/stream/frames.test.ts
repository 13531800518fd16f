/*
 * Runs scripted frames through dispatchNewLineFrame and checks the state that results. A fold
 * hands each returned state to the next frame, so a case tests the dispatcher, the reducer and the
 * session merge together. The table covers how an answer ends and what becomes of the text before
 * it; the later tests cover the choice of protocol, the merging of tool frames and the elapsed
 * time.
 */
import { expect, test } from 'vitest'
import { createNewLineStreamState } from './state'
import { dispatchNewLineFrame } from './dispatchNewLineFrame'
import type { NewLineStreamState } from './types'

type Step = [event: string, data: unknown]

/**
 * A string goes in as it stands, so a case can send plain text or raw JSON such as '[1]'; other
 * data is serialised first, which drops undefined fields.
 */
const read = (steps: Step[], state = createNewLineStreamState()): NewLineStreamState =>
  steps.reduce(
    (next, [event, data]) =>
      dispatchNewLineFrame(next, { event, data: typeof data === 'string' ? data : JSON.stringify(data) }).state,
    state,
  )

const session: Step = ['session', { chatType: 'new_line', reqId: 'r', requestId: 'q', chat_id: 7 }]
const say = (content: string): Step => ['message', { message: { role: 'assistant', content } }]
const tool = (data: object): Step => ['tool', { toolCallId: 't', name: 'web_search', ...data }]
const done = (answer?: string): Step => ['done', { done: { answer } }]

/** The process in short: "reasoning:text", "tool:id". */
const processOf = ({ processItems }: NewLineStreamState) =>
  processItems.map(({ type, content, toolId }) => `${type}:${content ?? toolId}`)

// Each row gives a title, steps, some state fields and the whole process. The state is matched in
// part, but the process must be equal, so an extra or reordered item fails the row.
test.each<[string, Step[], Partial<NewLineStreamState>, string[]]>([
  [
    'thoughts grow, status lines stand alone',
    [
      ['reasoning', { content: 'a ' }],
      ['reasoning', 'b'],
      ['status', { message: ' c ' }],
      ['status', 'd'],
    ],
    { reasoning: 'a b\nc\nd' },
    ['reasoning:a b', 'status:c', 'status:d'],
  ],
  ['the text becomes the answer', [say('a'), say('b'), done()], { answer: 'ab', reasoning: '' }, []],
  ['a status line in the text', [say('a'), ['status', 's'], say('b'), done()], { answer: 'ab' }, ['status:s']],
  ['the final answer repeats the text', [say('a'), done('a')], { answer: 'a', reasoning: '' }, []],
  ['the final answer is another', [say('a'), done('b')], { answer: 'b', reasoning: 'a' }, ['message:a']],
  [
    'text before a tool was a thought',
    [say('a'), tool({ phase: 'start' }), tool({ phase: 'completed', status: 'running' }), say('b'), done()],
    { answer: 'b', reasoning: 'a' },
    ['message:a', 'tool:t'],
  ],
  ['nothing after a tool', [say('a'), tool({}), done()], { answer: '', reasoning: 'a', pendingAnswer: '' }, ['tool:t']],
  ['stopped in the text', [say('a'), ['cancelled', {}]], { answer: 'a', cancelled: true, error: null }, []],
  ['a failure without a word', [say('a'), ['error', {}]], { answer: '执行失败', done: true }, ['message:a']],
  ['handed off', [say('a'), ['handoff', { reason: 'busy' }]], { answer: 'a', done: true }, []],
  ['frames after the end', [say('a'), done(), say('b'), ['error', 'x']], { answer: 'a', error: null }, []],
  [
    'events that mean nothing here',
    [
      ['constructor', {}],
      ['heartbeat', {}],
      tool({ toolCallId: '' }),
      ['message', '[1]'],
      ['message', { role: 'user', content: 'a' }],
    ],
    { reasoning: '', pendingAnswer: '', tools: [] },
    [],
  ],
])('%s', (_what, steps, expected, process) => {
  // Without the leading session frame the state would stay pending, and frames that carry no
  // chatType would change nothing.
  const state = read([session, ...steps])
  expect(state).toMatchObject(expected)
  expect(processOf(state)).toEqual(process)
})

test('the first frame that names its protocol decides', () => {
  expect(read([['message', { content: 'a' }]]).mode).toBe('pending')
  expect(read([['message', { chatType: 'other' }], session]).mode).toBe('legacy')
  // Naming another protocol switches even a running stream to legacy, after which the text 'a' is
  // no longer taken in.
  expect(read([session, ['x', { chatType: 'other' }], say('a')])).toMatchObject({ mode: 'legacy', pendingAnswer: '' })
  expect(read([session]).session).toEqual({
    sid: 'r',
    reqId: 'r',
    requestId: 'q',
    conversationId: '7',
    gatewayChatId: '7',
    chatType: 'new_line',
  })
})

test('a tool keeps what earlier frames told of it', () => {
  // The detail is JSON inside JSON. The second frame says id instead of toolCallId and gives no
  // name, so name, detail and query must survive from the first.
  const content = JSON.stringify({ detail: '{"query":"天气"}', isError: false })
  const { tools } = read([
    session,
    tool({ phase: 'requested', content }),
    ['tool', { id: 't', status: 'error', result: '{"pages":3}' }],
  ])
  expect(tools).toMatchObject([
    {
      name: 'web_search',
      detail: '{"query":"天气"}',
      status: 'error',
      streaming: false,
      isError: true,
      payload: { query: '天气', result: { pages: 3 }, pages: 3, status: 'error' },
    },
  ])
})

test.each([
  ['2026-01-01T00:00:01Z', '2026-01-01T00:00:04Z', 3_000],
  ['2026-01-01T00:00:04Z', '2026-01-01T00:00:01Z', undefined],
  [undefined, '2026-01-01T00:00:04Z', undefined],
])('an answer from %s to %s took %s ms', (from, to, elapsedMs) => {
  // The session frame isn't timed, so the status frame sets the start: 4 s minus 1 s gives 3000. A
  // negative or unknown span leaves elapsedMs out.
  const state = read([session, ['status', { text: 'a', timestamp: from }], ['done', { done: {}, timestamp: to }]])
  expect(state.donePayload).toEqual(elapsedMs === undefined ? {} : { elapsedMs })
})
