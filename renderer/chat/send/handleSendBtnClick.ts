/*
 * Lets a question through only on the verdict "ask", then starts it and clears the quote, without
 * waiting for the request.
 */
import { getDefaultStore } from 'jotai'
import type { SendQuestion } from '../composer'
import { curDialogRound } from '../../conversation'
import { popups } from '../../shell/popups'
import { useQuoteStore } from '../../markdown'
import { askQuestion } from './askQuestion'
import type { ChatPage } from './ChatPage'
import { getHistory } from './getHistory'
import { judgeQuestion } from './judgeQuestion'
import { composerTexts } from '../composer/texts'

/** Checks a question and asks it. False: refused; whoever has the text keeps it. */
export async function handleSendBtnClick(
  page: ChatPage,
  ...[given, onSent, functionType]: Parameters<SendQuestion>
): Promise<boolean> {
  // An empty given text also falls back to the input.
  const text = given || page.input?.value || ''
  const verdict = judgeQuestion(page.session.state, text)
  // Even after a successful reload the result is false: the user sends again.
  if (verdict === 'reload' && (await getHistory(page))) void popups.message.info('历史对话已恢复，请重新发送')
  if (verdict === 'empty') void popups.message.info(composerTexts.enterContent)
  if (verdict !== 'ask') return false

  const { quoteContent: quote, setQuoteContent } = useQuoteStore.getState()
  // The quote was read into a constant above, so clearing the store next doesn't lose it.
  void askQuestion(page, { text, quote, functionType, onSent })
  setQuoteContent('')
  getDefaultStore().set(curDialogRound, (round) => round + 1)
  return true
}
