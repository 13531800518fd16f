import { persistedAtom } from '../shell/state/persistedAtom'

/** Older versions stored a boolean here; the desk corrects it when it starts. */
export const chatWithDeepThinkAtom = persistedAtom<'auto' | 'deep_think' | 'fast_think'>(
  'chatWithDeepThinkAtom',
  'auto',
)
export const chatWithSearchAtom = persistedAtom('chatWithSearchAtom', true)
export const isRecommendQAtom = persistedAtom('isRecommendQAtom', true)
