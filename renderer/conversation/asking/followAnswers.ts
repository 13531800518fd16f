import { type AnswerSource, currentChatId, reportAnswer } from '../../conversationList'
import { getDefaultStore } from 'jotai'
import type { ChatSession } from '../ChatSession'
import { goesOnAlone } from '../legacy'
import { isChatAnswerLoading, useChatStreamPhaseStore } from '../stream'

/** Tells the rest of the application whether this conversation is being answered, until the returned function is called. */
export function followAnswers(session: ChatSession, source: AnswerSource): () => void {
  const report = (): void => {
    const { answerLoading, answerComplete, legacy, live } = session.state
    const { chatId, protocol, phase } = useChatStreamPhaseStore.getState()
    const isLostByLeaving =
      !goesOnAlone(legacy) &&
      isChatAnswerLoading({
        answerLoading,
        answerCompleted: answerComplete,
        currentChatId: String(getDefaultStore().get(currentChatId)),
        runtimeChatId: chatId,
        protocol,
        phase,
      })
    // a question whose answer hasn't shown its protocol; until it has gone, the phase is that of an answer before it
    const isUndecided = live !== null && (isLostByLeaving || chatId !== session.state.chatId)
    const canBeLeft = isUndecided ? 'soon' : !isLostByLeaving
    reportAnswer(source, { loading: answerLoading, complete: answerComplete, canBeLeft })
  }
  report()
  const ends = [session.subscribe(report), useChatStreamPhaseStore.subscribe(report)]
  return () => {
    for (const end of ends) end()
    reportAnswer(source, { loading: false, complete: true })
  }
}
