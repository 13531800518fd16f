/*
 * Reads stored conversations for display when the newer protocol was saved in either of two forms.
 * Trees with `newHistory` go to `normalizeNewHistoryLists`; for those with `newHistoryList`, each
 * entry's frames are replayed through the stream's own reducer, and the resulting state is split
 * into a question and an answer record. The original `historyList` stays beside the converted one.
 */
import type { DialogTreeItem as StoredTree } from '../../../shared/service/conversations'
import { storedAttachmentProps } from '../attachments'
import type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord, DialogTreeItem } from '../records'
import { createNewLineStreamState, dispatchNewLineFrame } from '../stream'
import type { NewLineStreamState } from '../stream/types'
import { asFields, type Fields, firstText, listOfFields } from '../values'
import { normalizeNewHistoryLists } from './historyTurns'

/** Ids and times may come as an object around their text. */
function scalar(...values: unknown[]): string {
  // An object gives only these two fields, so `{ $numberLong: '42' }` reads as `42`; the first
  // value that isn't empty wins.
  const plain = values.map((value) => {
    const fields = asFields(value)
    return fields ? firstText(fields.$numberLong, fields.$date) : firstText(value)
  })
  return plain.find((text) => text !== '') ?? ''
}

/** Whether an entry of `newHistoryList` is an answer of the newer protocol, stored as its frames. */
export function isNewLineHistoryItem(value: unknown): value is Fields {
  const item = asFields(value)
  if (!item) return false
  // Where `isNew` exists it decides alone: an entry with `isNew: false` is refused even if it has
  // a question and an answer list.
  if (Object.hasOwn(item, 'isNew')) return [true, 1, '1', 'true'].some((yes) => yes === item.isNew)
  return typeof item.question === 'string' && Array.isArray(item.answerList ?? item.answer_list)
}

/**
 * The order of the names is the order of preference; the request's id falls back to the id of the
 * entry itself.
 */
function readIds(item: Fields) {
  return {
    sid: scalar(item.sid),
    requestId: scalar(item.request_id, item.requestId, item._id, item.id),
    conversationId: scalar(item.conversation_id, item.conversationId, item.chat_id, item.chatId),
  }
}

export function replayNewLineAnswers(item: Fields): NewLineStreamState {
  const { sid: reqId, requestId, conversationId } = readIds(item)
  const session = { event: 'session', data: { reqId, requestId, conversationId, chatType: 'new_line' } }
  // A session frame made from the entry's ids goes first, so the state has them before any stored
  // frame. Each frame then works on the state that the one before left, so their order must stay.
  // Data that isn't text is serialised, because the reducer is given text.
  return [session, ...listOfFields(item.answerList ?? item.answer_list)].reduce<NewLineStreamState>(
    (state, { event, data = {} }: Fields) =>
      dispatchNewLineFrame(state, {
        event: firstText(event),
        data: typeof data === 'string' ? data : JSON.stringify(data),
      }).state,
    createNewLineStreamState(),
  )
}

export interface NewLineHistoryPair {
  request: ChatQuestionRecord
  response: ChatAnswerRecord
}

/**
 * The question is named by the request's id throughout. The answer has its own `sid` and points
 * back with `reqId`, which is what ties the two together.
 */
export function newLineHistoryPair(item: Fields): NewLineHistoryPair {
  const { sid, requestId, conversationId: chatId } = readIds(item)
  const { session, tools, processItems, reasoning, donePayload, error, answer } = replayNewLineAnswers(item)
  const createTime = scalar(item.create_time, item.createTime)
  const common = { chatId, requestId, ...(createTime && { createTime }) }
  const terminalStatus = scalar(item.terminal_status, item.terminalStatus) as ChatAnswerRecord['terminalStatus'] | ''
  // Only 1 and 2 are passed on, also when stored as text; a missing status becomes NaN and is left
  // out.
  const status = Number(item.status)
  return {
    request: {
      ...common,
      origin: 'req',
      id: requestId,
      sameReqId: requestId,
      sameId: requestId,
      brotherIds: [requestId],
      message: firstText(item.question),
      ...storedAttachmentProps(item),
    },
    response: {
      ...common,
      origin: 'resp',
      sid,
      reqId: requestId,
      sameId: sid,
      brotherIds: [sid],
      message: answer || firstText(item.answer),
      ...(terminalStatus && { terminalStatus }),
      ...((status === 1 || status === 2) && { status }),
      newLineData: { session, tools, processItems, reasoning, donePayload, error },
    },
  }
}

function flattenStored(list: Fields[]): ChatRecord[] {
  const records = list as unknown as ChatRecord[]
  if (!isNewLineHistoryItem(list[0])) return records
  // If the first and the last entry are both of the newer form, the whole list is converted
  // without testing those between. Otherwise each entry is tested, and older ones stay as they
  // are.
  const areAllNew = isNewLineHistoryItem(list.at(-1))
  return records.flatMap((record): ChatRecord[] => {
    if (!areAllNew && !isNewLineHistoryItem(record)) return [record]
    const { request, response } = newLineHistoryPair(record)
    return [request, response]
  })
}

function withDivider(records: ChatRecord[]): ChatRecord[] {
  // Looks for the last answer, not the last record: a question that follows it stays below the
  // divider. Without any answer this is -1 and nothing is marked.
  const last = records.findLastIndex((record) => Boolean(record.sid || record.newLineData))
  return records.map((record, position) => (position === last ? { ...record, needDraw: true } : record))
}

/** Trees for reading only, of either form in which the newer protocol is stored. */
export function normalizeNewLineHistory(trees: StoredTree[]): DialogTreeItem[] {
  if (!Array.isArray(trees)) return trees
  // A single tree with this property, whatever its value, sends all trees the other way.
  if (trees.some((tree) => Object.hasOwn(tree, 'newHistory'))) return normalizeNewHistoryLists(trees)
  return trees.map((tree, position) => {
    const historyList = (Array.isArray(tree.historyList) ? tree.historyList : []) as unknown as ChatRecord[]
    if (!Array.isArray(tree.newHistoryList)) return { ...tree, historyList }
    const records = flattenStored(tree.newHistoryList)
    // The newest topic gets no divider, as nothing follows it.
    const normalizedNewHistoryList = position < trees.length - 1 ? withDivider(records) : records
    return { ...tree, historyList, normalizedNewHistoryList }
  })
}
