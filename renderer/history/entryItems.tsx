import type { MenuProps } from 'antd'
import type { ChatListItem } from '../../shared/service/conversations'
import { Icon } from '../shell/ui/marks/Icon'

/** What can be done with a conversation of a list. */
export const entryItems = ({ botId, personalityId }: ChatListItem): MenuProps['items'] => [
  // these have the name of the agent or the character
  ...(botId || personalityId ? [] : [{ key: 'rename', label: '重命名', icon: <Icon name="edit" size={16} /> }]),
  { key: 'delete', label: '删除', danger: true, icon: <Icon name="trash" size={16} /> },
]
