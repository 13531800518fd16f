/** Capabilities that are asked for outside the composer, which may not be there yet. */
import { atom, getDefaultStore } from 'jotai'

export interface CapabilityOperation {
  buttonsName: string
  /** What the user knows it by. */
  text?: string
  /** Also while an answer runs, if no new conversation is needed. */
  force?: boolean
}

/** Taken by the composer as soon as it is shown. */
export const wantedCapabilityAtom = atom<CapabilityOperation | null>(null)

/** The same wish may arrive by the page's address and as a message. */
export const isCapabilityComing = (buttonsName: string): boolean =>
  getDefaultStore().get(wantedCapabilityAtom)?.buttonsName === buttonsName
