/*
 * Shows the message list in a browser with messages made the way the program makes them, from a
 * history or from stream events, and checks what is visible and what the insert buttons do to a
 * real document editor. `show` supplies a chat with just the state the list needs. The insertion
 * tests mount the editor in the page, since they type an "x" afterwards to find out where the
 * cursor ended up.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createStore } from 'zustand/vanilla'
import type { ChatHistoryResponse, ChatStreamEvent } from '../../../../shared/service/editor'
import { showForTest } from '../../../shell/showForTest'
import { applyStreamEvent } from '../../chat/applyStreamEvent'
import { createUserMessage } from '../../chat/chatMessages'
import { convertHistoryToMessages } from '../../chat/convertHistoryToMessages'
import { focusOn } from '../../document/cursor'
import { createEditorExtensions } from '../../document/extensions'
import type { Messages } from '../messageList'
import { AIEditorContext } from '../useAIEditor'
import { useMessageActions } from '../useMessageActions'
import { MessageList } from './MessageList'

/**
 * `useMessageActions` is called in a component of its own because `show` provides the context
 * around it.
 */
const List = () => <MessageList onFileIdChange={() => {}} onMessageAction={useMessageActions()} />

function show(messages: Messages, editor?: Editor): void {
  const state = { messages, history: 'there' }
  // The same object is offered directly and through a store, for readers of either kind.
  const chat = { state, store: createStore(() => state) }
  showForTest(
    <AIEditorContext value={{ chat, editor } as never}>
      <List />
    </AIEditorContext>,
  )
}

/**
 * Folds the events into messages as if they had arrived one after the other. They share the id 1,
 * so they belong to one answer, and the added `terminate` ends it.
 */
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
  // The broken entry stands between two good ones, so the test sees that neither what comes before
  // nor what comes after is lost.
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
  // Exactly one answer: the event with the file must not add a second group.
  expect(page.getByRole('group', { name: '回答' }).elements()).toHaveLength(1)
})

test('of two pictures each can be inserted, or both', async () => {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  // The letter before ".png" in each address, in document order: two pictures give "a" and "b".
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
  // Right behind the one character of the first paragraph.
  editor.commands.setTextSelection(2)
  show(streamed({ event: 'message', content: '回答' }), editor)
  await page.getByRole('button', { name: '插入到编辑器' }).click()
  await userEvent.keyboard('x')
  // The "x" lands behind the inserted words and not at the old cursor place; paragraphs are joined
  // by an empty line.
  expect(editor.getText()).toBe('前回答x\n\n尾')
  editor.destroy()
  element.remove()
})

const QUOTE = { quote: '一句话' }
const PICTURE = { articleImageUrl: `${location.origin}/b.png` }
const IMG = `<img src="${PICTURE.articleImageUrl}">`

// « and » mark the selection in the document and are taken out before the test begins. Cases
// without marks start with the first node selected, a picture. What the question was about decides
// whether the selection stays: a quoted sentence or the source picture is kept, anything else is
// replaced.
test.each([
  [
    'behind the paragraph of its sentence',
    '<p>前。«一句话»。后。</p><p>尾</p>',
    QUOTE,
    '<p>前。一句话。后。</p><img><p>x</p><p>尾</p>',
  ],
  ['behind its heading', '<h2>«一句话»</h2><p>尾</p>', QUOTE, '<h2>一句话</h2><img><p>x</p><p>尾</p>'],
  [
    'behind its line, which was selected with its end',
    '<p>«一句话</p><p>»尾</p>',
    QUOTE,
    '<p>一句话</p><img><p>x</p><p>尾</p>',
  ],
  [
    'behind the text of its item',
    '<ul><li><p>«一句话»</p></li></ul>',
    QUOTE,
    '<ul><li><p>一句话</p><img><p>x</p></li></ul><p></p>',
  ],
  ['behind the picture that it was made of', `${IMG}${IMG}<p>尾</p>`, PICTURE, '<img><img><p>x</p><img><p>尾</p>'],
  ['in place of an older picture', `${IMG}<p>尾</p>`, QUOTE, '<img><p>x</p><p>尾</p>'],
  ['in place of a word', '<p>前«一句话»后</p>', {}, '<p>前</p><img><p>x后</p>'],
])('a drawn picture comes %s, and one writes on behind it', async (_what, html, about, after) => {
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions: createEditorExtensions(), content: html })
  // The first mark is deleted before the second is looked for, so both places fit the text without
  // marks: in "前«一句话»后" they are 2 and 5.
  const [from = 0, to = 0] = ['«', '»'].map((mark) => {
    let place: number | undefined
    editor.state.doc.descendants(({ text = '' }, at) => {
      if (text.includes(mark)) place = at + text.indexOf(mark)
    })
    if (place !== undefined) editor.view.dispatch(editor.state.tr.delete(place, place + 1))
    return place
  })
  focusOn(editor)
  // Without marks both places are 0, which is no text position, so the node there is selected
  // instead.
  if (to > 0) editor.commands.setTextSelection({ from, to })
  else editor.commands.setNodeSelection(0)
  // The question stands before the answer, as it carries the quote or the picture that the answer
  // was made from.
  const question = createUserMessage('画', 1, about)
  show([question, ...streamed({ event: 'message', content: `${location.origin}/a.png` })], editor)
  await page.getByRole('button', { name: '插入到编辑器' }).click()
  await userEvent.keyboard('x')
  // Attributes are stripped, so that the comparison is about the order of the elements alone.
  expect(editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')).toBe(after)
  editor.destroy()
  element.remove()
})
