import type { ChatFileEntry, DialogTreeItem } from '../records'

export interface HistoryFiles {
  files: ChatFileEntry[]
  /** A `CHAT_TYPE`. */
  businessType: number | undefined
  taskMemory: unknown
  existChatImage: boolean
  /** Nothing was asked in the newest topic: the composer keeps what it holds. */
  isFreshTopic: boolean
}

/** The files that a conversation goes on with: those of its newest topic, else of the newest one that has some. */
export function historyFiles(trees: DialogTreeItem[]): HistoryFiles {
  const last = trees.at(-1)
  const source = trees.findLast(({ chatFileListNoReq }) => Boolean(chatFileListNoReq?.length))
  return {
    files: source?.chatFileListNoReq ?? [],
    businessType: (source ?? last)?.businessType,
    taskMemory: last?.taskMemory,
    existChatImage: last?.existChatImage === true,
    isFreshTopic: !last?.historyList.length,
  }
}
