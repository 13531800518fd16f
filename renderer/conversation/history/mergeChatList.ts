import type { ChatQuestionRecord, ChatRecord, DialogTreeItem } from '../records'
import { firstText, withLineFeeds } from '../values'

/** One numbering for all records of a conversation in their order; a turn's question and answer share a number. */
export function numberRecords(trees: DialogTreeItem[]): DialogTreeItem[] {
  let next = 0
  return trees.map((tree) => ({
    ...tree,
    historyList: tree.historyList.map((record) => ({ ...record, conversationOrder: next++ })),
    normalizedNewHistoryTurns: tree.normalizedNewHistoryTurns?.map((turn) => {
      const conversationOrder = next++
      return {
        ...turn,
        request: turn.request && { ...turn.request, conversationOrder },
        response: turn.response && { ...turn.response, conversationOrder },
      }
    }),
  }))
}

export interface ChatLists {
  /** Newest first. */
  mergedList: ChatRecord[]
  trees: DialogTreeItem[]
}

export interface MergedChat extends ChatLists {
  /** The newest question and answer; null in an empty topic. */
  last: { text: string | null; sid: string | null }
  /** The service's id of the newest question. */
  lastQuestionId: string
  /** How many records the service has. */
  loaded: number
}

export const WHOLE_CONVERSATION = -1

/**
 * The lists after a load. With `WHOLE_CONVERSATION` the given trees are the conversation, else the given tree shows
 * another branch of that tree. Undefined when there is no such tree.
 */
export function mergeChatList(
  current: ChatLists,
  given: DialogTreeItem[],
  treeId: string | number,
): MergedChat | undefined {
  const trees = treeId === WHOLE_CONVERSATION ? given : withBranch(current.trees, given[0], treeId)
  if (!trees) return undefined
  const records = trees
    .flatMap((tree, position) => flattenTree(tree, position === trees.length - 1))
    .map((record) => withReport(asShown(record), current.mergedList))
  const [question, answer] = [records.at(-2), records.at(-1)]
  const isEmpty = !trees.at(-1)?.historyList.length
  return {
    mergedList: withChoices(records.toReversed(), current.mergedList),
    trees,
    last: {
      text: isEmpty ? null : (question?.message ?? null),
      sid: isEmpty ? null : firstText(answer?.sid) || null,
    },
    lastQuestionId: firstText(question?.id),
    loaded: records.length,
  }
}

function withBranch(
  trees: DialogTreeItem[],
  branch: DialogTreeItem | undefined,
  treeId: string | number,
): DialogTreeItem[] | undefined {
  const index = trees.findIndex(({ chatId }) => String(chatId) === String(treeId))
  const old = trees[index]
  return old && branch && trees.with(index, { ...branch, historyList: numberedLike(old, branch) })
}

/** A branch may have another length; its records still lie between the same neighbours. */
function numberedLike(old: DialogTreeItem, branch: DialogTreeItem): ChatRecord[] {
  const first = old.historyList[0]?.conversationOrder
  const step = old.historyList.length / branch.historyList.length
  if (first === undefined) return branch.historyList
  return branch.historyList.map((record, position) => ({ ...record, conversationOrder: first + position * step }))
}

function flattenTree({ chatId, businessType, historyList }: DialogTreeItem, isLast: boolean): ChatRecord[] {
  return historyList.map((record, position) => {
    const endsTopic = !isLast && position === historyList.length - 1
    return { ...record, treeId: chatId, businessType, ...(endsTopic && { needDraw: true }) }
  })
}

function asShown(record: ChatRecord): ChatRecord {
  const { sameId } = record
  const brotherIds = record.brotherIds ?? [] // the service may send null for a list
  const isAnswer = Boolean(record.sid)
  const key = firstText(sameId, isAnswer ? record.reqId : record.sameReqId)
  const common = {
    branchIndex: Math.max(
      0,
      brotherIds.findIndex((id) => String(id) === key),
    ),
    branchCount: brotherIds.length,
    pictureLoading: false,
  }
  // what the service stores has no `origin`: a record becomes a question or an answer here
  if (!isAnswer) {
    return { ...record, ...common, origin: 'req', message: withLineFeeds(record.message ?? '') } as ChatRecord
  }
  const chatFrom = record.reqId ? 'chat' : 'greet'
  return { ...record, ...common, origin: 'resp', chatFrom, mathProcessOpen: false } as ChatRecord
}

/** The button of a report exists only in the page that made it. */
function withReport(record: ChatRecord, shown: ChatRecord[]): ChatRecord {
  const same = shown.find(({ sid, reportBtn }) => reportBtn && sid && sid === record.sid)
  return same ? { ...record, reportBtn: same.reportBtn } : record
}

/** How a question was asked is known only in the page that asked it. Both lists have the same order. */
export function withChoices<Given extends ChatRecord | null>(records: Given[], shown: (ChatRecord | null)[]): Given[] {
  const asked = shown.filter(
    (record): record is ChatQuestionRecord => record?.origin === 'req' && 'askedWith' in record,
  )
  return records.map((record) => {
    if (record?.origin !== 'req') return record
    const place = asked.findIndex(({ message }) => message === record.message)
    if (place < 0) return record
    const { resFunctionType, askedWith, plugins, chatFileList, quote } = asked.splice(place, 1)[0]!
    const files = !record.chatFileList?.length && { chatFileList }
    return { ...record, resFunctionType, askedWith, plugins, quote, ...files }
  })
}

/** Id of the version that lies `step` beside the shown one; undefined beyond the first and the last. */
export const branchIdAt = ({ branchIndex = 0, brotherIds = [] }: ChatRecord, step: number): string | undefined =>
  brotherIds[branchIndex + step]
