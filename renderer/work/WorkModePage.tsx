import { NotThereYet } from '../shell/ui/NotThereYet'
import type { CatalogTab, IncomingCapability } from './capability'

interface WorkModePageProps {
  /** A skill or connector for the next task. */
  incomingCapability: IncomingCapability | null
  onCapabilityConsumed: () => void
  onOpenCatalog: (tab: CatalogTab) => void
  onConversationChanged: () => void
}

export function WorkModePage(_props: WorkModePageProps) {
  return <NotThereYet what="工作模式" instead="现在可以在左侧的“对话”中提问。" />
}
