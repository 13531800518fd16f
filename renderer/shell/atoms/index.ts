/**
 * State that components of one page share; every window has its own. Components use jotai's hooks, other code
 * `getDefaultStore().get(atom)`. A new atom goes into the file of its group.
 */
export * from './account'
export * from './attachments'
export * from './composer'
export * from './conversation'
export * from './generation'
export * from './memory'
export * from './plugins'
export * from './speech'
