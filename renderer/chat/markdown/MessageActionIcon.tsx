import { Icon } from '../../shell/brand/Icon'

export type MessageAction = 'copy' | 'like' | 'dislike' | 'read' | 'stop' | 'retry' | 'share'

/** The icon of an action on one message; the button around it carries the name. */
export function MessageActionIcon(_props: { action: MessageAction; active?: boolean }) {
  return <Icon name="feedback" size={18} />
}
