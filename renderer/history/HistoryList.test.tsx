/*
 * Checks in a real browser page that an entry's open menu survives a redrawing of the list with
 * one more conversation on the same day.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { endShow, showForTest } from '../shell/showForTest'
import { HistoryList } from './HistoryList'

afterEach(endShow)

test('an open menu stays when a newer conversation comes into its day', async () => {
  const entry = (id: number, time: string) => ({ id, title: `对话 ${id}`, createTime: time, updateTime: time })
  const ignore = () => {}
  const actions = { onToggle: ignore, onOpen: ignore, onRename: ignore, onDelete: ignore }
  // The earlier time, so that the newcomer belongs above it in the same section.
  const older = entry(1, '2026-03-08 09:00:00')
  showForTest(<HistoryList entries={[older]} ticked={null} {...actions} />)
  await page.getByRole('button', { name: '对话 1的更多操作' }).click()
  await expect.element(page.getByRole('menuitem', { name: '删除' })).toBeVisible()
  // Kept to compare later: a menu that was closed and built again would look alike but be another
  // element.
  const menu = page.getByRole('menuitem', { name: '删除' }).element()

  showForTest(<HistoryList entries={[entry(2, '2026-03-08 10:00:00'), older]} ticked={null} {...actions} />)
  await expect.element(page.getByRole('button', { name: '对话 2的更多操作' })).toBeInTheDocument()
  // Still in the document, so the entry was moved and not remounted.
  expect(menu.isConnected).toBe(true)
  await expect.element(page.getByRole('menuitem', { name: '删除' })).toBeVisible()
})
