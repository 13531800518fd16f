/*
 * Draws conversations grouped by day, a growing part of them at a time. Entries have two ways to a
 * menu: their own button, which makes its menu on the first click, and a right click or menu key,
 * which asks the list to show a single shared menu at that place. Both offer the same items and
 * end in the same rename and delete callbacks. While ticking is on, opening an entry ticks it
 * instead.
 */
import { Dropdown, type MenuProps } from 'antd'
import { memo, useRef, useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { changeTime, listedName } from '../conversationList'
import { endMenuKey } from '../shell/ui/floating/endMenuKey'
import { IconButton } from '../shell/ui/marks/IconButton'
import { Row, RowList } from '../shell/ui/rows/Row'
import { Section } from '../shell/ui/page/Section'
import { useGrowingList } from '../shell/useGrowingList'
import { type AskedMenu, ConversationMenu } from './ConversationMenu'
import { EntryIcon } from './EntryIcon'
import { entryItems } from './entryItems'
import css from './History.module.css'
import { daysOf } from './timeline'

interface EntryActions {
  onToggle: (item: ChatListItem) => void
  onOpen: (item: ChatListItem) => void
  onRename: (item: ChatListItem) => void
  onDelete: (item: ChatListItem) => void
}

interface HistoryListProps extends EntryActions {
  entries: ChatListItem[]
  /**
   * Null while nothing can be ticked; an empty set means that ticking is on with none chosen yet.
   */
  ticked: ReadonlySet<number> | null
}

/** Conversations by days. */
export const HistoryList = memo(function HistoryList({ entries, ticked, ...actions }: HistoryListProps) {
  // The end marker is drawn after the last day; days are made only from what is shown so far.
  const { shown, end } = useGrowingList(entries)
  // One for the whole list, keyed by conversation, so asking at another entry starts a new menu.
  const [asked, setAsked] = useState<AskedMenu | null>(null)
  return (
    <div className={css.days}>
      {daysOf(shown).map(({ date, label, entries: ofDay }) => (
        <Section key={date} title={label}>
          <RowList label={label}>
            {ofDay.map((item) => (
              <Entry key={item.id} item={item} isTicked={ticked?.has(item.id)} onMenu={setAsked} {...actions} />
            ))}
          </RowList>
        </Section>
      ))}
      <div ref={end} />
      {asked && (
        <ConversationMenu
          key={asked.item.id}
          asked={asked}
          onClose={() => setAsked(null)}
          onRename={actions.onRename}
          onDelete={actions.onDelete}
        />
      )}
    </div>
  )
})

interface EntryProps extends EntryActions {
  item: ChatListItem
  onMenu: (asked: AskedMenu) => void
  /** Nothing: no entry can be ticked now. */
  isTicked?: boolean
}

/**
 * Memoized, which helps only while the callbacks stay the same functions. The time is cut from the
 * text: '2026-03-08 09:00:00' gives '09:00'.
 */
const Entry = memo(function Entry({ item, isTicked, onMenu, onToggle, onOpen, onRename, onDelete }: EntryProps) {
  const name = listedName(item)
  // False means unticked, undefined means no ticking; a plain truth test would mix them up.
  const isTicking = isTicked !== undefined
  return (
    <Row
      before={
        isTicking && (
          <input type="checkbox" aria-label={`选择${name}`} checked={isTicked} onChange={() => onToggle(item)} />
        )
      }
      icon={
        <span className={css.icon}>
          <EntryIcon item={item} />
        </span>
      }
      title={<span title={name}>{name}</span>}
      selected={isTicked}
      end={<time>{changeTime(item).slice(11, 16)}</time>}
      actions={<EntryMenu item={item} name={name} onRename={onRename} onDelete={onDelete} />}
      onOpen={() => (isTicking ? onToggle(item) : onOpen(item))}
      onMenu={({ x, y }) => onMenu({ item, x, y })}
    />
  )
})

interface EntryMenuProps extends Pick<EntryActions, 'onRename' | 'onDelete'> {
  item: ChatListItem
  name: string
}

/** The menu itself is made when it is first asked for: hundreds of them would slow the list down. */
function EntryMenu({ item, name, onRename, onDelete }: EntryMenuProps) {
  // After 'never' the Dropdown stays mounted and handles the clicks itself, so the button's own
  // handler acts just once and doesn't toggle against it.
  const [state, setState] = useState<'never' | 'open' | 'closed'>('never')
  // The button is mounted anew when the Dropdown first wraps it; the ref then points to the new
  // one.
  const button = useRef<HTMLButtonElement>(null)
  const trigger = (
    <IconButton
      ref={button}
      icon="more"
      label={`${name}的更多操作`}
      expanded={state === 'open'}
      onClick={() => state === 'never' && setState('open')}
    />
  )
  // The first click sets 'open', so the Dropdown appears already opened.
  if (state === 'never') return trigger

  const handleChoice: MenuProps['onClick'] = (choice) => {
    endMenuKey(choice)
    if (choice.key === 'rename') onRename(item)
    else onDelete(item)
  }
  const handleOpenChange = (isOpen: boolean): void => {
    setState(isOpen ? 'open' : 'closed')
    // Closing returns the focus to the button, so that the keyboard user goes on from the same
    // entry.
    if (!isOpen) button.current?.focus()
  }
  return (
    <Dropdown
      open={state === 'open'}
      onOpenChange={handleOpenChange}
      trigger={['click']}
      placement="bottomRight"
      autoFocus
      rootClassName={css.menu}
      menu={{ items: entryItems(item), onClick: handleChoice }}
    >
      <span>{trigger}</span>
    </Dropdown>
  )
}
