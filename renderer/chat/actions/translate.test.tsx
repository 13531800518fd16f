/*
 * Draws an answer whose metadata asks for the translation bar, then works the bar as a user would:
 * languages are swapped by keyboard, and the translation is started by mouse.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MarkdownAnswer } from '../../markdown'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { followTranslations } from './translate'

const answer = ['```metadata', '{ "enableTransBar": true, "chatId": 7, "reqId": "r1" }', '```'].join('\n')

test('an answer is translated by keyboard and mouse, once for a double press, and shown as text', async () => {
  fakeHost()
  const translate = vi.fn(() => ({ result: '<b>好</b>' }))
  fakeService({ '/trans_plugin/trans_resp': translate })
  const end = followTranslations()
  showForTest(<MarkdownAnswer mdText={answer} isAnswerComplete />)

  const source = page.getByRole('combobox', { name: '当前语言' })
  await expect.element(source).toHaveValue('cn')
  // Enter on a focused button arrives as a click, the only event the toolbar listens for.
  page.getByRole('button', { name: '交换语言' }).element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(source).toHaveValue('en')

  // The second press finds the button already disabled. The tags are seen as characters because
  // the result is set as text.
  await page.getByRole('button', { name: '立即翻译' }).dblClick()
  await expect.element(page.getByText('<b>好</b>')).toBeVisible()
  // The chat id is the number 7 in the metadata but the string '7' here, since it passes through a
  // data attribute.
  expect(translate.mock.calls).toEqual([[{ chatId: '7', reqId: 'r1', from: 'en', to: 'cn' }]])
  end()
  endShow()
})
