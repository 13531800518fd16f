import { getDefaultStore } from 'jotai'
import { answerComplete, answerLoad } from './state'
import { popups } from '../shell/popups'
import { GenerationProcess, usePptGenProcessStore } from '../slides'
import { listTexts } from './texts'

/** True, with a word to the user, while the chat page is busy. */
export function judgeAnswering(): boolean {
  const { get } = getDefaultStore()
  const isBusy =
    get(answerLoad) || !get(answerComplete) || usePptGenProcessStore.getState().process === GenerationProcess.OUTLINE
  if (isBusy) void popups.message.warning(listTexts.talkingTip)
  return isBusy
}
