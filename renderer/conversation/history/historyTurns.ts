/*
 * Turns the stored messages of the newer protocol into turns that hold a question, its answer and
 * the way to that answer. For each tree the messages are first gathered under turn keys, then each
 * group is read once by `readStoredProcess` and built into a request and a response that share
 * their ids. Grouping relies on the stored order, since an answer belongs to the question before
 * it. A tree that yields turns gives up its `historyList`.
 */
import type { DialogTreeItem as StoredTree } from '../../../shared/service/conversations'
import { buildNewLineAttachmentProps } from '../attachments'
import type { ChatRecord, DialogTreeItem, NewLineTurn } from '../records'
import { type Fields, firstText, listOfFields, readTime, withLineFeeds } from '../values'
import { feedbackStatus } from './feedbackStatus'
import { readStoredProcess } from './storedProcess'

/**
 * Empty when the message has none of these ids; callers then go on to their own fallback.
 */
const sourceOf = ({ reqId, chat_id, chatId }: Fields): string => firstText(reqId, chat_id, chatId)
const requestOf = (message: Fields = {}): string => firstText(message.request_id, message.requestId)
const messageIdOf = (message: Fields = {}): string => firstText(message.message_id, message.messageId, message.id)
const createdAt = (message: Fields = {}): string => firstText(message.createdAt, message.created_at)
const updatedAt = (message: Fields = {}): string => firstText(message.updatedAt, message.updated_at)

/** The turns of a conversation from its stored messages: each question with all that follows it. */
export function groupNewLineHistoryTurns(newHistory: StoredTree['newHistory']): NewLineTurn[] {
  const groups = new Map<string, Fields[]>()
  let key = ''
  // Until the first question, messages are grouped by their own ids, and one without an id joins
  // the group before it. After it, every answer goes to the latest question, whatever id it
  // carries.
  let hasQuestion = false
  for (const [position, message] of listOfFields(newHistory?.messages).entries()) {
    const fallback = messageIdOf(message) || `history-turn-${position}`
    if (message.role === 'user') {
      hasQuestion = true
      const wanted = sourceOf(message) || fallback
      key = wanted
      // A key must be new for each question, or two questions would fall into one turn. With `a`
      // already taken, a question `a` at position 2 gets `a:user-2`.
      for (let count = position; groups.has(key); count++) key = `${wanted}:user-${count}`
    } else if (!hasQuestion) key = sourceOf(message) || key || fallback
    // The map keeps the order in which keys were first set, so the turns come out in the order in
    // which they began.
    groups.set(key, [...(groups.get(key) ?? []), message])
  }
  const conversationId = firstText(newHistory?.conversationId)
  return [...groups].map(([name, messages]) => buildNewLineHistoryTurn(conversationId, name, messages))
}

/**
 * Whatever isn't from the user counts as an answer here, tool calls and their results included.
 * Message id and feedback come from the last of them; without any, the response is null, just as
 * the request is null without a question.
 */
export function buildNewLineHistoryTurn(conversationId: string, key: string, messages: Fields[]): NewLineTurn {
  const question = messages.find(({ role }) => role === 'user')
  const answers = messages.filter(({ role }) => role !== 'user')
  const [first, last] = [answers[0], answers.at(-1)]
  const { answer, ...process } = readStoredProcess(key, messages)
  const { error } = process

  // Differs from the key when that was made unique: the turn `a:user-2` keeps `a` as its
  // `sourceReqId`. Equal ids are left out below.
  const sourceReqId = (question && sourceOf(question)) || key
  // Here the chat ids go before `reqId`, the other way round than in `sourceOf`, and the first
  // message that has one decides.
  const gatewayChatId = messages.map(({ chat_id, chatId, reqId }) => firstText(chat_id, chatId, reqId)).find(Boolean)
  const requestId = requestOf(last) || requestOf(question)
  const donePayload = readDonePayload(answers)
  const ids = {
    ...(sourceReqId !== key && { sourceReqId }),
    ...(gatewayChatId && { gatewayChatId }),
    requestId,
    reqId: key,
    sameId: key,
    brotherIds: [key],
    chatId: conversationId,
  }
  const status = feedbackStatus(last?.feedback)
  const session = {
    sid: key,
    reqId: key,
    requestId,
    conversationId,
    ...(gatewayChatId && { gatewayChatId }),
    chatType: 'new_line' as const,
  }
  return {
    key,
    chatId: conversationId || null,
    request: question
      ? {
          ...ids,
          origin: 'req',
          id: key,
          sameReqId: key,
          messageId: messageIdOf(question) || key,
          message: withLineFeeds(firstText(question.content)),
          ...(createdAt(first) && { responseCreatedAt: createdAt(first) }),
          ...buildNewLineAttachmentProps(question),
        }
      : null,
    response: last
      ? {
          ...ids,
          origin: 'resp',
          sid: key,
          messageId: messageIdOf(last),
          message: answer || error?.message || '',
          ...(status && { status }),
          ...(last.feedback !== undefined && { feedback: last.feedback }),
          ...(error && { terminalStatus: 'ERROR' }),
          newLineData: { session, ...process, donePayload },
        }
      : null,
    ...process,
    answer,
    donePayload,
    streaming: false,
    cancelled: false,
  }
}

function readDonePayload(answers: Fields[]): Fields | null {
  const artifacts = answers.flatMap((message) => listOfFields(message.artifacts))
  const toolArtifacts = answers.flatMap((message) => listOfFields(message.toolArtifacts ?? message.tool_artifacts))
  // Runs from the creation of the first answer to the update of the last: 1000 and 4500 give 3500.
  // A missing time makes this NaN, which fails the `>= 0` below just as a negative span does, so
  // the field is left out.
  const elapsedMs = (readTime(updatedAt(answers.at(-1))) ?? NaN) - (readTime(createdAt(answers[0])) ?? NaN)
  const payload = {
    ...(artifacts.length > 0 && { artifacts }),
    ...(toolArtifacts.length > 0 && { toolArtifacts }),
    ...(elapsedMs >= 0 && { elapsedMs }),
  }
  // Null rather than an empty object, so that a turn without artifacts or a time has no payload at
  // all.
  return Object.keys(payload).length > 0 ? payload : null
}

/** Adds the turns of the newer protocol to the trees of a conversation. */
export function normalizeNewHistoryLists(trees: StoredTree[]): DialogTreeItem[] {
  // the service may answer something else; its reader tells by the missing list
  if (!Array.isArray(trees)) return trees
  return trees.map((tree, position) => {
    const turns = groupNewLineHistoryTurns(tree.newHistory)
    const response = turns.at(-1)?.response
    // Marks the end of each topic but the newest. The response was built just above, so setting
    // the flag here leaves the given trees unchanged.
    if (response && position < trees.length - 1) response.needDraw = true
    // stored records get their `origin` when the lists are merged
    const historyList = turns.length > 0 ? [] : ((tree.historyList ?? []) as unknown as ChatRecord[])
    return { ...tree, historyList, normalizedNewHistoryTurns: turns }
  })
}

/**
 * Keeps each question before its answer and drops the half that a turn lacks.
 */
export const flattenNewLineTurns = (turns: NewLineTurn[]): ChatRecord[] =>
  turns.flatMap(({ request, response }) => [request, response]).filter((record) => record !== null)
