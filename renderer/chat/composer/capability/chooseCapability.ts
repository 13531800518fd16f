import { GENERAL, openDraft, takeDraftAlong } from '../../../conversation'
import { judgeAnswering, refuseToLeave, startNewConversation } from '../../../conversationList'
import type { CapabilityOperation } from './wishes'

/**
 * Sends the next question with a capability, which begins a conversation of its own. One that has no question yet is taken
 * as it is.
 */
export function chooseCapability({ buttonsName, force }: CapabilityOperation, isAsked: boolean): void {
  const isNew = buttonsName !== GENERAL
  if ((isNew || !force) && judgeAnswering()) return
  if (isNew && (isAsked || openDraft().isSetToService)) {
    if (refuseToLeave()) return
    takeDraftAlong(() => startNewConversation())
  }
  openDraft().choose(buttonsName)
}
