/*
 * Follows stored conversations to the list that is shown: messages are grouped into turns, turns
 * are flattened into records, records are numbered, and topics are merged with the newest first.
 * The helpers user, says and group build what the service stores, while item and tree build
 * records that are past that step. The later cases cover what hangs on the history: its files,
 * taking up a running answer again, answers stored as frames, and produced files.
 */
import { expect, test } from 'vitest'
import type { DialogTreeItem as StoredTree, StoredMessage } from '../../../shared/service/conversations'
import type { ChatRecord, DialogTreeItem } from '../records'
import { branchIdAt, mergeChatList, numberRecords, WHOLE_CONVERSATION } from './mergeChatList'
import { collectDoneArtifacts } from './doneArtifacts'
import { findChatHistoryDetail, isReconnectAllowed } from './reconnectDecision'
import { flattenNewLineTurns, groupNewLineHistoryTurns, normalizeNewHistoryLists } from './historyTurns'
import { historyFiles } from './historyFiles'
import { isNewLineHistoryItem, normalizeNewLineHistory, replayNewLineAnswers } from './storedAnswers'
import { mergePendingRequest } from './pendingRequest'

const user = (reqId: string, content = '问'): StoredMessage => ({ role: 'user', reqId, content })
/**
 * The extra fields are spread last, so they can also replace the role or the content.
 */
const says = (content: string, more: object = {}): StoredMessage => ({ role: 'assistant', content, ...more })
/**
 * The fixed conversation 7 is where the chatId '7' of the expected turns comes from.
 */
const group = (...messages: StoredMessage[]) => groupNewLineHistoryTurns({ conversationId: 7, messages })

test('a stored turn tells the way to its answer', () => {
  // One turn from several messages: text before a tool call is a step on the way, and only the
  // last text is the answer. Tool t is joined from its call and its result by id; u has a result
  // alone and must still appear.
  const [turn] = group(
    user('r'),
    says('', { reasoning: '想', createdAt: '2026-01-01T00:00:00Z' }),
    says('先找找'),
    { role: 'tool_calls', toolCalls: [{ id: 't', function: { name: 'search', arguments: { query: '天气' } } }] },
    { role: 'tool_result', toolCallId: 't', content: '{"pages":3}' },
    { role: 'tool', toolCallId: 'u', toolName: 'read', content: '坏了', isError: true },
    says('晴', { feedback: { type: 'zan' }, request_id: 'q', message_id: 'm', updatedAt: '2026-01-01T00:00:02Z' }),
  )
  // The 2,000 ms run from createdAt of the first assistant message to updatedAt of the last.
  // Arguments given as an object become JSON text, while a result that is JSON is parsed and any
  // other, like 坏了, stays text.
  expect(turn).toMatchObject({
    key: 'r',
    chatId: '7',
    answer: '晴',
    reasoning: '想',
    error: null,
    donePayload: { elapsedMs: 2_000 },
    request: { message: '问', responseCreatedAt: '2026-01-01T00:00:00Z' },
    response: { sid: 'r', requestId: 'q', messageId: 'm', status: 1, message: '晴' },
    tools: [
      { id: 't', name: 'search', detail: '{"query":"天气"}', status: 'done', payload: { result: { pages: 3 } } },
      { id: 'u', name: 'read', status: 'error', isError: true, payload: { result: '坏了' } },
    ],
  })
  // Tool steps have no content of their own, so the id stands in for it; what counts here is the
  // order of the steps.
  const process = turn?.processItems.map(({ type, content, toolId }) => `${type}:${content ?? toolId}`)
  expect(process).toEqual(['reasoning:想', 'message:先找找', 'tool:t', 'tool:u'])
})

// Keys must differ within a conversation: a repeated question id gets a suffix, and without ids
// the position serves. An answer's own reqId names a turn only when no question came before it;
// after question a, the answer b stays in turn a.
test.each<[string, StoredMessage[], string[]]>([
  ['the same question id twice', [user('a'), says('1'), user('a'), says('2')], ['a', 'a:user-2']],
  [
    'an answer before any question',
    [says('0', { reqId: 'x' }), says('0'), user('a'), says('1', { reqId: 'b' })],
    ['x', 'a'],
  ],
  ['no ids at all', [{ role: 'user', content: '问' }, says('1')], ['history-turn-0']],
])('turns are told apart: %s', (_what, messages, keys) =>
  expect(group(...messages).map(({ key }) => key)).toEqual(keys),
)

const item = (fields: object) => ({ message: '', ...fields }) as ChatRecord
const tree = (chatId: number, historyList: ChatRecord[], more: Partial<DialogTreeItem> = {}): DialogTreeItem => ({
  chatId,
  historyList,
  ...more,
})
/**
 * Version b is the second of three, hence branchIndex 1 and branchCount 3 in the tests below.
 */
const question = item({ id: 'q1', sameReqId: 'b', brotherIds: ['a', 'b', 'c'], message: '问' })
const answer = item({ sid: 's1', reqId: 'q1', brotherIds: ['q1'], message: '答' })

test('topics of both protocols become one numbered conversation', () => {
  // Topics 7 and 9 hold the same two records, so only treeId and number tell their copies apart.
  // Topic 8 has its messages in newHistory and an empty historyList.
  const stored = [
    { chatId: 7, historyList: [question, answer] },
    { chatId: 8, historyList: [], newHistory: { conversationId: 7, messages: [user('r'), says('1')] } },
    { chatId: 9, historyList: [question, answer] },
  ] as unknown as StoredTree[]
  // Normalizing comes first, since the turns it makes need numbers too: topic 7 takes 0 and 1, the
  // turn of topic 8 takes 2, topic 9 takes 3 and 4.
  const trees = numberRecords(normalizeNewHistoryLists(stored))
  const turns = trees.flatMap(({ normalizedNewHistoryTurns = [] }) => normalizedNewHistoryTurns)
  // Question and answer of a turn share one number, whereas records of a historyList get one each.
  expect(flattenNewLineTurns(turns)).toMatchObject([{ conversationOrder: 2 }, { conversationOrder: 2, needDraw: true }])

  // stored reports and their questions are of this type; they stand there once
  const report = [item({ origin: 'resp', protocolType: 1, sid: 's1' }), item({ origin: 'req', protocolType: 1 })]
  // Two records of reports, and an answer s1 with a button. The merge must drop the first two and
  // hand the button on to the stored s1.
  const shown = { trees: [], mergedList: [...report, item({ sid: 's1', reportBtn: { a: 1 } })] }
  const merged = mergeChatList(shown, trees, WHOLE_CONVERSATION)
  // Newest first. Matching an array checks its length as well, so exactly these four records
  // remain and the turn of topic 8 isn't among them.
  expect(merged?.mergedList).toMatchObject([
    { origin: 'resp', treeId: 9, conversationOrder: 4, chatFrom: 'chat', reportBtn: { a: 1 } },
    { origin: 'req', treeId: 9, conversationOrder: 3, branchIndex: 1, branchCount: 3 },
    { origin: 'resp', treeId: 7, conversationOrder: 1, needDraw: true },
    { origin: 'req', treeId: 7, conversationOrder: 0 },
  ])
  // Only a subset is matched above, so the absence of needDraw on the newest answer needs its own
  // check.
  expect(merged?.mergedList[0]?.needDraw).toBeUndefined()
  expect(merged).toMatchObject({ last: { text: '问', sid: 's1' }, lastQuestionId: 'q1', loaded: 4 })
})

test('a record with null in place of its versions leaves the conversation readable', () => {
  // The cast lets null past the type, which promises a list; the record then counts as having no
  // versions.
  const record = { sid: 'a', message: '好', brotherIds: null } as unknown as ChatRecord
  const trees = [{ chatId: 1, historyList: [record] }] as DialogTreeItem[]
  const merged = mergeChatList({ mergedList: [], trees: [] }, trees, WHOLE_CONVERSATION)
  expect(merged?.mergedList).toMatchObject([{ message: '好', branchIndex: 0, branchCount: 0 }])
})

test('another branch takes the place of its topic only', () => {
  const trees = numberRecords([tree(7, [question, answer]), tree(8, [question, answer])])
  // Four records have to fit where topic 7 had two, at 0 and 1, below topic 8, which starts at 2.
  const branch = tree(7, [item({ id: 'q2' }), item({ sid: 's2' }), item({ id: 'q3' }), item({ sid: 's3' })])
  // The topic is named by the string '7' though its chatId is a number; both forms must match.
  const merged = mergeChatList({ trees, mergedList: [] }, [branch], '7')
  expect(merged?.mergedList.map(({ sid, id }) => sid ?? id)).toEqual(['s1', 'q1', 's3', 'q3', 's2', 'q2'])
  // Steps of a half give the branch 0, 0.5, 1 and 1.5, so topic 8 keeps 2 and 3 and nothing else
  // is renumbered.
  expect(merged?.mergedList.map(({ conversationOrder }) => conversationOrder)).toEqual([3, 2, 1.5, 1, 0.5, 0])
  // A topic that isn't there yields undefined, not an unchanged list.
  expect(mergeChatList({ trees, mergedList: [] }, [branch], 99)).toBeUndefined()

  const [shown] = mergeChatList({ trees: [], mergedList: [] }, [tree(7, [question])], WHOLE_CONVERSATION)!.mergedList
  // Steps count from the shown version b. Past either end there is nothing: the versions don't
  // wrap around.
  expect([-2, -1, 0, 1, 2].map((step) => shown && branchIdAt(shown, step))).toEqual([
    undefined,
    'a',
    'b',
    'c',
    undefined,
  ])
})

test('a conversation goes on with the files of its newest topic that has some', () => {
  const files = [{ fileName: 'a.pdf' }]
  // The newer topic 8 has no files, so topic 7 supplies them together with its own businessType 3,
  // not the 5 of topic 8.
  const trees = [tree(7, [question], { chatFileListNoReq: files, businessType: 3 }), tree(8, [], { businessType: 5 })]
  expect(historyFiles(trees)).toMatchObject({ files, businessType: 3, isFreshTopic: true })
  // With no files anywhere, businessType still comes through.
  expect(historyFiles(trees.slice(1))).toMatchObject({ files: [], businessType: 5 })
})

// Only chatting === true allows a reconnect; undefined counts as no. A stream in progress forbids
// it only if it belongs to the same conversation.
test.each<[string, boolean | undefined, string, Parameters<typeof isReconnectAllowed>[0]['phase'], boolean]>([
  ['a finished answer', false, '', 'idle', false],
  ['an answer of which nothing is known', undefined, '', 'idle', false],
  ['a running answer', true, '', 'idle', true],
  ['a running answer that was left', true, '7', 'detached', true],
  ['a running answer whose last stream ended', true, '7', 'terminal', true],
  ['a running answer that streams already', true, '7', 'streaming', false],
  ['a running answer while another one streams', true, '8', 'streaming', true],
])('%s', (_what, chatting, runtimeChatId, phase, expected) => {
  const entry = { id: 7, createTime: '' }
  // The entry has the number 7 and is looked up by '7'. Whether it is running is known from the
  // last argument alone.
  const conversation = findChatHistoryDetail('7', [], [entry], { newHistory: { chatting } })
  expect(conversation).toMatchObject(entry)
  expect(isReconnectAllowed({ chatId: 7, conversation, runtimeChatId, phase })).toBe(expected)
})

test('the question of a running answer leaves the history with its half answer', () => {
  const records = flattenNewLineTurns(group(user('a', '旧'), says('1'), user('r'), says('半')))
  const { historyList, requestItem } = mergePendingRequest(records, { reqId: 'r', conversationId: '7' })
  // Of four records the first two stay; the question r and the half answer after it are taken out.
  expect(historyList).toEqual(records.slice(0, 2))
  expect(requestItem).toMatchObject({ id: 'r', message: '问', origin: 'req' })

  // The id a is in the history with another question, 旧, and in another conversation. Nothing is
  // cut: the very same array comes back, and the new request gets an id of its own, with a kept as
  // sourceReqId.
  const unknown = mergePendingRequest(records, { reqId: 'a', conversationId: '8', question: '新' })
  expect(unknown.historyList).toBe(records)
  expect(unknown.requestItem).toMatchObject({ id: 'a:recover-round-0', sourceReqId: 'a', message: '新' })
})

/**
 * The field answer differs from the text in the frames on purpose: the tests expect 答, so the
 * frames win. The sid is a wrapped number that must come out as the string '12'.
 */
const storedAnswer = {
  isNew: '1',
  sid: { $numberLong: '12' },
  request_id: 'q',
  chatId: 7,
  question: '问',
  answer: 'stored',
  rawData: JSON.stringify({ attachmentUrls: [' https://files.test/%E5%9B%BE.png?x=/1 ', 'https://files.test/'] }),
  answerList: [{ event: 'message', data: { role: 'assistant', content: '答' } }, { event: 'done' }],
}

test('stored frames are read as if they came now', () => {
  expect(replayNewLineAnswers(storedAnswer)).toMatchObject({ answer: '答', done: true, session: { sid: '12' } })
  // The second list mixes in an entry that isn't stored by frames.
  const trees = [
    { chatId: 7, newHistoryList: [storedAnswer] },
    { chatId: 8, newHistoryList: [{}, storedAnswer] },
  ]
  const [first, second] = normalizeNewLineHistory(trees as unknown as StoredTree[])
  // The name is the last part of the path, decoded, and the slash in ?x=/1 must not mislead it. An
  // address without a path is named by its position, image-2.
  expect(first?.normalizedNewHistoryList).toMatchObject([
    { message: '问', id: 'q', chatFileList: [{ fileName: '图.png' }, { fileName: 'image-2' }] },
    { message: '答', sid: '12', reqId: 'q', needDraw: true },
  ])
  // One foreign entry leaves the whole list as it was, the convertible answer included.
  expect(second?.normalizedNewHistoryList).toEqual([{}, storedAnswer])
})

// An explicit isNew of 'false' outweighs a list of frames. Without isNew such a list is enough,
// even an empty one under its other spelling; an array is no record at all.
test.each([
  [{ isNew: 'false', question: '', answerList: [] }, false],
  [{ question: '', answer_list: [] }, true],
  [{ question: '' }, false],
  [[], false],
])('%j as an answer stored by frames: %s', (value, expected) => expect(isNewLineHistoryItem(value)).toBe(expected))

test('a produced file is listed once, with all that is known of it', () => {
  // The second k is a repeat and goes; a and b have neither id nor address, so both stay.
  const toolArtifacts = [{ storage_key: 'k' }, { storage_key: 'k' }, { url: 'u' }, { name: 'a' }, { name: 'b' }]
  const artifacts = [{ storage_key: 'k', name: '表.xlsx' }]
  const names = [{ storage_key: 'k', name: '表.xlsx' }, { url: 'u' }, { name: 'a' }, { name: 'b' }]
  expect(collectDoneArtifacts({ toolArtifacts, artifacts })).toEqual(names)
  // What no tool produced isn't listed: artifacts only adds details.
  expect(collectDoneArtifacts({ artifacts })).toEqual([])
})
