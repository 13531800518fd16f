export { activeVcn } from './state'
export type { Speaker } from './speaker'
export { normalizeActiveVcn } from './voices'
