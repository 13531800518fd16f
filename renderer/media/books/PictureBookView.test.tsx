/*
 * Runs the picture book view against a fake host and service: once for a folder answer of the
 * wrong shape, once for reading a page aloud by mouse.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { answerSpeaker } from '../../speech'
import { PictureBookView } from './PictureBookView'

afterEach(endShow)

test('a folder that is no list is ignored', async () => {
  fakeHost()
  // An object where a list is due: it is dropped, and the folder falls back to its empty start.
  fakeService({ '/story/books': () => ({ total: 0 }) })
  showForTest(<PictureBookView vmProps={{ show: 'list' }} onClose={vi.fn()} />)
  await expect.element(page.getByText('还没有绘本')).toBeVisible()
})

test('a page is read aloud by a click on it or on its button, and once by a double click', async () => {
  fakeHost()
  fakeService({ '/story/get-book': () => [{ id: 1, sid: 's1', message: '小船出发了', url: '' }] })
  // Replaced so that nothing really plays. The later press on the button therefore starts a
  // reading again instead of stopping one.
  const read = vi.spyOn(answerSpeaker, 'toggle').mockReturnValue()
  showForTest(<PictureBookView vmProps={{ show: 'detail', bookId: 1, bookTitle: '小船' }} onClose={vi.fn()} />)
  await page.getByText('小船出发了').dblClick()
  expect(read.mock.calls).toEqual([[{ sid: 's1', text: '小船出发了', language: 'cn' }]])
  await page.getByRole('button', { name: '朗读' }).click()
  expect(read).toHaveBeenCalledTimes(2)
})
