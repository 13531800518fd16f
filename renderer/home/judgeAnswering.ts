import { getDefaultStore } from 'jotai'
import { persistedLocale } from '../shell/texts/locale'
import { answerComplete, answerLoad } from '../shell/atoms'
import { popups } from '../shell/popups'
import { GenerationProcess, usePptGenProcessStore } from '../shell/stores'
import { localeConfig } from '../shell/texts'

/** True, with a word to the user, while the chat page is busy. */
export function judgeAnswering(): boolean {
  const { get } = getDefaultStore()
  const isBusy =
    get(answerLoad) || !get(answerComplete) || usePptGenProcessStore.getState().process === GenerationProcess.OUTLINE
  if (isBusy) void popups.message.warning(localeConfig[persistedLocale].talkingTip)
  return isBusy
}
