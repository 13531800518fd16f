/*
 * Shows the reader in a browser with a fake host and a fake service, and follows one stored
 * conversation through a failed request, a retry, the loaded records and a change of session.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { HistoryRecordReader } from './HistoryRecordReader'
import { endShow, showForTest } from '../../shell/showForTest'

afterEach(endShow)

/**
 * The first record has no `sid` and is drawn as a question, with its asterisks kept. The second
 * has one and is drawn as an answer, whose Markdown is rendered.
 */
const trees = [
  {
    chatId: 7,
    historyList: [
      { id: 'q', message: '**原样**' },
      { sid: 'a', message: '**醒目**' },
    ],
    chatFileListNoReq: [{ fileUrl: 'HTTPS://files.test/a', name: '合同.pdf' }, { fileUrl: 'javascript:alert(1)' }],
  },
]

test('a stored conversation can be read once the service gives it, until somebody else signs in', async () => {
  const host = fakeHost()
  let requests = 0
  fakeService({
    '/all/7': () => {
      // Only the first request fails, so the notice with its button shows before the records do.
      if (requests++ === 0) throw new Error('busy')
      return trees
    },
  })
  showForTest(<HistoryRecordReader chatId={7} />)
  await expect.element(page.getByText('历史记录加载失败，请重试')).toBeVisible()
  await page.getByRole('button', { name: /重.?试/ }).click()
  await expect.element(page.getByText('**原样**')).toBeVisible()
  await expect.element(page.getByText('醒目', { exact: true })).toBeVisible()
  expect(page.getByRole('link').elements()).toHaveLength(1)
  await expect.element(page.getByRole('link', { name: '合同.pdf' })).toHaveAttribute('target', '_blank')

  host.push('statistics:session-changed', { generation: 2 })
  await expect.element(page.getByText('登录状态已更新，请重新打开记录')).toBeVisible()
  await expect.element(page.getByText('**原样**')).not.toBeInTheDocument()
})
