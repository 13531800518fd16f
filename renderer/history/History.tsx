import type { ChatListItem } from '../../shared/service/conversations'
import { NotThereYet } from '../shell/ui/NotThereYet'

interface HistoryProps {
  /** Inside the desk. */
  embedded?: boolean
  /** Without it the host opens the conversation. */
  onOpenChat?: (item: ChatListItem) => void
}

export function History(_props: HistoryProps) {
  return <NotThereYet what="全部历史" />
}
