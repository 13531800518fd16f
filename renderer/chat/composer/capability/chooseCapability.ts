import { getDefaultStore } from 'jotai'
import { GENERAL, openDraft, takeDraftAlong } from '../../../conversation'
import { judgeAnswering, startNewConversation } from '../../../conversationList'
import { isCancelled } from '../../../shell/api'
import { eventBus } from '../../../shell/eventBus'
import { findUploadConversation } from '../../../uploads'
import { type CapabilityOperation, comingCapabilityAtom } from './wishes'

const { get, set } = getDefaultStore()

/**
 * Sends the next question with a capability, which begins a conversation of its own. One that has no question yet is taken
 * as it is. One choice at a time.
 */
export async function chooseCapability({ buttonsName, force }: CapabilityOperation, isAsked: boolean): Promise<void> {
  if (get(comingCapabilityAtom) || (!force && judgeAnswering())) return
  set(comingCapabilityAtom, { buttonsName })
  try {
    eventBus.emit('creationCloseAll')
    if (buttonsName !== GENERAL) {
      if (judgeAnswering()) return
      if (isAsked) takeDraftAlong(() => startNewConversation())
      await findUploadConversation()
    }
    openDraft().choose(buttonsName)
  } catch (error) {
    // the user went elsewhere meanwhile, or has been told already
    if (!isCancelled(error)) console.warn('The capability was not chosen', error)
  } finally {
    set(comingCapabilityAtom, null)
  }
}
