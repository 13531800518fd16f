import { type ChatAnswerRecord, type ChatQuestionRecord, firstText } from '../../../conversation'
import { getHistoryTree, shareQa } from '../../../conversationList'
import { copyFormats } from '../../../markdown'
import { configuration } from '../../../shell/configuration'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'

const FAILED = '分享链接获取失败，请稍后重试'

/** `getHistoryTree`: the topic in which an answer stands. */
const BY_ANSWER = 2

/** What was asked on this page has no id of the service until its conversation is loaded again. */
async function questionId({ id }: ChatQuestionRecord, { sid }: ChatAnswerRecord): Promise<string> {
  if (id && !id.includes('temp')) return id
  const { historyList = [] } = (await getHistoryTree({ type: BY_ANSWER, id: firstText(sid) })) ?? {}
  const place = historyList.findIndex((record) => record.sid === sid)
  const found = firstText(historyList[place - 1]?.id)
  if (!found) throw new Error('The question is not in the history')
  return found
}

/** Puts a link to older questions and their answers on the clipboard. False: it didn't work, and can be tried again. */
export async function shareOlder(
  rounds: readonly { question: ChatQuestionRecord; answer: ChatAnswerRecord }[],
): Promise<boolean> {
  try {
    const reqList = await Promise.all(rounds.map(({ question, answer }) => questionId(question, answer)))
    const { code } = (await shareQa(reqList)) ?? {}
    const address = `${configuration.serviceOrigin}/share?key=${encodeURIComponent(firstText(code))}`
    const text = `分享我和BranticOndrel大模型的对话，点击链接查看：${address}`
    if (!code || !copyFormats({ 'text/plain': text })) throw new Error('There is no link to copy')
    void popups.message.success('分享链接复制成功')
    return true
  } catch (error) {
    tellFailure(error, FAILED)
    return false
  }
}
