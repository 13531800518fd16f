export { SkillConnectorCatalog } from './SkillConnectorCatalog'
export { WorkModePage } from './WorkModePage'
export type { Capability, CatalogOptions, IncomingCapability } from './capability'
