import { getDefaultStore } from 'jotai'
import { type ChatState, curDialogRound, isBusy, type Question } from '../conversation'
import { useQuoteStore } from '../markdown'
import { popups } from '../shell/popups'
import { botChoosedFileInfo } from '../uploads'
import type { ChatPage } from './ChatPage'
import { composerTexts } from './composer/texts'
import { getHistory } from './history/getHistory'

/** Checks a question and asks it. False: refused; whoever has the text keeps it. */
export async function handleSendBtnClick(page: ChatPage, question: Question): Promise<boolean> {
  const { writingEditor, slideGenerator } = page.desk.places ?? {}
  if (writingEditor && (await writingEditor(question, page))) return true
  const verdict = judgeQuestion(page.session.state, question)
  if (verdict === 'reload' && (await getHistory(page))) void popups.message.info('历史对话已恢复，请重新发送')
  if (verdict === 'empty') void popups.message.info(composerTexts.enterContent)
  if (verdict !== 'ask') return false

  if (slideGenerator && (await slideGenerator(question, page))) return true
  // another one may have been accepted meanwhile
  if (judgeQuestion(page.session.state, question) !== 'ask') return false
  page.ask(question)
  // it went with this question
  useQuoteStore.getState().setQuoteContent('')
  const { set } = getDefaultStore()
  set(botChoosedFileInfo, null)
  set(curDialogRound, (round) => round + 1)
  return true
}

/** "wait": the user sees why. "reload": the conversation has to be there first. */
export type Verdict = 'ask' | 'wait' | 'reload' | 'empty'

/** Whether a question may be asked now. */
export function judgeQuestion(state: ChatState, { text, pictures }: Pick<Question, 'text' | 'pictures'>): Verdict {
  const { history, enabled } = state
  if (history.loading) return 'wait'
  if (history.failed) return 'reload'
  if (isBusy(state) || !enabled) return 'wait'
  return text.trim() || pictures?.fileUrl ? 'ask' : 'empty'
}
