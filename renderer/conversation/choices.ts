import { atom } from 'jotai'
import { persistedAtom } from '../shell/state/persistedAtom'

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
