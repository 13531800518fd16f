import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { fakeHost, fakeService } from '../../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../../shell/showForTest'
import { NotesPanel } from './NotesPanel'

const make = (id: number) => ({
  id,
  title: `第${id}条`,
  description: '',
  content: '',
  updateTime: '2026-01-02 03:04:05',
})
const stored: Record<string, unknown>[] = []
const answers: Parameters<typeof fakeService>[0] = {}

beforeEach(() => {
  fakeHost()
  stored.length = 0
  Object.assign(answers, {
    '/list': ({ pageNo }: Record<string, unknown>) => (pageNo === '1' ? [make(1), make(2)] : []),
    '/update': (body: Record<string, unknown>) => void stored.push(body),
  })
  fakeService(answers)
})
afterEach(endShow)

const title = page.getByRole('textbox', { name: '标题' })
const note = (name: string) => page.getByRole('button', { name: new RegExp(name) })

test('each text is compared with what its own note last stored', async () => {
  showForTest(<NotesPanel onClose={() => {}} />)
  await title.fill('甲')
  await note('第2条').click()
  await title.fill('甲') // as the other one
  await note('甲').first().click()
  await title.fill('第1条') // as it was at first
  await userEvent.keyboard('{Tab}')
  await expect
    .poll(() => stored)
    .toEqual([
      { noteId: 1, title: '甲' },
      { noteId: 2, title: '甲' },
      { noteId: 1, title: '第1条' },
    ])
})

test('what could not be stored is there when the notes are opened again, and is stored then', async () => {
  const store = answers['/update']!
  answers['/update'] = () => {
    throw new Error('down')
  }
  showForTest(<NotesPanel onClose={() => {}} />)
  await title.fill('写了很久')
  endShow()
  await new Promise((resolve) => setTimeout(resolve, 100))
  answers['/update'] = store
  showForTest(<NotesPanel onClose={() => {}} />)
  await expect.element(title).toHaveValue('写了很久')
  await note('第2条').click()
  await expect.poll(() => stored).toEqual([{ noteId: 1, title: '写了很久' }])
})

test('what is typed while an earlier save still runs, and then fails, is not lost', async () => {
  const store = answers['/update']!
  let fail = (_reason: Error): void => {}
  answers['/update'] = () => new Promise((_resolve, reject) => (fail = reject))
  showForTest(<NotesPanel onClose={() => {}} />)
  await title.fill('写了很久')
  endShow()
  showForTest(<NotesPanel onClose={() => {}} />)
  await expect.element(title).toHaveValue('写了很久')
  await title.fill('写了很久，还有下文')
  fail(new Error('down'))
  await expect.element(page.getByText('down', { exact: false })).toBeVisible()
  await expect.element(title).toHaveValue('写了很久，还有下文')
  answers['/update'] = store
  await note('第2条').click()
  await expect.poll(() => stored).toEqual([{ noteId: 1, title: '写了很久，还有下文' }])
})

test('a page that did not come costs nothing of the list, and is asked for again', async () => {
  const asked: unknown[] = []
  const first = Array.from({ length: 20 }, (_, index) => make(index + 1))
  let isDown = true
  answers['/list'] = ({ pageNo }) => {
    asked.push(pageNo)
    if (pageNo === '1') return first
    if (isDown) throw new Error('down')
    return pageNo === '2' ? [make(21)] : []
  }
  showForTest(<NotesPanel onClose={() => {}} />)
  await expect.element(note('第20条')).toBeInTheDocument()
  note('第20条').element().scrollIntoView()
  await expect.element(page.getByRole('button', { name: /重.?试/ })).toBeVisible()
  isDown = false
  await page.getByRole('button', { name: /重.?试/ }).click()
  await expect.element(note('第21条')).toBeInTheDocument()
  await expect.element(note('第1条')).toBeInTheDocument()
  expect(asked.slice(0, 3)).toEqual(['1', '2', '2'])
})
