/*
 * Shows the recent conversations as a list that grows towards its end, with states for loading,
 * emptiness and failure. The parent owns the data and the open conversation; entries report back
 * through callbacks, first that a click is likely, then the click itself. A right click stores the
 * entry and the pointer's position in `asked`, which opens the menu. Entries are memoized, so the
 * callbacks they get should keep their identity between renders.
 */
import { type ComponentProps, lazy, memo, Suspense, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { isSignInEnded } from '../shell/api/signInEnded'
import { conversationName } from '../conversationList'
import { useGrowingList } from '../shell/useGrowingList'
import { OnceOpen } from '../shell/ui/floating/OnceOpen'
import { useRetryOnline } from '../shell/useRetryOnline'
import css from './RecentHistory.module.css'

/**
 * Loaded when first rendered, inside OnceOpen; the named export is wrapped because lazy expects a
 * default one.
 */
const RecentActions = lazy(async () => ({ default: (await import('../history/RecentActions')).RecentActions }))
type AskedMenu = ComponentProps<typeof RecentActions>['asked']

/** Entries that fill a tall window. */
const SCREENFUL = 40
/** Milliseconds after which a pointer on an entry has come for it. */
const RESTING = 50

interface RecentHistoryProps {
  conversations: readonly ChatListItem[]
  loading: boolean
  /** The list could not be loaded. */
  failed: boolean
  /** The conversation on screen, if any. */
  shownId: number | string
  /** A click is likely. */
  onExpect: (item: ChatListItem) => void
  onOpen: (item: ChatListItem) => void
  onRetry: () => void
}

export function RecentHistory(props: RecentHistoryProps) {
  const { conversations, loading, failed, shownId, onExpect, onOpen, onRetry } = props
  useRetryOnline(failed, onRetry)
  const [asked, setAsked] = useState<AskedMenu>(null)
  const list = useRef<HTMLDivElement>(null)
  // Ids may be numbers or strings, so 7 and '7' count as the same. Without a match this is -1, and
  // no entry is marked.
  const shownAt = useMemo(
    () => conversations.findIndex(({ id }) => String(id) === String(shownId)),
    [conversations, shownId],
  )
  // The entry on screen has to be rendered to be marked and scrolled to: at index 59 the second
  // argument becomes 60, at 10 or -1 it stays 40.
  const { shown, end } = useGrowingList(conversations, Math.max(SCREENFUL, shownAt + 1))
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(resting.current), [])
  const point = useCallback(
    (item?: ChatListItem): void => {
      // A pointer that moves on within 50 ms cancels the former entry's timer, so sweeping over
      // the list announces nothing.
      clearTimeout(resting.current)
      if (item) resting.current = setTimeout(() => onExpect(item), RESTING)
    },
    [onExpect],
  )
  // Scrolls just as far as needed after the list or the open conversation changes: an entry 30 px
  // above the area gives -30, one 12 px below its edge gives 12, one in full view gives 0.
  useEffect(() => {
    const entry = list.current?.querySelector('[aria-current=page]')?.getBoundingClientRect()
    const area = entry && list.current?.getBoundingClientRect()
    if (!area) return
    // scrollIntoView would make the next Tab go on from the entry
    list.current?.scrollBy(0, Math.min(0, entry.top - area.top) + Math.max(0, entry.bottom - area.bottom))
  }, [shownId, conversations])

  return (
    <section aria-label="任务历史" aria-busy={loading} className={css.history}>
      <h2>最近历史</h2>
      <div ref={list} className={css.list}>
        {shown.map((item, index) => (
          <Entry
            key={item.id}
            item={item}
            isShown={index === shownAt}
            onPoint={point}
            onExpect={onExpect}
            onOpen={onOpen}
            onMenu={setAsked}
          />
        ))}
        <div ref={end} />
        {conversations.length === 0 && (loading ? <Loading /> : <Empty failed={failed} onRetry={onRetry} />)}
      </div>
      {failed && conversations.length > 0 && !isSignInEnded() && (
        <p role="alert" className={css.empty}>
          历史列表加载失败，请重试{' '}
          <button type="button" onClick={onRetry}>
            刷新历史
          </button>
        </p>
      )}
      <OnceOpen open={asked !== null}>
        <Suspense>
          <RecentActions asked={asked} onClose={() => setAsked(null)} />
        </Suspense>
      </OnceOpen>
    </section>
  )
}

interface EntryProps extends Pick<RecentHistoryProps, 'onExpect' | 'onOpen'> {
  item: ChatListItem
  isShown: boolean
  /** The pointer has come, or has left. */
  onPoint: (item?: ChatListItem) => void
  onMenu: (asked: AskedMenu) => void
}

/** One or two change when the desk shows something else. */
const Entry = memo(function Entry({ item, isShown, onPoint, onExpect, onOpen, onMenu }: EntryProps) {
  const name = conversationName(item) || '未命名任务'
  return (
    <button
      type="button"
      title={name}
      aria-label={name}
      aria-current={isShown ? 'page' : undefined}
      className={css.entry}
      onPointerEnter={() => onPoint(item)}
      onPointerLeave={() => onPoint()}
      onPointerDown={() => onExpect(item)}
      onClick={() => onOpen(item)}
      onContextMenu={(event) => {
        // Keeps the browser's own context menu from opening over this one.
        event.preventDefault()
        onMenu({ item, x: event.clientX, y: event.clientY })
      }}
    >
      {name}
    </button>
  )
})

function Empty({ failed, onRetry }: Pick<RecentHistoryProps, 'failed' | 'onRetry'>) {
  // Once the sign-in has ended, neither an empty list nor a failure is announced here.
  if (isSignInEnded()) return null
  if (!failed) return <p className={css.empty}>暂无任务，点击对话开始</p>
  return (
    <p className={css.empty}>
      历史列表加载失败{' '}
      <button type="button" onClick={onRetry}>
        重试
      </button>
    </p>
  )
}

/**
 * Each width also serves as the key of its bar, so no two may be equal.
 */
const widths = ['78%', '62%', '86%', '54%', '72%', '46%']

function Loading() {
  return (
    <div role="status" aria-label="正在加载历史列表" className={css.loading}>
      {widths.map((width) => (
        <i key={width} style={{ width }} />
      ))}
    </div>
  )
}
