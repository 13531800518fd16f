/*
 * Answers the pages' bookmark requests from one Bookmarks object that lives as long as the
 * feature. The page sends title and address; the icon comes from the tab active at that moment, or
 * stays empty.
 */
import type { Feature } from '../mainWindow/Feature'
import { answer, ownPage } from '../messages'
import { Bookmarks } from './bookmarks'

export const installBookmarks: Feature = (_window, tabs) => {
  const bookmarks = new Bookmarks()
  return [
    answer('bookmark:list', ownPage, () => bookmarks.list()),
    answer('bookmark:add', ownPage, (_request, title, url) =>
      bookmarks.add(title, url, tabs.getActiveTab()?.favicon ?? ''),
    ),
    answer('bookmark:remove', ownPage, (_request, id) => {
      bookmarks.remove(id)
      return { success: true }
    }),
    answer('bookmark:edit', ownPage, (_request, id, title, url) => {
      bookmarks.edit(id, title, url)
      return { success: true }
    }),
  ]
}
