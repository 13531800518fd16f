import type { ChatListItem } from '../../shared/service/conversations'
import { listedName } from '../conversationList'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import { randomString } from '../shell/utilities'

/** Shows the conversation on the desk of the active tab. False: it didn't, and the user has been told. */
export async function openFromTab(item: ChatListItem): Promise<boolean> {
  try {
    const result = await ask('open:conversation', {
      ...item,
      // the tab takes it as its own
      title: listedName(item),
      uid: randomString(10),
      __originRoute: 'history',
    })
    if (!result.success) throw new Error(result.error)
    return true
  } catch (error) {
    console.error('打开对话失败:', error)
    void popups.message.error('打开对话失败')
    return false
  }
}
