import type { ChatListItem } from '../../shared/service/conversations'
import { listedName } from '../conversationList'
import { hasOpened } from '../shell/hasOpened'
import { ask } from '../shell/host'
import { randomString } from '../shell/utilities'

/** Shows the conversation on the desk of the active tab. False: it didn't, and the user has been told. */
export function openFromTab(item: ChatListItem): Promise<boolean> {
  const request = ask('open:conversation', {
    ...item,
    // the tab takes it as its own
    title: listedName(item),
    uid: randomString(10),
    __originRoute: 'history',
  })
  return hasOpened(request, '打开对话失败')
}
