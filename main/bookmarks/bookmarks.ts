/*
 * Keeps the bookmarks as one list under a single key of a JSON file in the user data folder. Every
 * change reads the list through soundRecords, builds a new array and writes it back whole.
 */
import { join } from 'node:path'
import { app } from 'electron'
import type { Bookmark } from '../../shared/channels/tabs'
import { JsonStore } from '../store/jsonStore'
import { soundRecords } from '../../shared/soundRecords'

/** Saved addresses in the order in which they were added. */
export class Bookmarks {
  private readonly store = new JsonStore(join(app.getPath('userData'), 'bookmarks.json'))

  list(): Bookmark[] {
    return soundRecords<Bookmark>(this.store.get('bookmarks'), { id: 'string', title: 'string', url: 'string' })
  }

  add(title: string, url: string, favicon: string): Bookmark {
    const createdAt = Date.now()
    const bookmark = { id: String(createdAt), title, url, createdAt, favicon }
    this.store.set('bookmarks', [...this.list(), bookmark])
    return bookmark
  }

  remove(id: string): void {
    this.store.set(
      'bookmarks',
      this.list().filter((bookmark) => bookmark.id !== id),
    )
  }

  /**
   * An unknown id changes no entry, though the list is still written. The id, the creation time
   * and the favicon survive an edit.
   */
  edit(id: string, title: string, url: string): void {
    this.store.set(
      'bookmarks',
      this.list().map((bookmark) => (bookmark.id === id ? { ...bookmark, title, url } : bookmark)),
    )
  }
}
