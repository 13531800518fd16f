/*
 * Checks the picture viewer in a browser: its veil, its zoom, its order and its notice for a
 * broken picture. Each test mounts the layer, opens pictures through `showPictures` and waits for
 * what the page then shows.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../shell/showForTest'
import { watchVeil } from '../shell/theme/watchVeil'
import { PictureLayer } from './PictureLayer'
import { showPictures } from './pictures'

afterEach(endShow)

test('a picture darkens what lies beside the page only while it is open', async () => {
  let veil: string | undefined
  const end = watchVeil((now) => (veil = now))
  showForTest(<PictureLayer />)
  const picture = { fileName: '海报.png', url: 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=' }
  // The second round proves that closing once doesn't keep the viewer from opening again.
  for (const _ of [1, 2]) {
    showPictures([picture])
    await expect.element(page.getByRole('dialog')).toBeVisible()
    await expect.poll(() => veil).toBe('picture')
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => veil).toBeUndefined()
  }
  end()
})

test('the pictures go round, grow to 500 % at most, and one that does not load says so', async () => {
  showForTest(<PictureLayer />)
  const drawing = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"/>'
  showPictures([
    { fileName: '好的', url: drawing },
    { fileName: '坏的', url: 'data:image/png,nothing' },
  ])
  await expect.element(page.getByText('40 × 30 | 100%')).toBeVisible()
  // Each click multiplies by 1.5: 337.5 is shown as 338, and the following 506.25 is held at 500
  // by `maxScale`.
  for (const percent of [150, 225, 338, 500]) {
    await page.getByRole('button', { name: '放大' }).click()
    await expect.element(page.getByText(`40 × 30 | ${percent}%`)).toBeVisible()
  }
  await page.getByRole('button', { name: '重置' }).click()
  await expect.element(page.getByText('40 × 30 | 100%')).toBeVisible()
  // Back from the first picture leads to the last: the viewer's list has one extra at each end, so
  // position 0 gives (0 - 1 + 2) % 2 = 1, shown as 2 / 2.
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByText('2 / 2')).toBeVisible()
  await expect.element(page.getByText('图片加载失败')).toBeVisible()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByText('1 / 2')).toBeVisible()
  await userEvent.keyboard('{Escape}')
})
