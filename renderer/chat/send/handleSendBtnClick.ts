import { getDefaultStore } from 'jotai'
import type { SendQuestion } from '../../composer'
import { curDialogRound } from '../../shell/atoms'
import { popups } from '../../shell/popups'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { useQuoteStore } from '../markdown'
import { askQuestion } from './askQuestion'
import type { ChatPage } from './ChatPage'
import { getHistory } from './getHistory'

/** Checks a question and asks it. False: refused; whoever has the text keeps it. */
export async function handleSendBtnClick(
  page: ChatPage,
  ...[given, onSent, functionType]: Parameters<SendQuestion>
): Promise<boolean> {
  const { history, enabled, answerComplete, pending } = page.session.state
  if (history.loading) return false
  if (history.failed) {
    if (await getHistory(page)) void popups.message.info('历史对话已恢复，请重新发送')
    return false
  }
  if (pending || !answerComplete || !enabled) return false
  const text = given || page.input?.value || ''
  if (!text.trim()) {
    void popups.message.info(localeConfig[persistedLocale].enterContent)
    return false
  }
  const quote = useQuoteStore.getState().quoteContent
  useQuoteStore.getState().setQuoteContent('')
  getDefaultStore().set(curDialogRound, (round) => round + 1)
  void askQuestion(page, { text, quote, functionType, onSent })
  return true
}
