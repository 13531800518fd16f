export type { ChatWindowProps } from './chatWindowProps'
export { contentInfoOne, newPromptAtom } from './composer/state'
export type { ChatPlaces, TakeQuestion } from './places'
