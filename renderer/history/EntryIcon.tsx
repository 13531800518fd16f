import type { ChatListItem } from '../../shared/service/conversations'
import { Avatar } from '../shell/ui/things/Avatar'
import { Icon } from '../shell/ui/marks/Icon'

/** Who the conversation was with. @param size of the icon that general ones have */
export function EntryIcon({ item: { botAvatar, personalityId }, size }: { item: ChatListItem; size?: 24 }) {
  if (personalityId) return <Avatar kind="person" size={24} name="" />
  return botAvatar ? <Avatar kind="agent" size={24} src={botAvatar} name="" /> : <Icon name="chat" size={size} />
}
