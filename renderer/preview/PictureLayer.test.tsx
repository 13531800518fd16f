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
  for (const _ of [1, 2]) {
    showPictures([picture])
    await expect.element(page.getByRole('dialog')).toBeVisible()
    await expect.poll(() => veil).toBe('picture')
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => veil).toBeUndefined()
  }
  end()
})
