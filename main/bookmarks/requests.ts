import { answer, ownPage } from '../messages'
import type { BrowserManager } from '../tabs/BrowserManager'

export const setupBookmarkHandlers = (manager: BrowserManager): Array<() => void> => [
  answer('bookmark:list', ownPage, () => manager.bookmarks.list()),
  answer('bookmark:add', ownPage, (_request, title, url) =>
    manager.bookmarks.add(title, url, manager.getActiveTab()?.favicon ?? ''),
  ),
  answer('bookmark:remove', ownPage, (_request, id) => {
    manager.bookmarks.remove(id)
    return { success: true }
  }),
  answer('bookmark:edit', ownPage, (_request, id, title, url) => {
    manager.bookmarks.edit(id, title, url)
    return { success: true }
  }),
]
