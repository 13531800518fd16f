/*
 * Shows the history page and holds the state that its parts share: tab, search text, ticked ids,
 * and the items being renamed or deleted. The loaded conversations are narrowed first by tab, then
 * by search, and the result goes to HistoryList. Its entries report back through callbacks that
 * set this state, which in turn opens the dialogs. Ticks are kept as ids and turned back into
 * items from the loaded lists, so they outlast a change of tab or search.
 */
import { Button, Segmented } from 'antd'
import { type KeyboardEvent, useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { Icon } from '../shell/ui/marks/Icon'
import { IconButton } from '../shell/ui/marks/IconButton'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { PageHeader } from '../shell/ui/page/PageHeader'
import { SearchField } from '../shell/ui/page/SearchField'
import { SelectionBar } from '../shell/ui/rows/SelectionBar'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { toggled } from '../shell/utilities'
import { DeleteDialog } from './DeleteDialog'
import css from './History.module.css'
import { HistoryList } from './HistoryList'
import { tabList } from './historyTables'
import { openFromTab } from './openFromTab'
import { RenameDialog } from './RenameDialog'
import { entriesOf, findEntries, type HistoryTab } from './timeline'
import { reloadHistory, useHistory } from './useHistory'

/**
 * Longer input is cut off while typing.
 */
const SEARCH_LENGTH = 30
/** Milliseconds after the last key. */
const SEARCH_DELAY = 300

interface HistoryProps {
  /** Inside the desk. */
  embedded?: boolean
  /** Without it the host opens the conversation. */
  onOpenChat?: (item: ChatListItem) => void
}

/**
 * Made once outside the component, so that the default doesn't give the memoized list a new
 * function at each drawing.
 */
const openFromHere = (item: ChatListItem): void => void openFromTab(item)

/** All conversations of the user: to be found, opened, renamed and deleted. */
export function History({ embedded = false, onOpenChat = openFromHere }: HistoryProps) {
  const { general, mixed, state } = useHistory()
  const [tab, setTab] = useState<HistoryTab>('all')
  // The field shows this at once, while the list follows the settled and deferred text.
  const [typed, setTyped] = useState('')
  // drawn in small steps, between which one can type on
  const search = useDeferredValue(useSettled(typed))
  /** Ticked ones; none while nothing is to be ticked. */
  const [ticked, setTicked] = useState<ReadonlySet<number> | null>(null)
  const [renamed, setRenamed] = useState<ChatListItem | null>(null)
  // What the delete dialog asks about; empty means that it is closed.
  const [deleted, setDeleted] = useState<ChatListItem[]>([])
  // From here the search field finds the first entry's button when it passes the focus on.
  const list = useRef<HTMLDivElement>(null)
  const tickButton = useRef<HTMLButtonElement>(null)

  const entries = useMemo(() => entriesOf(tab, general, mixed), [tab, general, mixed])
  // The list is keyed by tab and search, so a change of either mounts it anew instead of carrying
  // over its state.
  const shown = useMemo(() => findEntries(entries, search), [entries, search])
  // Taken from all loaded conversations, not just the shown ones. That is why the delete dialog is
  // told which of them are out of sight.
  const chosen = useMemo(
    () => (ticked ? [...general, ...mixed].filter(({ id }) => ticked.has(id)) : []),
    [ticked, general, mixed],
  )

  // always the same functions: hundreds of entries needn't be drawn again at each key
  const toggle = useCallback(
    ({ id }: ChatListItem): void => setTicked((before) => toggled(before ?? new Set<number>(), id)),
    [],
  )
  // A single deletion uses the same dialog and state as a selection, with a list of one.
  const deleteOne = useCallback((item: ChatListItem): void => setDeleted([item]), [])
  /** What couldn't be deleted stays ticked, and so does what wasn't asked for. */
  const handleDeleted = (gone: readonly ChatListItem[], failed: ChatListItem[]): void => {
    // An empty list closes the dialog; otherwise it stays open for the failed ones.
    setDeleted(failed)
    const rest = chosen.filter((item) => !gone.includes(item))
    // Stays null if nothing was being ticked. With 3 ticked and 2 of them gone, a set of 1
    // remains; with none left, ticking ends.
    setTicked((before) => before && (rest.length > 0 ? new Set(rest.map(({ id }) => id)) : null))
  }
  const endTicking = (): void => {
    setTicked(null)
    // The selection bar vanishes with the ticks, and a focus inside it would be lost.
    tickButton.current?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // keys of open menus come here, too
    const isHere = event.currentTarget.contains(event.target as Node)
    // A prevented event was already dealt with by something further in, which then keeps its
    // Escape to itself.
    if (event.key !== 'Escape' || !ticked || !isHere || event.defaultPrevented) return
    // Keeps handlers around this page from acting on the same Escape.
    event.stopPropagation()
    endTicking()
  }
  // A document should have one visible main element, so inside the desk this is a section.
  const Page = embedded ? 'section' : 'main'
  return (
    <Page aria-label="历史对话" className={css.page}>
      <div className={css.column} onKeyDown={handleKeyDown}>
        <PageHeader title="历史对话">
          <Segmented aria-label="种类" options={[...tabList]} value={tab} onChange={setTab} />
          <SearchField
            className={css.search}
            label="搜索对话"
            value={typed}
            onChange={(text) => setTyped(text.slice(0, SEARCH_LENGTH))}
            onLeave={() => list.current?.querySelector<HTMLElement>('li button')?.focus()}
          />
          <Button
            ref={tickButton}
            icon={<Icon name="check" size={16} />}
            autoInsertSpace={false}
            aria-pressed={ticked !== null}
            disabled={entries.length === 0 && !ticked}
            onClick={() => setTicked(ticked ? null : new Set())}
          >
            {ticked ? '结束多选' : '多选'}
          </Button>
        </PageHeader>
        {chosen.length > 0 && (
          <SelectionBar label="所选对话" count={chosen.length} onEnd={endTicking}>
            <IconButton icon="trash" label="删除所选对话" onClick={() => setDeleted(chosen)} />
          </SelectionBar>
        )}
        {state === 'failed' && entries.length > 0 && (
          <p role="alert" className={css.failure}>
            没能更新对话列表
            <Button size="small" onClick={() => void reloadHistory()}>
              重试
            </Button>
          </p>
        )}
        <div ref={list}>
          {state === 'loading' ? (
            <LoadingRows label="加载中..." />
          ) : shown.length === 0 ? (
            <Nothing isFailed={state === 'failed' && entries.length === 0} search={search.trim()} />
          ) : (
            <HistoryList
              key={`${tab}/${search}`}
              entries={shown}
              ticked={ticked}
              onToggle={toggle}
              onOpen={onOpenChat}
              onRename={setRenamed}
              onDelete={deleteOne}
            />
          )}
        </div>
      </div>
      {renamed && <RenameDialog item={renamed} onClose={() => setRenamed(null)} />}
      <DeleteDialog
        items={deleted}
        hidden={deleted.filter((item) => !shown.includes(item))}
        onClose={() => setDeleted([])}
        onDeleted={handleDeleted}
      />
    </Page>
  )
}

/** The text once nothing has been typed for a moment. */
function useSettled(text: string): string {
  // Starts with the given text, so the first drawing doesn't wait.
  const [settled, setSettled] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), SEARCH_DELAY)
    // Each new text drops the timer of the one before: with keys at 0, 200 and 400 ms the text
    // settles at 700 ms.
    return () => clearTimeout(timer)
  }, [text])
  return settled
}

interface NothingProps {
  /**
   * Only when the tab has no entries at all. If older ones are there, a line above the list tells
   * of the failure.
   */
  isFailed: boolean
  search: string
}

function Nothing({ isFailed, search }: NothingProps) {
  // Comes before the search, since "not found" would mislead when nothing could be loaded.
  if (isFailed)
    return (
      <StateNotice
        kind="failed"
        title="没能加载对话历史"
        action={{ label: '重试', onClick: () => void reloadHistory() }}
      />
    )
  // The search arrives trimmed, so mere spaces count as no search.
  if (search) return <StateNotice kind="empty" title={`没有找到“${search}”`} advice="换个词再试试。" />
  return <StateNotice kind="empty" title="暂无对话历史" advice="聊过的内容都会留在这里。" />
}
