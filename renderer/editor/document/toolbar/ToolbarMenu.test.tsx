/*
 * Checks in a real browser where an opened ToolbarMenu lies.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showForTest } from '../../../shell/showForTest'
import { ToolbarMenu } from './ToolbarMenu'

test('a menu that has room neither above nor below its button lies whole in the window', async () => {
  // The padding leaves about 200 pixels above the button and less than 240 below, while the
  // content needs 280.
  await page.viewport(1000, 440)
  showForTest(
    <div style={{ paddingTop: 200 }}>
      <ToolbarMenu title="AI">
        <div style={{ height: 280 }} />
      </ToolbarMenu>
    </div>,
  )
  await page.getByRole('button', { name: 'AI' }).click()
  await expect.element(page.getByRole('menu')).toBeInViewport({ ratio: 1 })
})
