/*
 * Gives the composer one function for choosing a capability and also carries out wishes left in
 * wantedCapabilityAtom. Both ways end in chooseCapability, so the same checks apply to them.
 */
import { getDefaultStore, useAtom } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { isBotMode, useAiCharacterStore } from '../../../conversationList'
import { chooseCapability } from './chooseCapability'
import { type CapabilityOperation, wantedCapabilityAtom } from './wishes'

/** The answered function chooses a capability; those that are asked for elsewhere are chosen as they come. */
export function useCapabilities(isAsked: boolean): (operation: CapabilityOperation) => void {
  const choose = (operation: CapabilityOperation): void => {
    // Read at the moment of choosing. With an agent or a character the conversation counts as
    // asked, so a new capability begins another one even before the first question.
    const isWithCompanion = getDefaultStore().get(isBotMode) || useAiCharacterStore.getState().isAiMode
    chooseCapability(operation, isAsked || isWithCompanion)
  }

  const [wanted, setWanted] = useAtom(wantedCapabilityAtom)
  // An effect event sees the latest isAsked, while the effect itself runs again only when the wish
  // changes.
  const takeWish = useEffectEvent(() => {
    if (!wanted) return
    choose(wanted)
    // Cleared even if chooseCapability refused, so a wish is tried once and the same one can be
    // made again later.
    setWanted(null)
  })
  useEffect(() => takeWish(), [wanted])
  return choose
}
