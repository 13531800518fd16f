import { getDefaultStore, useAtom } from 'jotai'
import { type RefObject, useEffect, useEffectEvent } from 'react'
import { isBotMode, useAiCharacterStore } from '../../../conversationList'
import { takeTextAlong } from '../useOpenConversation'
import { chooseCapability } from './chooseCapability'
import { type CapabilityOperation, wantedCapabilityAtom } from './wishes'

/** The answered function chooses a capability; those that are asked for elsewhere are chosen as they come. */
export function useCapabilities(
  input: RefObject<HTMLTextAreaElement | null>,
  isAsked: boolean,
): (operation: CapabilityOperation) => void {
  const choose = (operation: CapabilityOperation): void => {
    const isWithCompanion = getDefaultStore().get(isBotMode) || useAiCharacterStore.getState().isAiMode
    void chooseCapability(operation, isAsked || isWithCompanion, () => takeTextAlong(input.current))
  }

  const [wanted, setWanted] = useAtom(wantedCapabilityAtom)
  const takeWish = useEffectEvent(() => {
    if (!wanted) return
    choose(wanted)
    setWanted(null)
  })
  useEffect(() => takeWish(), [wanted])
  return choose
}
