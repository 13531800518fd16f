import { throttle } from 'lodash-es'
import { branchIdAt, detectText, mergeChatList, normalizeNewHistoryLists, type ChatRecord } from '../../conversation'
import { getHistoryTree } from '../../conversationList'
import { suspendAutoScroll } from '../../markdown'
import { tellFailure } from '../../shell/tellFailure'
import type { ChatPage } from '../ChatPage'

/** Milliseconds in which further clicks count as the same one. */
const PAUSE = 500

/** Shows another version of a question or an answer: -1 the one before, 1 the next, 0 the same again. */
export const checkoutBranch = throttle(showBranch, PAUSE, { trailing: false })

async function showBranch(page: ChatPage, record: ChatRecord, step: number): Promise<void> {
  const id = branchIdAt(record, step)
  const { session, loads } = page
  if (id === undefined || record.treeId === undefined) return
  try {
    const branch = await getHistoryTree({ type: 0, id })
    if (!branch || loads !== page.loads) return
    suspendAutoScroll(PAUSE)
    const merged = mergeChatList(session.state, normalizeNewHistoryLists([branch]), record.treeId)
    if (!merged) return
    session.update({ mergedList: merged.mergedList, trees: merged.trees })
    void addLanguage(page)
  } catch (error) {
    tellFailure(error, '没能打开这个版本，请重试')
  }
}

/** The voice that reads an answer aloud speaks its language. */
async function addLanguage({ session }: ChatPage): Promise<void> {
  const [answer] = session.state.mergedList
  if (answer?.origin !== 'resp' || !answer.sid || !answer.message || answer.tts) return
  try {
    const tts = (await detectText(answer.message))?.language
    session.update(({ mergedList }) => ({
      mergedList: mergedList.map((record) => (record === answer ? { ...answer, tts } : record)),
    }))
  } catch (error) {
    console.warn('detectText error in checkoutBranch', error)
  }
}
