import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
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

/** False until the composer has the focus: it doesn't wait for what stands below it. */
export function useIsDue(): boolean {
  const [isDue, setDue] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setDue(true))
    return () => clearTimeout(timer)
  }, [])
  return isDue
}
