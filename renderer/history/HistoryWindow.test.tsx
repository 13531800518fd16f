/*
 * Mounts the small history window against a fake host and a fake service whose list calls throw
 * until a flag is turned, then checks that the failure notice gives way to a conversation without
 * a click on retry.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { HistoryWindow } from './HistoryWindow'

afterEach(endShow)

test('what the small window could not load comes by itself once the connection is back', async () => {
  const host = fakeHost()
  let isConnected = false
  // Both calls read the flag anew each time, so turning it once mends both lists.
  const list = () => {
    if (!isConnected) throw new Error('lost')
    return [{ id: 1, title: '黄山两日游', createTime: '2026-03-08 09:00:00' }]
  }
  fakeService({ '/chat-list': list, '/all-chat-list': list })
  showForTest(<HistoryWindow />)
  await expect.element(page.getByText('没能加载历史对话')).toBeVisible()
  isConnected = true
  host.push('network:restored')
  await expect.element(page.getByRole('button', { name: '黄山两日游' })).toBeVisible()
})
