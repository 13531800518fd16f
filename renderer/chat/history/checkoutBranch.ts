import { throttle } from 'lodash-es'
import { branchIdAt, detectText, normalizeNewHistoryLists, showStored, type ChatRecord } from '../../conversation'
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
  const { loads } = page
  const { chatId } = page.session.state
  if (id === undefined || record.treeId === undefined) return
  try {
    const branch = await getHistoryTree({ type: 0, id })
    if (!branch || chatId !== page.session.state.chatId) return
    // what was loaded meanwhile may be older than this choice
    if (loads !== page.loads) {
      await page.reload()
      return
    }
    suspendAutoScroll(PAUSE)
    showStored(page.session, normalizeNewHistoryLists([branch]), record.treeId)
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
