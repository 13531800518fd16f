import { getDefaultStore } from 'jotai'
import { curDialogRound, gatherSettings, type Question, refusalOf } from '../conversation'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'
import { getHistory } from './history/getHistory'
import { refusalsWith } from './refusals'

/** Checks a question and asks it. False: refused; whoever has the text keeps it. */
export async function handleSendBtnClick(page: ChatPage, question: Question): Promise<boolean> {
  const { writingEditor, refusals } = page.desk.places ?? {}
  if (writingEditor && (await writingEditor(question, page))) return true
  const { loading, failed } = page.session.state.history
  if (failed && !loading) {
    // the conversation has to be there first
    if (await getHistory(page)) void popups.message.info('历史对话已恢复，请重新发送')
    return false
  }
  if (!page.session.state.enabled && !question.again) return handOn(page, question)
  const refusal = refusalOf(refusalsWith(refusals), question, page.session.state)
  if (refusal) void popups.message.info(refusal)
  if (refusal !== undefined) return false

  page.ask(question)
  getDefaultStore().set(curDialogRound, (round) => round + 1)
  return true
}

/** The conversation takes no more questions: this one is asked in a new one. What stands in the composer stays there. */
const handOn = (page: ChatPage, question: Question): boolean =>
  page.desk.createNewDialog(question.text, async (next) => {
    const plugins = question.plugins && { ...question.plugins, enabled: '' }
    const asked = { ...question, ...gatherSettings(), plugins, giveBack: undefined }
    if (!(await handleSendBtnClick(next, asked))) next.returnToComposer(question.text)
  })
