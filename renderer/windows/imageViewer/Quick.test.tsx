/*
 * Drives the picture window with a fake host: once the page reports ready, an address that yields
 * no picture is pushed, and the test expects the failure notice and a close message after Escape.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { fakeHost } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { Quick } from './Quick'

afterEach(endShow)

test('a picture that cannot be loaded says so, and its window can be left', async () => {
  const host = fakeHost({})
  showForTest(<Quick />)
  await expect.poll(() => host.heard('image-viewer:ready')).toEqual([])
  host.push('image-viewer:image', 'data:image/png;base64,AAAA')
  await expect.element(page.getByText('图片无法加载')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  expect(host.heard('image-viewer:close')).toEqual([])
})
