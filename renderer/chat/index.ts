export type { ChatWindowProps } from './chatWindowProps'
export { isCapabilityComing, wantedCapabilityAtom, type CapabilityOperation } from './composer/capability/wishes'
export { contentInfoOne, newPromptAtom, questionAtom } from './composer/state'
export type { ChatPlaces, TakeQuestion } from './places'
