import { NotThereYet } from '../shell/ui/NotThereYet'
import type { Capability, CatalogOptions } from './capability'

interface SkillConnectorCatalogProps extends CatalogOptions {
  onClose: () => void
  onUse: (capability: Capability) => void
}

export function SkillConnectorCatalog(_props: SkillConnectorCatalogProps) {
  return <NotThereYet what="技能与连接器" />
}
