/*
 * Loads the saved books and shows them as a list, or a notice while there is nothing to list.
 * Opening a book is left to the caller, while a change made in an item comes back as a reload
 * through retry.
 */
import { useRef } from 'react'
import type { StoryBookRecord } from '../../../shared/service/agents'
import { Icon } from '../../shell/ui/marks/Icon'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { Picture } from '../../shell/ui/things/Picture'
import { useLoaded } from '../../shell/useLoaded'
import { listStoryBooks } from './booksApi'
import css from './books.module.css'
import { PictureBookListItem } from './PictureBookListItem'

/** All saved books. */
export function BookFolder({ onOpen }: { onOpen: (book: StoryBookRecord) => void }) {
  // The last list that came. If the first answer has none, this empty array is used, so the notice
  // for an empty folder appears instead of loading rows without end.
  const known = useRef<StoryBookRecord[]>([])
  // without a list in the answer the folder stays as it is
  const load = async () => (known.current = (await listStoryBooks()) ?? known.current)
  const { value: books, isFailed, retry } = useLoaded(load)
  // A failure replaces the view only while there is no list to show.
  if (isFailed && !books)
    return <StateNotice kind="failed" title="没能加载绘本" action={{ label: '重试', onClick: retry }} />
  if (!books) return <LoadingRows count={4} />
  if (books.length === 0)
    return <StateNotice kind="empty" title="还没有绘本" advice="在绘本对话里选几页，收藏后就在这里" />
  return (
    <ul className={css.folder}>
      {books.map((book) => (
        <li key={book.id}>
          <button type="button" aria-label={`打开${book.name}`} onClick={() => onOpen(book)}>
            {book.url ? <Picture src={book.url} /> : <Icon name="book" size={32} />}
          </button>
          <PictureBookListItem book={book} refreshList={retry} />
        </li>
      ))}
    </ul>
  )
}
