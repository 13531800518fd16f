import { getDefaultStore } from 'jotai'
import { type ChatState, curDialogRound, isBusy, type Question, type RefusalRule } from '../conversation'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'
import { composerTexts } from './composer/texts'
import { getHistory } from './history/getHistory'
import { hasFiles } from './request/agentFiles'

/** Checks a question and asks it. False: refused; whoever has the text keeps it. */
export async function handleSendBtnClick(page: ChatPage, question: Question): Promise<boolean> {
  const { writingEditor } = page.desk.places ?? {}
  if (writingEditor && (await writingEditor(question, page))) return true
  const verdict = judgeQuestion(page.session.state, question)
  if (verdict === 'reload' && (await getHistory(page))) void popups.message.info('历史对话已恢复，请重新发送')
  if (verdict === 'empty') void popups.message.info(composerTexts.enterContent)
  if (verdict !== 'ask') return false
  const rules = [refuseIncomplete, ...(page.desk.places?.refusals ?? [])]
  const refusal = rules.map((rule) => rule(question, page.session.state)).find(Boolean)
  if (refusal) {
    void popups.message.info(refusal)
    return false
  }

  page.ask(question)
  getDefaultStore().set(curDialogRound, (round) => round + 1)
  return true
}

/** What some agents need before they can be asked. */
const refuseIncomplete: RefusalRule = (question, { mergedList }) => {
  const { agent, text, pictures } = question
  if (agent?.channel === 'hiDream_pic' && !(text.trim() && pictures?.fileUrl)) return composerTexts.hidreamEnterContent
  if (agent?.channel === 'dataAnalysis' && !hasFiles(mergedList, question)) return '请先上传文档后再开始对话'
  return undefined
}

/** "wait": the user sees why. "reload": the conversation has to be there first. */
export type Verdict = 'ask' | 'wait' | 'reload' | 'empty'

/** Whether a question may be asked now. */
export function judgeQuestion(state: ChatState, question: Question): Verdict {
  const { text, pictures, files = [], agent } = question
  const { history, enabled } = state
  if (history.loading) return 'wait'
  if (history.failed) return 'reload'
  if (isBusy(state) || !enabled) return 'wait'
  const isFilled = text.trim() || pictures?.fileUrl || (agent?.channel === 'contract' && files.length > 0)
  return isFilled ? 'ask' : 'empty'
}
