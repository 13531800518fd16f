/*
 * Keeps the picture books that users save, lets their owners list, rename and remove them, and
 * shows a shared book as a web page. Books are stored by their number as text, and changes go
 * through `ownBook`, which finds the book and checks its owner. The share key is that number
 * behind `book-`, which the page route strips again.
 */
import { stories, type StoryBookRecord, type StoryPage } from '../../shared/service/agents'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { keptMap, nextNumber } from '../keeping/kept'
import { escapeHtml, page } from '../sites/layout'

interface Book extends StoryBookRecord {
  pages: StoryPage[]
  /**
   * The account's `id`, not its name; it is left out of the answers.
   */
  owner: string
}

const books = keptMap<string, Book>('picture books')

function ownBook(call: Call): Book {
  const book = books.get(call.text('bookId'))
  // A missing book has no owner to match, so it gets the same refusal as somebody else's.
  if (book?.owner !== call.requireAccount().id) throw new Refusal('没有这本绘本')
  return book
}

export const bookRoutes: Route[] = [
  answers(stories.shareKey, (call) => `book-${ownBook(call).id}`),
  answers(stories.saveBook, (call) => {
    const { id: owner } = call.requireAccount()
    const { name, url } = (call.record().storyBook ?? {}) as StoryBookRecord
    const id = nextNumber('picture book')
    const list = call.all('list') as { message: string; url: string }[]
    // The page's own fields come first so that the new `id` and `sid` win: page 0 of book 7 gets
    // `7-0` and `book-7-0`.
    const pages = list.map((one, index) => ({ ...one, id: `${id}-${index}`, sid: `book-${id}-${index}` }))
    books.set(String(id), { id, name, url, owner, pages })
    return id
  }),
  answers(stories.books, (call) => {
    const { id: account } = call.requireAccount()
    const own = [...books.values()].filter(({ owner }) => owner === account)
    // Newest first, as the map keeps the order of saving; the pages are fetched book by book.
    return own.toReversed().map(({ id, name, url }) => ({ id, name, url }))
  }),
  answers(stories.book, (call) => ownBook(call).pages),
  answers(stories.renameBook, (call) => {
    const name = call.text('name').trim()
    if (!name) throw new Refusal('请给绘本起个名字')
    ownBook(call).name = name
  }),
  answers(stories.removeBook, (call) => {
    books.delete(String(ownBook(call).id))
  }),
  {
    method: 'GET',
    path: 'storyshare',
    answer: (call) => {
      // Looked up without `ownBook`, since a reader of a shared link need not be the owner.
      const book = books.get(call.text('key').replace('book-', ''))
      if (!book) return send(call, 'text/html', page('分享已失效', '<p>请向分享者要一个新的链接。</p>'), 404)
      const pages = book.pages.map(({ message, url }) => {
        // An empty `url` leaves the picture out and keeps the text.
        const picture = url && `<img src="${escapeHtml(url)}" alt="" style="max-width: 100%; border-radius: 12px">`
        return `${picture}<p>${escapeHtml(message)}</p>`
      })
      send(call, 'text/html', page(book.name, pages.join('')))
    },
  },
]
