/*
 * Lists the kept answers page by page and opens one in a dialog, with its question above it. A
 * PagedList that lives as long as the component holds what was read; the rows draw its entries,
 * and the list's end asks it for more. Each time the section becomes active the beginning is read
 * again, while older pages already read stay.
 */
import { Modal } from 'antd'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { StoredAnswer } from '../../markdown'
import { Icon } from '../../shell/ui/marks/Icon'
import { PageHeader } from '../../shell/ui/page/PageHeader'
import { Row, RowList } from '../../shell/ui/rows/Row'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { ListEnd } from '../ListEnd'
import { PAGE_SIZE, PagedList } from '../PagedList'
import { formatReaderDate } from '../reading/readerTexts'
import css from '../space.module.css'
import { getFavorites } from '../spaceApi'
import { splitFavorite } from './splitFavorite'

/**
 * Derived from what the service call resolves, so it follows when that changes.
 */
type Favorite = Awaited<ReturnType<typeof getFavorites>>['records'][number]

/**
 * The size has to be the PAGE_SIZE of PagedList, which works out the next page's number and the
 * last page from it.
 */
const readFavorites = (_query: null, pageNum: number) => getFavorites({ pageNum, pageSize: PAGE_SIZE })

/** Answers that the user has kept, with their questions. */
export function Favorites({ title, active }: { title: string; active: boolean }) {
  // Made by an initializer function, so once; a list made at every render would lose its pages.
  // Ids become text because the list compares its keys as strings.
  const [list] = useState(() => new PagedList(null, readFavorites, ({ id }: Favorite) => String(id)))
  const { entries, status } = useStore(list.state)
  const [open, setOpen] = useState<Favorite>()
  const origin = useRef<Element | null>(null)
  // Sees the current `active` without being a dependency of the effect. An inactive section reads
  // nothing.
  const refresh = useEffectEvent(() => {
    if (active) list.refresh()
  })
  // The run on mounting is also the first load. No search is needed before it, as the query stays
  // null.
  useEffect(() => refresh(), [active])

  return (
    <>
      <PageHeader title={title} drawn />
      <RowList label={title}>
        {entries.map((kept) => (
          <Row
            key={kept.id}
            icon={<Icon name="chat" />}
            title={kept.fileName}
            end={<time>{formatReaderDate(kept.createTime)}</time>}
            onOpen={() => {
              // Noted before the dialog opens and takes the focus, so that closing can give it
              // back to the row.
              origin.current = document.activeElement
              setOpen(kept)
            }}
          />
        ))}
      </RowList>
      {entries.length === 0 && status === 'ready' && (
        <StateNotice kind="empty" title="还没有收藏" advice="在回答下方选择收藏，它就会放在这里。" />
      )}
      <ListEnd list={list} />
      <Modal
        open={open !== undefined}
        title={open?.fileName}
        footer={null}
        width={720}
        destroyOnHidden
        onCancel={() => setOpen(undefined)}
        afterClose={() => origin.current instanceof HTMLElement && origin.current.focus()}
      >
        {open && <Kept text={open.text} />}
      </Modal>
    </>
  )
}

function Kept({ text }: { text: string }) {
  // An empty question is left out together with its frame, and the answer stands alone.
  const { question, answer } = splitFavorite(text)
  return (
    <div className={css.favorite}>
      {question && (
        <div className={css.question}>
          <StoredAnswer html={question} />
        </div>
      )}
      <StoredAnswer html={answer} />
    </div>
  )
}
