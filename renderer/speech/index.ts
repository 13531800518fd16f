export { activeVcn } from './state'
export { normalizeActiveVcn } from './voices'
