/*
 * Runs the panel against a fake host whose answer changes midway, to show that the panel hides
 * only after something has opened.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { fakeHost } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { UploadPanel } from './UploadPanel'

afterEach(endShow)

const film = { fileUid: 'a', fileName: '海边.mp4', fileSize: '3MB', progress: 1, uploadStatus: FILE_STATUS.SUCCESS }

test('the panel stays, and says so, when the main window shows nothing', async () => {
  // `open` reads this at each call, so setting it later changes the host's answer without a new
  // host.
  let isThere = false
  const open = () => ({ success: isThere })
  const host = fakeHost({
    'uploads:list': () => [film as UploadFileRecord],
    'uploads:ask': open,
    'open:personal-space': open,
  })
  showForTest(<UploadPanel />)
  await page.getByRole('button', { name: '问问Ondrel' }).click()
  await expect.element(page.getByText('没能打开，请重试')).toBeVisible()
  await page.getByText('查看更多').click()
  // The second failure adds a message beside the first. Waiting for both also makes sure that the
  // two attempts are over before the next line looks for a hide.
  await expect.poll(() => page.getByText('没能打开，请重试').elements()).toHaveLength(2)
  expect(host.heard('uploads:hide-panel')).toBeUndefined()
  isThere = true
  await page.getByText('查看更多').click()
  // `hide` sends no arguments, hence the empty list.
  await expect.poll(() => host.heard('uploads:hide-panel')).toEqual([])
})
