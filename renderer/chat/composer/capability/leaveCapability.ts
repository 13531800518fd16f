import { isLasting, openDraft, takeDraftAlong } from '../../../conversation'
import { judgeAnswering, startNewConversation } from '../../../conversationList'

/**
 * The next question is a plain one.
 * @param isAsked the conversation has questions: the service goes on with some capabilities in it, whatever is asked
 */
export function leaveCapability(isAsked: boolean): void {
  const draft = openDraft()
  if (draft.isSetToService || (isAsked && isLasting(draft.now.capability.buttonsName))) {
    if (judgeAnswering()) return
    takeDraftAlong(() => startNewConversation())
  }
  openDraft().choose('')
}
