import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createStore } from 'zustand/vanilla'
import type { ChatHistoryResponse, ChatStreamEvent } from '../../../../shared/service/editor'
import { showForTest } from '../../../shell/showForTest'
import { applyStreamEvent } from '../../chat/applyStreamEvent'
import { convertHistoryToMessages } from '../../chat/convertHistoryToMessages'
import { focusOn } from '../../document/cursor'
import { createEditorExtensions } from '../../document/extensions'
import type { Messages } from '../messageList'
import { AIEditorContext } from '../useAIEditor'
import { useMessageActions } from '../useMessageActions'
import { MessageList } from './MessageList'

const List = () => <MessageList onFileIdChange={() => {}} onMessageAction={useMessageActions()} />

function show(messages: Messages, editor?: Editor): void {
  const state = { messages, history: 'there' }
  const chat = { state, store: createStore(() => state) }
  showForTest(
    <AIEditorContext value={{ chat, editor } as never}>
      <List />
    </AIEditorContext>,
  )
}

const streamed = (...events: ChatStreamEvent[]): Messages =>
  [...events, { event: 'terminate' } as const].reduce<Messages>(
    (messages, event) => applyStreamEvent({ ...event, messageId: 1 }, messages),
    [],
  )

const answerOf = (choice: object) => [{ choices: [choice] }]

test.each([
  ['an object as a title', { answer: answerOf({ attachments: [{ title: {}, content: '文', start: '引言' }] }) }],
  ['no file among the files of a question', { question: { content: '问', attachments: [null] } }],
  ['no file among those of an answer', { answer: answerOf({ attachments: [null] }) }],
  ['files that are no list', { question: { content: '问', attachments: {} } }],
  ['an object as a question', { question: { content: {} } }],
])('a message of a wrong shape breaks alone: %s', async (_what, broken) => {
  const historyList = [
    { question: { content: '前一条' } },
    broken,
    { answer: answerOf({ content: { content: '后一条' } }) },
  ]
  show(convertHistoryToMessages({ code: 200, message: '', data: { chatId: 1, historyList } as ChatHistoryResponse }))
  for (const text of ['前一条', '这条消息无法显示', '后一条']) await expect.element(page.getByText(text)).toBeVisible()
})

test('the notice of a file is not listed, whatever its kind', async () => {
  const files = [{ fileId: 'p', title: '报告.pdf', contentType: 'application/pdf' }]
  show(streamed({ event: 'file', files }, { event: 'message', content: '做好了' }))
  await expect.element(page.getByText('做好了')).toBeVisible()
  expect(page.getByRole('group', { name: '回答' }).elements()).toHaveLength(1)
})

test('of two pictures each can be inserted, or both', async () => {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  const inserted = () => editor.getHTML().match(/\w(?=\.png)/g)
  const picture = (name: string) => ({ event: 'message', content: `${location.origin}/${name}.png` }) as const
  show(streamed(picture('a'), picture('b')), editor)
  await page.getByRole('button', { name: '插入这张图片' }).first().click()
  expect(inserted()).toEqual(['a'])
  await page.getByRole('button', { name: '插入这张图片' }).last().click()
  expect(inserted()).toEqual(['a', 'b'])
  await page.getByRole('button', { name: '插入到编辑器' }).click()
  expect(inserted()).toEqual(['a', 'b', 'a', 'b'])
})

test('whoever puts an answer into the text writes on behind it', async () => {
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions: createEditorExtensions(), content: '<p>前</p><p>尾</p>' })
  focusOn(editor)
  editor.commands.setTextSelection(2)
  show(streamed({ event: 'message', content: '回答' }), editor)
  await page.getByRole('button', { name: '插入到编辑器' }).click()
  await userEvent.keyboard('x')
  expect(editor.getText()).toBe('前回答x\n\n尾')
  editor.destroy()
  element.remove()
})
