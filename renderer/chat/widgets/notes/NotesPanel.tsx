import { Button, Modal } from 'antd'
import { watchSight } from '../../../shell/utilities/watchSight'
import { debounce } from 'lodash-es'
import { memo, useEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { Id } from '../../../../shared/service/endpoint'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { Row, RowList } from '../../../shell/ui/rows/Row'
import { SearchField } from '../../../shell/ui/page/SearchField'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import { type Note, Notebook } from './Notebook'
import { NoteEditor } from './NoteEditor'
import css from './notes.module.css'
import { unsavedNotes } from './unsavedNotes'
import { useFocusReturn } from '../../../shell/ui/floating/useFocusReturn'

/** The user's notes: searched and read on the left, written on the right. */
export function NotesPanel({ onClose }: { onClose: () => void }) {
  useFocusReturn()
  const [book] = useState(() => new Notebook())
  const selected = useStore(book.store, (state) => state.selected)
  const isListed = useStore(book.store, ({ notes, found }) =>
    [...notes, ...(found ?? [])].some(({ id }) => id === selected),
  )
  useEffect(() => {
    const end = book.follow()
    void book.loadMore()
    const save = (): void => void book.saveAll()
    // the user goes elsewhere, or the page is loaded again
    window.addEventListener('blur', save)
    window.addEventListener('pagehide', save)
    return () => {
      window.removeEventListener('blur', save)
      window.removeEventListener('pagehide', save)
      save()
      end()
    }
  }, [book])
  return (
    <Modal
      open
      centered
      width={920}
      footer={null}
      title="识别笔记"
      onCancel={onClose}
      styles={{ body: { padding: 0 } }}
    >
      <div className={css.notes}>
        <NoteList book={book} />
        {selected !== null && isListed ? (
          <NoteEditor key={selected} book={book} id={selected} />
        ) : (
          <div className={css.editor} />
        )}
      </div>
    </Modal>
  )
}

function NoteList({ book }: { book: Notebook }) {
  const list = useRef<HTMLDivElement>(null)
  const edits = useStore(unsavedNotes.edits)
  const { notes, found, selected, isLoading, hasMore, hasFailed } = useStore(book.store)
  const [keyword, setKeyword] = useState('')
  const search = useMemo(() => debounce((text: string) => void book.search(text), 500), [book])
  const shown = found ?? notes

  const handleSearch = (text: string): void => {
    setKeyword(text)
    search(text)
  }
  const create = async (): Promise<void> => {
    if (!(await book.create())) return
    setKeyword('')
    list.current?.scrollTo({ top: 0 })
  }
  const [remove] = useState(() => async (id: Id) => {
    await book.remove(id)
    // its row had the focus
    if (document.activeElement === document.body)
      list.current?.querySelector<HTMLElement>('button[aria-current]')?.focus()
  })
  const retry = (): void => void (keyword ? book.search(keyword) : book.loadMore())
  return (
    <div className={css.left}>
      <SearchField
        className={css.search}
        label="搜索已保存文档"
        value={keyword}
        onChange={(text) => handleSearch(text.slice(0, 20))}
        onLeave={() => list.current?.querySelector('button')?.focus()}
      />
      <Button onClick={() => void create()}>手动新建</Button>
      <div ref={list} className={css.list}>
        <RowList label="笔记">
          {shown.map((note) => (
            <NoteRow
              key={note.id}
              book={book}
              note={note}
              typed={edits[note.id]}
              isSelected={note.id === selected}
              onRemove={remove}
            />
          ))}
        </RowList>
        {hasFailed && <StateNotice kind="failed" title="没能加载" action={{ label: '重试', onClick: retry }} />}
        {isLoading && !found && <LoadingRows count={notes.length > 0 ? 2 : 6} />}
        {!isLoading && !hasFailed && shown.length === 0 && (found || !hasMore) && (
          <p className={css.empty}>{found ? '没有找到笔记' : '识别的文字和手写的笔记会在这里'}</p>
        )}
        {!found && hasMore && !isLoading && !hasFailed && (
          <End key={notes.length} onSeen={() => void book.loadMore()} />
        )}
      </div>
    </div>
  )
}

interface NoteRowProps {
  book: Notebook
  note: Note
  /** What isn't stored yet. */
  typed?: Partial<Note>
  isSelected: boolean
  onRemove: (id: Id) => Promise<void>
}

/** Typing in one note draws only its own row again. */
const NoteRow = memo(function NoteRow({ book, note, typed, isSelected, onRemove }: NoteRowProps) {
  const { id, title, description, date } = { ...note, ...typed }
  return (
    <Row
      title={title || '标题'}
      note={<span className={css.summary}>{description || '摘要'}</span>}
      end={date}
      selected={isSelected}
      onOpen={() => book.select(id)}
      actions={<IconButton icon="trash" label="删除" onClick={() => void onRemove(id)} />}
    />
  )
})

/** Tells once that the reader has come to it. */
function End({ onSeen }: { onSeen: () => void }) {
  const end = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!end.current) return
    return watchSight(end.current, ({ isIntersecting }) => isIntersecting && onSeen())
    // eslint-disable-next-line react/exhaustive-deps -- a new one is drawn after each page
  }, [])
  return <div ref={end} className={css.end} />
}
