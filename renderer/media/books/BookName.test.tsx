/*
 * Checks in a browser that a name being edited survives a lost window focus and is told once, when
 * the field is really left.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { BookName } from './BookName'

afterEach(endShow)

test('a new name can be finished after a look at another window; leaving the field keeps it', async () => {
  const renamed = vi.fn()
  showForTest(<BookName name="故事一" onRename={renamed} />)
  await page.getByRole('button', { name: '重命名故事一' }).click()
  const field = page.getByRole('textbox')
  // The field selects its text on focus, so this replaces the old name.
  await userEvent.keyboard('小船')
  // as when its window loses the keyboard
  field.element().dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  // Joins the draft: the field was still the active element, so its blur handler kept it open.
  await userEvent.keyboard('的旅行')
  expect(renamed).not.toHaveBeenCalled()
  await userEvent.keyboard('{Tab}')
  expect(renamed.mock.calls).toEqual([['小船的旅行']])
})
