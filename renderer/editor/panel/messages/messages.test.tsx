/*
 * Draws messages in a browser through the same lookup by type that the panel uses, and checks what
 * the reader sees. One table covers content that is sparse or malformed; two more tests cover
 * opening an article and the memory of closed thoughts.
 */
import { createElement } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showForTest } from '../../../shell/showForTest'
import type { ChatContent, EditorChatMessage, MessageType } from '../../chat/EditorChatMessage'
import { getMessageRenderer } from './messageRenderers'

/**
 * Shared by the tests here and not reset between them.
 */
const handlers = { onFileIdChange: vi.fn(), onMessageAction: vi.fn() }

/**
 * Builds a complete message of the assistant; whatever is in "more" comes last and so wins, such
 * as another status.
 */
function show(type: MessageType, content: ChatContent, more: Partial<EditorChatMessage> = {}): void {
  const message: EditorChatMessage = {
    id: 'answer',
    role: 'assistant',
    type,
    status: 'complete',
    timestamp: new Date(),
    content,
    metadata: {},
    ...more,
  }
  showForTest(createElement(getMessageRenderer(type), { ...handlers, message }))
}

const article = { title: '题目', content: '正文', isGenerating: false }
/**
 * It has no address, so its tile shows the name without a way to open or save it.
 */
const pdf = { fileId: 'p', fileName: 'a.pdf', contentType: 'application/pdf' }

// The stored call has no status and counts as a success, with 2345 ms shown as 2.3s. Of the two
// sources the number 7 is dropped, while the other keeps its title and loses its address, which
// leaves one.
test.each<[string, MessageType, ChatContent, string]>([
  ['an answer that is only a file', 'file', { attachments: [pdf] }, 'a.pdf'],
  ['a file beside a text', 'complex', { text: '看附件', attachments: [pdf] }, 'a.pdf'],
  ['an article that no document holds', 'article', { article }, '正文'],
  [
    'a stored tool call',
    'tool_call',
    { toolCall: { name: 'weather', elapsedTime: 2345 } },
    'weather (2.3s) · 执行成功',
  ],
  ['a message without its content', 'system', {}, '[系统消息内容缺失]'],
  [
    'hostile sources',
    'search',
    { search: { searchResults: [{ title: '<b>a</b>', url: 'javascript:1' }, 7] } },
    '1篇溯源',
  ],
])('shows %s', async (_what, type, content, text) => {
  show(type, content)
  await expect.element(page.getByText(text)).toBeVisible()
})

test('an article opens its document, not another file of the answer', async () => {
  // The PDF comes first on purpose: taking the first attachment would report "p" instead of "d".
  show('article', { article, attachments: [pdf, { fileId: 'd', contentType: 'text/markdown' }] })
  await page.getByRole('button', { name: /题目/ }).click()
  expect(handlers.onFileIdChange).toHaveBeenCalledWith('d')
})

test('thoughts that the reader has closed stay closed when the answer turns out to be an article', async () => {
  const thinkingChain = { steps: [], totalTime: 0, currentStep: '先想一想' }
  show('thinking_chain', { thinkingChain }, { status: 'thinking' })
  await expect.element(page.getByText('先想一想')).toBeVisible()
  await page.getByRole('button', { name: 'AI正在思考...' }).click()
  // Both messages have the id "answer", by which the panel remembers what was closed. That memory
  // lives as long as the module, so a test added after this one needs another id to find its
  // thoughts open. A total time of 0 leaves the title without a duration.
  show('article', { thinkingChain, article })
  await expect.element(page.getByRole('button', { name: 'R7 思考已完毕' })).toHaveAttribute('aria-expanded', 'false')
})
