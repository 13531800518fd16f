import { useAtomValue } from 'jotai'
import { useDeferredValue } from 'react'
import { isBotMode, useAiCharacterStore } from '../../conversationList'
import { specialPageTypeAtom } from './state'

export function useIsWithCompanion(): boolean {
  const isWithAgent = useAtomValue(isBotMode)
  return useAiCharacterStore(({ isAiMode }) => isAiMode) || isWithAgent
}

/** Neither an agent nor a capability was chosen: anything can be asked. */
export function useIsGeneral(): boolean {
  const isWithCompanion = useIsWithCompanion()
  return useAtomValue(specialPageTypeAtom) === 'adPage' && !isWithCompanion
}

/** False while the page is drawn for the first time: the composer doesn't wait for what stands below it. */
export const useIsDue = (): boolean => useDeferredValue(true, false)
