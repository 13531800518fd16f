/** What the history shows of the user's conversations. */
import type { ChatListItem } from '../../shared/service/conversations'
import { changeTime, listedConversations, listedName, listedWithAgents, newestFirst } from '../conversationList'
import { formatDateForDisplay } from '../shell/utilities/dates'
import type { tabList } from './historyTables'

export type HistoryTab = (typeof tabList)[number]['value']

/** Of the chosen kind, newest first. */
export function entriesOf(
  tab: HistoryTab,
  general: readonly ChatListItem[],
  mixed: readonly ChatListItem[],
): ChatListItem[] {
  if (tab === 'chat') return listedConversations(general)
  if (tab === 'bot') return listedWithAgents(mixed)
  // Each part is filtered by its own rule; joining them breaks the order, so the whole is sorted
  // again.
  return newestFirst([...listedConversations(general), ...listedWithAgents(mixed)])
}

/**
 * Compares the names as listed, without regard to case or outer blanks. A blank search returns the
 * same array, not a copy.
 */
export function findEntries(entries: ChatListItem[], search: string): ChatListItem[] {
  const wanted = search.trim().toLowerCase()
  return wanted ? entries.filter((entry) => listedName(entry).toLowerCase().includes(wanted)) : entries
}

export interface Day {
  /** "2026-12-25"; empty for entries without a time. */
  date: string
  /** "2026年12月25日"; the year only where it begins. */
  label: string
  entries: ChatListItem[]
}

/**
 * Days come in the order in which they first appear, so the entries must already be sorted, newest
 * first.
 */
export function daysOf(entries: readonly ChatListItem[]): Day[] {
  const days = new Map<string, Day>()
  // The formatter gets an index into this list, so it must stay parallel to entries.
  const dated = entries.map((entry) => ({ updateTime: changeTime(entry) }))
  for (const [index, entry] of entries.entries()) {
    const { updateTime } = dated[index]!
    // "2026-03-08 09:00:00" gives the key "2026-03-08"; an empty time gives an empty key.
    const date = updateTime.slice(0, 10)
    const known = days.get(date)
    if (known) {
      known.entries.push(entry)
      continue
    }
    const { year, month, day, showYear } = formatDateForDisplay(updateTime, index, dated)
    const name = `${showYear ? `${year}年` : ''}${month}月${day}日`
    // Entries without a time share the group 更早, and the name built for them is dropped.
    days.set(date, { date, label: date ? name : '更早', entries: [entry] })
  }
  return [...days.values()]
}
