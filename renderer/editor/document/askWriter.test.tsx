/*
 * Checks, with real keys and an input method, that dialogs nobody asked for don't break into the
 * user's writing and aren't answered by keys meant for the text. Both cases ask while a field is
 * being written in, go on writing with pauses, and then leave it alone.
 */
import { afterEach, expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { askWriter } from './askWriter'
import type { Writer } from './OpenArticle'

const ARTICLE = { fileId: 'a', title: '手册', content: '字' }
const question = page.getByRole('dialog')
const pause = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time))

afterEach(endShow)

test.each<[string, (writer: Writer) => unknown]>([
  ['a newer text', async (writer) => (await writer.pause(), writer.prefersOwn(ARTICLE, { uploadTime: 1 }))],
  ['a text that a closed editor has left', (writer) => writer.offer(ARTICLE)],
])('a question about %s waits until nobody writes, and no key but for its buttons answers it', async (_what, ask) => {
  const writer = askWriter(() => {})
  showForTest(<input aria-label="标题" />)
  const field = page.getByRole('textbox', { name: '标题' })
  await field.click()
  await userEvent.keyboard('a')
  // Not awaited: `prefersOwn` settles with the answer, which comes in the last lines.
  void ask(writer)
  await pause(1_000)
  await cdp().send('Input.imeSetComposition', { text: 'ci', selectionStart: 2, selectionEnd: 2 })
  await pause(2_500) // a look at the candidates
  // An open composition counts as writing, though nothing has come for 2.5 seconds.
  await expect.element(question).not.toBeInTheDocument()
  await cdp().send('Input.insertText', { text: '词' })
  await pause(1_500)
  await cdp().send('Input.insertText', { text: '，说出来的' }) // without a key, as by speech
  await pause(1_000)
  await expect.element(question).not.toBeInTheDocument()
  await userEvent.keyboard(' b')
  await expect.element(field).toHaveValue('a词，说出来的 b')

  await expect.element(question, { timeout: 3_000 }).toBeVisible()
  await userEvent.keyboard(' {Enter}{Escape}')
  await pause(300)
  await expect.element(question).toBeVisible()
  // Two Tabs lead from the dialog's text to a button, and there Enter does answer.
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  await expect.element(question).not.toBeInTheDocument()
})
