/*
 * Tests the search window in a browser page against a fake host, and its row helpers with plain
 * values. The window is driven by the keyboard as a user would do it, and what the host heard
 * tells which conversation was asked for. The fake answers are used up in order, so the steps of
 * the long test depend on one another.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { fakeHost } from '../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../shell/showForTest'
import { rowsInView, uniqueRows } from './searchRows'
import TaskSearch from './TaskSearch'

afterEach(endShow)

/**
 * Every title holds "trip", so that one word finds all 5000.
 */
const many = Array.from({ length: 5000 }, (_, index) => ({ id: index + 1, title: `Trip ${index + 1}` }))
const selected = () => page.getByRole('option', { selected: true })
const field = page.getByRole('combobox', { name: '搜索历史对话' })

// The number 1 and the text '1' are one key, and a Map keeps a key's first place when its value is
// replaced.
test('one row for each conversation, at the place of its first, with the title of its last', () =>
  expect(
    uniqueRows([
      { id: 1, title: 'a' },
      { id: 2, title: 'b' },
      { id: '1', title: 'c' },
    ]),
  ).toEqual([
    { id: '1', title: 'c' },
    { id: 2, title: 'b' },
  ]))

// A room of 400 holds 10 rows of 40, with 8 spare on either side: at 4000 the first is row 100,
// which gives 92 to 118. At the ends the range is cut to the list.
test.each([
  [3, 0, [0, 3]],
  [5000, 0, [0, 18]],
  [5000, 4000, [92, 118]],
  [5000, 199_600, [4982, 5000]],
])('of %i rows at %i those around the screen are drawn', (count, top, range) =>
  expect(rowsInView(count, 40, top, 400)).toEqual(range),
)

test('finds, chooses and opens with the keyboard alone, however many there are', async () => {
  // One for each Enter below: a refusal, then row 2 opens, then row 77.
  const answers = [{ success: false, error: '请先停止当前回复，再打开对话' }, { success: true }, { success: true }]
  const host = fakeHost({ 'task-search:list': () => many, 'task-search:open': () => answers.shift()! })
  showForTest(<TaskSearch />)
  await expect.element(page.getByText('输入关键字进行检索')).toBeVisible()
  await userEvent.keyboard('tRIP')
  await expect.element(selected()).toHaveTextContent('Trip 1↵')
  // Up from the first row wraps to the last, which has to be scrolled to and drawn.
  await userEvent.keyboard('{ArrowUp}')
  await expect.element(selected()).toHaveTextContent('Trip 5000')
  await expect.element(selected()).toBeInViewport({ ratio: 1 })
  // From the last row the first step wraps to row 0 and the second reaches row 1, whose id is 2.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  await expect.element(page.getByText('请先停止当前回复，再打开对话')).toBeVisible()
  expect(host.heard('task-search:open')).toEqual([2])
  // the answer may have ended meanwhile
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => host.heard('task-search:open')).toEqual([2])
  await expect.element(page.getByText('请先停止当前回复，再打开对话')).not.toBeInTheDocument()

  // Adds to the text in the field: "trip 77" also finds 770 to 779, but 77 comes first.
  await userEvent.keyboard(' 77')
  await expect.element(selected()).toHaveTextContent('Trip 77')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => host.heard('task-search:open')).toEqual([77])
  host.push('task-search:focus')
  await expect.element(field).toHaveValue('')
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  // Closing is asked for without arguments, hence the empty list.
  expect(host.heard('task-search:close')).toEqual([])
})

test('says that the list could not be loaded, and loads it again', async () => {
  let works = false
  fakeHost({
    'task-search:list': () => {
      if (works) return many
      throw new Error('task_search_timeout')
    },
  })
  showForTest(<TaskSearch />)
  await expect.element(page.getByText('历史对话加载失败，请重试')).toBeVisible()
  works = true
  await page.getByRole('button', { name: '重新加载' }).click()
  // Matches no title, so this message shows that the error is gone and the loading has ended.
  await field.fill('none')
  await expect.element(page.getByText('没有找到相关对话')).toBeVisible()
})
