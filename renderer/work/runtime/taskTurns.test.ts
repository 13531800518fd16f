/*
 * Checks how a task's events and its stored history become the messages on the screen. Hand-made
 * events go through TurnWriter and SeenEvents, hand-made messages through joinThoughts,
 * mergeHistoryCatchUp and withFiles, and the results are mostly cut down to ids or short rows
 * before they are compared. The fixtures lean on one another: streamed and loaded text share the
 * id `m1`, so they belong to one answer, and both tool phases share the call `c1`. Changing such
 * an id in one fixture changes what several tables test.
 */
import { expect, test } from 'vitest'
import type { TaskHelperMessage } from '../../conversation'
import type { TaskHelperEvent } from '../stream/taskEvents'
import { joinThoughts, mergeHistoryCatchUp } from './loadedTurns'
import { SeenEvents } from './SeenEvents'
import { TurnWriter, withFiles } from './TurnWriter'

/**
 * Carries no sourceMessageId, so mergeHistoryCatchUp has to compare its trimmed text with that of
 * the stored question.
 */
const question: TaskHelperMessage = { id: 'q', role: 'user', content: '问' }
const status: TaskHelperMessage = { id: 's', role: 'status', content: '', status: 'running' }
/**
 * `rest` is spread last, so metadata given there replaces the default as a whole; that is why
 * `loaded` names the sourceMessageId again.
 */
const answer = (content: string, rest: Partial<TaskHelperMessage> = {}): TaskHelperMessage => ({
  id: 'th_assistant_m1',
  role: 'assistant',
  content,
  metadata: { sourceMessageId: 'm1' },
  ...rest,
})
/**
 * The session id stays the same for every event made here; a test that needs another run has to
 * override the metadata.
 */
const says = (content: string, seq?: number, messageId = 'm1'): TaskHelperEvent => ({
  type: 'assistant_content',
  messageId,
  content,
  metadata: { session_id: 'run', seq },
})
const tool = (phase: 'start' | 'result', content: string): TaskHelperEvent => ({
  type: 'tool',
  phase,
  toolCallId: 'c1',
  toolName: 'web_search',
  content,
})
/**
 * Marks an answer as taken from the history, which the cases about repeated text depend on.
 */
const loaded = { historyHydrated: true, sourceMessageId: 'm1' }
/**
 * Leaves out question and status, and runs reasoning and content together, so a row is role, whole
 * text and whether it still streams.
 */
const textOf = (messages: readonly TaskHelperMessage[]) =>
  messages
    .filter(({ role }) => role === 'assistant' || role === 'tool')
    .map(({ role, reasoning = '', content, streaming }) => [role, reasoning + content, Boolean(streaming)])

// The loaded text in the middle cases is 你好吗. Streaming 你 and 好 gives only a beginning of it, so
// it stays; 你好 and 吗？ pass it by one character, which is added before 我很好. In the case after that
// the first piece, ？, is no beginning of the loaded text, so it is appended at once.
test.each<[string, TaskHelperMessage[], TaskHelperEvent[], unknown[]]>([
  ['text comes piece by piece', [], [says('你'), says('好')], [['assistant', '你好', true]]],
  [
    'a tool ends what was said before it, and its result takes its place',
    [],
    [says('先查'), tool('start', '{}'), says('好了', 3, 'm2'), tool('result', '晴')],
    [
      ['assistant', '先查', false],
      ['tool', '晴', false],
      ['assistant', '好了', false],
    ],
  ],
  [
    'a loaded text stays until its repetition has passed it',
    [answer('你好吗', { metadata: loaded })],
    [says('你'), says('好')],
    [['assistant', '你好吗', true]],
  ],
  [
    'and grows from there',
    [answer('你好吗', { metadata: loaded })],
    [says('你好'), says('吗？'), says('我很好')],
    [['assistant', '你好吗？我很好', true]],
  ],
  [
    'a stream that goes on where the loaded text ends',
    [answer('你好吗', { metadata: loaded })],
    [says('？'), says('我很好')],
    [['assistant', '你好吗？我很好', true]],
  ],
  [
    'a finished tool is told again',
    [{ id: 't', role: 'tool', content: '晴', tool: { phase: 'result', toolCallId: 'c1' } }],
    [tool('start', '{}')],
    [['tool', '晴', false]],
  ],
])('%s', (_what, before, events, expected) => {
  // Question and status always stand in front, so index 1 below is the status, and its startAtMs
  // has to equal the 1000 given here.
  const messages = new TurnWriter().write([question, status, ...before], events, 1000)
  expect(textOf(messages)).toEqual(expected)
  expect(messages[1]?.metadata).toMatchObject({ hasSseFrame: true, startAtMs: 1000 })
})

// A second question follows the answer 好 here. The files must not go to that earlier answer, so a
// new assistant message is expected behind `q2`.
test('files of a task that ends without a word stay with their own turn', () => {
  const files = { artifacts: [{ storageKey: 'k' }], toolArtifacts: [{ storageKey: 'k', toolName: 'write_file' }] }
  const before = [question, status, answer('好')]
  const [, , , asked, last] = withFiles([...before, { ...question, id: 'q2' }], files)
  expect([asked?.id, last?.role, last?.metadata?.taskHelperConversationArtifacts]).toMatchObject([
    'q2',
    'assistant',
    [{ storageKey: 'k' }],
  ])
  // Without a newer question the answer is in the same turn as the files, so no message is added
  // and the three stay three.
  expect(withFiles(before, files)).toHaveLength(3)
})

test('an answer of any length that is told again from its start is written once', () => {
  const seen = new SeenEvents()
  const all = Array.from({ length: 3000 }, (_, index) => says(String(index), index + 1))
  // Sequence numbers run from 1 to 2500 here, and none may be taken for a repetition while they
  // are new.
  for (const event of all.slice(0, 2500)) expect(seen.isRepeated('7', event)).toBe(false)
  seen.startRepetition('7')
  // After startRepetition all 3000 are told from the start: the first 2500 are dropped, and those
  // with sequence 2501 to 3000 come through. The filter must ask in order, as `seen` keeps state
  // between calls.
  expect(all.filter((event) => !seen.isRepeated('7', event))).toEqual(all.slice(2500))
  // another run counts from its own beginning
  expect(seen.isRepeated('7', { ...says('a', 1), metadata: { session_id: 'next', seq: 1 } })).toBe(false)
})

test('events without a sequence are known by the id of their frame', () => {
  const seen = new SeenEvents()
  // No metadata and so no sequence: the pair of eventId and eventIndex has to tell events apart.
  // Index 0 told twice is a repetition, index 1 of the same frame is not.
  const event: TaskHelperEvent = { type: 'assistant_content', content: 'a', eventId: '7', eventIndex: 0 }
  expect([event, event, { ...event, eventIndex: 1 }].map((one) => seen.isRepeated('7', one))).toEqual([
    false,
    true,
    false,
  ])
})

/**
 * Blank content with reasoning is what joinThoughts takes for a thought. The stage_intro is
 * missing from the answer's metadata, so finding it in the result shows that both were merged.
 */
const thought = answer('', { reasoning: '想', metadata: { ...loaded, stage_intro: '开始' } })

// In the first order the thought's place is emptied and the whole message is put where the answer
// comes, behind `x`; in the second the answer keeps its place and takes in the thought. Both
// therefore end as `q`, `x`, answer.
test.each<[string, TaskHelperMessage[]]>([
  ['before', [question, thought, { ...question, id: 'x', role: 'tool' }, answer('答')]],
  ['after', [question, { ...question, id: 'x', role: 'tool' }, answer('答'), thought]],
])('a thought stored %s its answer becomes one message with it', (_where, messages) => {
  const joined = joinThoughts(messages)
  expect(joined.map(({ id }) => id)).toEqual(['q', 'x', 'th_assistant_m1'])
  expect(joined[2]).toMatchObject({ reasoning: '想', content: '答', metadata: { stage_intro: '开始' } })
})

/**
 * The id differs from that of the question on the screen, so a match can't rest on it.
 */
const stored = (content: string, sourceMessageId: string): TaskHelperMessage => ({
  ...question,
  id: `th_history_${sourceMessageId}`,
  content,
  metadata: { sourceMessageId },
})
const lost: TaskHelperMessage = { ...question, id: 'lost', content: '没送到' }

// In the third case the words are equal, but the stored id `q0` already belongs to an earlier
// question on the screen, so the newest one counts as unknown to the history. With an empty
// history there is no stored question to compare. Both give undefined, not an empty list.
test.each<[string, TaskHelperMessage[], TaskHelperMessage[], string[] | undefined]>([
  [
    'the newest turn is taken over, what never arrived stays',
    [lost, question, status],
    [stored('问', 'q1'), answer('答')],
    ['lost', 'q', 's', 'th_assistant_m1'],
  ],
  ['a history without the newest question', [stored('早', 'q0'), question, status], [stored('早', 'q0')], undefined],
  ['the same words asked before', [stored('问', 'q0'), question, status], [stored('问', 'q0')], undefined],
  ['an empty history', [question, status], [], undefined],
])('%s', (_what, shown, history, expected) => {
  // The question keeps the id it has on the screen, `q`, though its stored twin is named
  // `th_history_q1`.
  expect(mergeHistoryCatchUp(shown, history)?.map(({ id }) => id)).toEqual(expected)
})
