/*
 * Renders the task list with growing sets of messages, as a running task would deliver them, and
 * checks what the reader sees at each stage. The first test follows one task from waiting to done;
 * the second covers files attached to words that more work follows. The messages are shared
 * constants, and the tests spread them into changed copies instead of altering them.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import type { TaskHelperMessage } from '../../conversation/tasks/types'
import { TaskHelperMessageList } from './TaskHelperMessageList'

const question: TaskHelperMessage = {
  id: 'q',
  role: 'user',
  content: '写一份方案',
  skills: [{ name: 'docs', type: 'mcp' }],
}
const status: TaskHelperMessage = { id: 's', role: 'status', content: '', status: 'running' }
const search: TaskHelperMessage = {
  id: 't',
  role: 'tool',
  content: '{"results": [{"title": "别处的做法"}]}',
  tool: { phase: 'result', toolName: 'web_search' },
}
const answer: TaskHelperMessage = {
  id: 'a',
  role: 'assistant',
  content: '方案写好了',
  artifacts: [{ storageKey: 'k', filename: '方案.docx' }],
}

test('a task is watched stage by stage, and leaves its answer where it was written', async () => {
  const onOpenToolPreview = vi.fn()
  // The question leads every time, so each call stands for a later state of the same conversation.
  const show = (isAnswering: boolean, ...messages: TaskHelperMessage[]) =>
    showForTest(
      <TaskHelperMessageList
        messages={[question, ...messages]}
        isAnswering={isAnswering}
        onOpenToolPreview={onOpenToolPreview}
      />,
    )
  const timeline = page.getByRole('button', { name: /^任务/ })

  show(true, status)
  await expect.element(page.getByRole('img', { name: '连接器：docs' })).toBeVisible()
  await expect.element(timeline).toHaveTextContent('任务待确认')
  await expect.element(page.getByRole('listitem')).toHaveTextContent('正在思考')

  // Unlike the bare status before, this one has a frame and a start time, and the title changes
  // from waiting to running with the time used.
  const running = { ...status, metadata: { hasSseFrame: true, startAtMs: Date.now() } }
  show(true, running, { ...search, content: '', streaming: true, tool: { phase: 'start', toolName: 'web_search' } })
  await expect.element(timeline).toHaveTextContent(/任务执行中.*已用时/)
  await page.getByRole('button', { name: '正在联网搜索' }).click()
  show(true, running, search)
  const stage = page.getByRole('button', { name: '正在思考' })
  await expect.element(stage).toHaveAttribute('aria-expanded', 'true')
  page.getByRole('button', { name: '联网搜索已完成' }).element().focus()
  await userEvent.keyboard('{Enter}')
  // Called exactly once, and with the finished title: the click on the search while it still ran
  // opened no preview.
  expect(onOpenToolPreview).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title: '联网搜索已完成' }))

  show(true, running, search, { ...answer, artifacts: [], streaming: true })
  const text = page.getByText('方案写好了')
  await expect.element(text).toBeVisible()
  // Keeps the element itself, to compare it once the task is done.
  const drawn = text.element()
  const copy = (group: string) =>
    page.getByRole('group', { name: group }).getByRole('button', { name: '复制', exact: true })
  await expect.element(copy('提问')).toBeInTheDocument()
  await expect.element(copy('回答')).not.toBeInTheDocument()

  // 65,200 ms are 65.2 s and show as 1 m 6 s, so part of a second counts as a whole one.
  show(false, { ...running, status: 'done', metadata: { elapsedMs: 65_200 } }, search, answer)
  await expect.element(timeline).toHaveTextContent('任务已完成・ 共用时 1 m 6 s')
  await expect.element(page.getByText('联网搜索已完成')).not.toBeInTheDocument()
  await page.getByRole('button', { name: '查看 1 个副产物' }).click()
  await expect.element(page.getByRole('button', { name: '打开 方案.docx' })).toBeVisible()
  await expect.element(copy('回答')).toBeVisible()
  // The same element, not merely the same text: the words weren't drawn again when they became the
  // answer.
  expect(text.element()).toBe(drawn)
})

test('files that belong to words in mid-task show with these words', async () => {
  const draft: TaskHelperMessage = { ...answer, id: 'd', content: '先给您看初稿', metadata: {} }
  // The search comes after the draft, so the draft isn't the last word and is shown within the
  // stages of the work.
  showForTest(<TaskHelperMessageList messages={[question, status, draft, search]} isAnswering />)
  await expect.element(page.getByText('先给您看初稿')).toBeVisible()
  await expect.element(page.getByRole('button', { name: /方案.docx/ })).toBeVisible()
})
