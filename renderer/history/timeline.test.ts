/*
 * Checks how the history joins, filters, searches and groups conversations. The tests share two
 * fixed lists and pass them through entriesOf first, so the expected ids show both what is left
 * out and the order.
 */
import { expect, test } from 'vitest'
import type { ChatListItem } from '../../shared/service/conversations'
import { daysOf, entriesOf, findEntries } from './timeline'

const entry = (id: number, updateTime: string, more: Partial<ChatListItem> = {}): ChatListItem => ({
  id,
  title: `对话 ${id}`,
  createTime: updateTime,
  updateTime,
  ...more,
})
/**
 * Entries 2 and 3 have the same title, and only 2 is expected to stay.
 */
const general = [
  entry(1, '2026-03-08 09:00:00', { title: 'Notes on ABC' }),
  entry(2, '2025-05-19 23:59:59', { title: '录音纪要' }),
  entry(3, '2025-05-20 00:00:00', { title: '录音纪要' }),
  entry(4, '2025-01-02 08:00:00'),
]
/**
 * Left out are 6, for its name, and 7, which has no picture. Entry 8 has a personalityId in place
 * of a botId and stays.
 */
const mixed = [
  entry(5, '2026-03-08 10:00:00', { botId: 7, botTitle: '菜谱顾问', botAvatar: 'a.svg' }),
  entry(6, '2026-03-08 11:00:00', { botId: 8, botTitle: ' 有声绘本创作助手 ', botAvatar: 'a.svg' }),
  entry(7, '2026-03-08 12:00:00', { botId: 9, botTitle: '没有图片' }),
  entry(8, '2024-12-31 12:00:00', { personalityId: '501', agentName: '阿宁' }),
]
const ids = (list: ChatListItem[]) => list.map(({ id }) => id)

test.each([
  ['all', [5, 1, 2, 4, 8]],
  ['chat', [1, 2, 4]],
  ['bot', [5, 8]],
] as const)('the tab "%s" lists its conversations, newest first', (tab, expected) =>
  expect(ids(entriesOf(tab, general, mixed))).toEqual(expected),
)

// 菜谱 and 阿宁 stand only in botTitle and agentName, so the search has to use the listed name, not
// title.
test.each([
  ['abc', [1]],
  [' 菜谱 ', [5]],
  ['阿宁', [8]],
  ['   ', [5, 1, 2, 4, 8]],
])('a search for "%s" looks at the names', (search, expected) =>
  expect(ids(findEntries(entriesOf('all', general, mixed), search))).toEqual(expected),
)

test('each day is named once, its year where it begins', () => {
  const days = daysOf(entriesOf('all', general, mixed))
  // Entry 4 follows another day of 2025, so its label has no year; the next day begins 2024 and
  // has one.
  expect(days.map(({ label, entries }) => [label, ids(entries)])).toEqual([
    ['2026年03月08日', [5, 1]],
    ['2025年05月19日', [2]],
    ['01月02日', [4]],
    ['2024年12月31日', [8]],
  ])
})
