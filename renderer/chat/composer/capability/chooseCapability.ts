import { getDefaultStore } from 'jotai'
import { buttonsInfo } from '../../../conversation'
import { judgeAnswering, startNewConversation } from '../../../conversationList'
import { isCancelled } from '../../../shell/api'
import { eventBus } from '../../../shell/eventBus'
import { askPptTemplateType } from '../../../slides'
import { findUploadConversation } from '../../../uploads'
import { inputBlurAtom } from '../state'
import { useVedrixPromptDataStore } from '../stores'
import { codeOf, GENERAL, labelOf } from './capabilities'
import { type CapabilityOperation, comingCapabilityAtom } from './wishes'

const { get, set } = getDefaultStore()

/**
 * Sends the next question with a capability, which begins a conversation of its own. One that has no question yet is taken
 * with its files. One choice at a time.
 * @param takeTextAlong called before the open conversation is left
 */
export async function chooseCapability(
  operation: CapabilityOperation,
  isAsked: boolean,
  takeTextAlong: () => void,
): Promise<void> {
  const { buttonsName, force } = operation
  useVedrixPromptDataStore.getState().setVedrixPromptData('')
  if (get(comingCapabilityAtom) || (!force && judgeAnswering())) return
  set(comingCapabilityAtom, operation)
  window.forbidSetButtonsKeys = true
  try {
    eventBus.emit('creationCloseAll')
    eventBus.emit('closeDetial')
    if (buttonsName !== GENERAL) {
      if (judgeAnswering()) return
      if (isAsked) {
        takeTextAlong()
        startNewConversation()
      }
      await findUploadConversation()
    }
    set(askPptTemplateType, 0)
    set(buttonsInfo, { buttonsName, buttonsType: codeOf(buttonsName) })
    eventBus.emit('changeFunctionBtnSelectionObj', { funcType: labelOf(buttonsName) })
    set(inputBlurAtom, true)
    eventBus.emit('restoreTabInputTemplate', buttonsName)
  } catch (error) {
    // the user went elsewhere meanwhile, or has been told already
    if (!isCancelled(error)) console.warn('The capability was not chosen', error)
  } finally {
    window.forbidSetButtonsKeys = false
    set(comingCapabilityAtom, null)
  }
}
