export { SkillConnectorCatalog } from './SkillConnectorCatalog'
export { WorkModePage } from './WorkModePage'
export { draftOf as taskDraftOf } from './draft/drafts'
export type { Capability, CatalogOptions, IncomingCapability } from './capability'
