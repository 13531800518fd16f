import type { ChatListItem } from '../../shared/service/conversations'
import { taskConversations } from '../conversationList'
import { Avatar } from '../shell/ui/things/Avatar'
import { Icon } from '../shell/ui/marks/Icon'

/** Who the conversation was with. @param size of the icon that general ones have */
export function EntryIcon({ item: { id, botAvatar, personalityId }, size }: { item: ChatListItem; size?: 24 }) {
  if (personalityId) return <Avatar kind="person" size={24} name="" />
  if (botAvatar) return <Avatar kind="agent" size={24} src={botAvatar} name="" />
  return <Icon name={taskConversations.has(id) ? 'work' : 'chat'} size={size} />
}
