/** Some agents work on the files of a topic. These belong to it before the question about them goes. */
import type { ChatRecord, Question } from '../../conversation'
import { CHAT_TYPE } from '../../../shared/files'
import { stayHere } from '../../conversationList'
import { batchBindFile, deleteHistoryFile } from '../../uploads'
import type { ChatPage } from '../ChatPage'
import { drawHistoryLine } from '../newTopic'

/**
 * A channel that isn't listed gives undefined, and bindAgentFiles then leaves its files alone.
 */
const kinds: Readonly<Record<string, CHAT_TYPE>> = {
  contract: CHAT_TYPE.Contract,
  research: CHAT_TYPE.Research,
  dataAnalysis: CHAT_TYPE.DataAnalysis,
  docBot: CHAT_TYPE.DocBot,
}

/**
 * Files without an id drop out, because flatMap flattens the empty array to nothing.
 */
const idsOf = (files: Question['files'] = []) => files.flatMap(({ fileId }) => fileId ?? [])

/** Newest first, up to the last divider. */
function topicOf(records: readonly ChatRecord[]): ChatRecord[] {
  // Records run from new to old, so the first divider found is the latest. A divider at index 0
  // gives an empty topic, and without one the whole list counts.
  const divider = records.findIndex(({ needDraw }) => needDraw)
  return records.slice(0, divider < 0 ? undefined : divider)
}

/** Whether the agent has something to work on. */
export const hasFiles = (records: readonly ChatRecord[], { files = [] }: Question): boolean =>
  files.length > 0 || topicOf(records).some((record) => record.origin === 'req' && record.chatFileList?.length)

export async function bindAgentFiles(page: ChatPage, { agent, files }: Question): Promise<void> {
  const businessType = kinds[agent?.channel ?? '']
  const fileIds = idsOf(files)
  const { chatId, mergedList } = page.session.state
  if (businessType === undefined || fileIds.length === 0) return
  // Taken before the first wait, so that it can tell afterwards whether the user has moved on.
  const isStillHere = stayHere()
  if (businessType === CHAT_TYPE.DocBot) {
    // For this kind the files of the earlier questions in the topic are deleted before the line is
    // drawn, and nothing is bound here.
    const former = topicOf(mergedList).flatMap((record) => (record.origin === 'req' ? idsOf(record.chatFileList) : []))
    if (former.length > 0) await deleteHistoryFile({ chatId, fileIds: former, businessType })
    if (isStillHere()) await drawHistoryLine(page)
    return
  }
  // The line comes before the binding, and the new files are bound only once it is drawn.
  await drawHistoryLine(page)
  await batchBindFile({ chatId, fileIds, businessType })
}
