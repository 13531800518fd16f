/** What the history shows of the user's conversations. */
import type { ChatListItem } from '../../shared/service/conversations'
import { changeTime, listedConversations, listedName, listedWithAgents, newestFirst } from '../conversationList'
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
  return newestFirst([...listedConversations(general), ...listedWithAgents(mixed)])
}

export function findEntries(entries: ChatListItem[], search: string): ChatListItem[] {
  const wanted = search.trim().toLowerCase()
  return wanted ? entries.filter((entry) => listedName(entry).toLowerCase().includes(wanted)) : entries
}

export interface Day {
  /** "2026年12月25日"; the year only where it begins. */
  label: string
  entries: ChatListItem[]
}

export function daysOf(entries: readonly ChatListItem[]): Day[] {
  const days: Day[] = []
  const years = new Set<string>()
  let last = ''
  for (const entry of entries) {
    const date = changeTime(entry).slice(0, 10)
    if (date !== last || days.length === 0) {
      const [year = '', month = '', day = ''] = date.split('-')
      const name = `${years.has(year) ? '' : `${year}年`}${month}月${day}日`
      days.push({ label: date ? name : '更早', entries: [] })
      years.add(year)
      last = date
    }
    days.at(-1)!.entries.push(entry)
  }
  return days
}
