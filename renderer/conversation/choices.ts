import { atom, getDefaultStore } from 'jotai'
import { onConversationChange } from '../conversationList'
import { persistedAtom } from '../shell/state/persistedAtom'

/** The capability that sends the next question, "task_helper" in work mode. */
export const buttonsInfo = atom({ buttonsName: '', buttonsType: 0 })
onConversationChange(({ nextQuestion }) => {
  if (nextQuestion) getDefaultStore().set(buttonsInfo, nextQuestion)
})

/** Older versions stored a boolean here; the desk corrects it when it starts. */
export const chatWithDeepThinkAtom = persistedAtom<'auto' | 'deep_think' | 'fast_think'>(
  'chatWithDeepThinkAtom',
  'auto',
)
/** Deep thinking for the next question only. */
export const isDeepThinkTemporaryAtom = atom(false)
export const chatWithSearchAtom = persistedAtom('chatWithSearchAtom', true)
export const isRecommendQAtom = persistedAtom('isRecommendQAtom', true)
export const answerModeAtom = atom(false)
