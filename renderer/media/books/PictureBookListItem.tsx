/*
 * One row of the folder: the book's name to edit in place, a share button, and a bin that asks
 * before it deletes. Renaming and deleting both run through change, which waits for the service
 * and then has the folder load its list again. Sharing changes nothing in the list and so goes its
 * own way.
 */
import { Popconfirm } from 'antd'
import { useEffect, useRef } from 'react'
import type { StoryBookRecord } from '../../../shared/service/agents'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { BookName } from './BookName'
import { deleteStoryBook, updateStoryBook } from './booksApi'
import css from './books.module.css'
import { shareBook } from './shareBook'

interface PictureBookListItemProps {
  book: StoryBookRecord
  refreshList: () => void
}

/** The name of a saved book, with what can be done with it. */
export function PictureBookListItem({ book, refreshList }: PictureBookListItemProps) {
  // The bin gets the focus back when the question closes, and leads to the section around the row.
  const bin = useRef<HTMLButtonElement>(null)
  // The section is looked up on mount, since the ref is already empty when the cleanup runs. Focus
  // falls to the body when the focused button is removed, and only then is it moved.
  useEffect(() => {
    const view = bin.current?.closest('section')
    return () => {
      // the keyboard stays in the dialog when a book goes with its buttons
      if (document.activeElement === document.body) view?.focus()
    }
  }, [])
  // Takes a call that has already started. If it fails, the list isn't loaded again and the
  // failure text is told. Deleting passes no success text, as the reloaded list is its answer.
  const change = async (call: Promise<unknown>, failure: string, success?: string): Promise<void> => {
    try {
      await call
      if (success) void popups.message.success(success)
      refreshList()
    } catch (error) {
      tellFailure(error, failure)
    }
  }
  return (
    <div className={css.item}>
      <BookName
        name={book.name}
        onRename={(name) => void change(updateStoryBook(book.id, name), '没能修改，请重试', '修改成功')}
      />
      <IconButton icon="share" label={`分享${book.name}`} onClick={() => void shareBook(book.id)} />
      <Popconfirm
        title="你确定要删除该绘本吗"
        okText="确定"
        okButtonProps={{ danger: true }}
        cancelText="取消"
        // Tab goes on from the bin into the question
        getPopupContainer={(place) => place.parentElement!}
        onOpenChange={(isOpen) => isOpen || bin.current?.focus()}
        onConfirm={() => change(deleteStoryBook(book.id), '没能删除，请重试')}
      >
        <span>
          <IconButton ref={bin} icon="trash" label={`删除${book.name}`} onClick={() => {}} />
        </span>
      </Popconfirm>
    </div>
  )
}
