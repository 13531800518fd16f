/*
 * Checks in a real browser where an answer goes when the user inserts it into the document. It
 * takes the place of a selected passage if its own question was about that passage or the passage
 * was selected anew, and otherwise stands behind it. Each scene mounts the chat panel beside a
 * document of three paragraphs; the service is a fake, while the chat, the draft and the editor
 * are real.
 */
import { Editor } from '@tiptap/core'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createStore } from 'zustand/vanilla'
import { endShow, showForTest } from '../../shell/showForTest'
import { AnswerStream } from '../chat/AnswerStream'
import type { SendOptions } from '../chat/ChatApiService'
import { noteQuestion } from '../document/edits'
import { createEditorExtensions } from '../document/extensions'
import { ChatPanel } from './ChatPanel'
import { EditorChat } from './EditorChat'
import { QuestionDraft } from './input/QuestionDraft'
import { AIEditorContext } from './useAIEditor'

/** A document with its assistant, who answers 甲, 乙 and so on. */
async function show() {
  // Positions count the borders of paragraphs too: the first one covers 0 to 3, the second opens
  // at 3, and its three characters lie between 4 and 7.
  const editor = new Editor({
    element: document.createElement('div'),
    extensions: createEditorExtensions(),
    content: '<p>前</p><p>一句话</p><p>后</p>',
  })
  const answers = ['甲', '乙', '丙']
  const service = {
    getChatHistory: async () => ({ success: true, messages: [] }),
    // Hands out the next answer and ends the stream before it resolves. The content also serves as
    // message id, so the answers must differ.
    sendMessage: async ({ chatId }: { chatId: unknown }, { currentMessages, ...listeners }: SendOptions) => {
      const stream = new AnswerStream(chatId as number, currentMessages, listeners)
      const content = answers.shift()
      stream.take({ event: 'message', messageId: `${content}`, content })
      stream.take({ event: 'terminate', messageId: `${content}` })
      stream.end()
      return true
    },
  }
  const chat = new EditorChat({ chatId: crypto.randomUUID(), service })
  const article = { offerKept: () => {}, noteQuestion: () => {} }
  chat.writeInto(
    article as never,
    () => '',
    (isAbout) => noteQuestion(editor, isAbout),
  )
  const draft = new QuestionDraft({ chat, services: {}, hint: '' } as never)
  const rewrites = { store: createStore(() => ({ isWriting: false })) }
  showForTest(
    <AIEditorContext value={{ chat, draft, rewrites, editor } as never}>
      <ChatPanel isResume={false} />
    </AIEditorContext>,
  )
  // The keys typed later need the question's field in the page, and it gets there only after
  // rendering.
  await expect.poll(() => draft.field.view.dom.isConnected).toBe(true)
  // Without arguments this selects 一句话, the whole second paragraph.
  const select = (from = 4, to = 7): void => void editor.commands.setTextSelection({ from, to })
  // Types a question and waits until the answer is complete and the draft is empty again; a text
  // left in the draft keeps the poll going. With a quote, the passage is highlighted first and the
  // question is about it.
  const ask = async (quote = ''): Promise<void> => {
    if (quote) editor.commands.setTextSelectionHighlight()
    draft.askAbout(quote)
    await userEvent.keyboard('问{Enter}')
    await expect.poll(() => chat.state.isAnswering || draft.state.text).toBeFalsy()
  }
  const insert = (answer: string): Promise<void> =>
    page
      .getByRole('group', { name: '回答' })
      .filter({ hasText: answer })
      .getByRole('button', { name: '插入到编辑器' })
      .click()
  return { editor, select, ask, insert }
}
afterEach(endShow)

type Scene = Awaited<ReturnType<typeof show>>

test.each<[string, (scene: Scene) => Promise<unknown>, string]>([
  ['the question was about it', async ({ ask, insert }) => [await ask('一句话'), await insert('甲')], '前|甲|后'],
  [
    'a later question was not about it',
    async ({ ask, insert }) => [await ask('一句话'), await ask(), await insert('乙')],
    '前|一句话乙|后',
  ],
  ['no question was about it', async ({ ask, insert }) => [await ask(), await insert('甲')], '前|一句话甲|后'],
  [
    'only a later question was about it',
    async ({ ask, select, insert }) => [await ask(), select(), await ask('一句话'), await insert('甲')],
    '前|一句话甲|后',
  ],
  [
    'it was brought back for another answer',
    async ({ editor, ask, select, insert }) => {
      // 甲 answers a question without a quote, 乙 one about the passage. 乙 replaces the passage and
      // undo brings it back; 甲 must then stand behind it, since its own question wasn't about it.
      await ask()
      select()
      await ask('一句话')
      await insert('乙')
      editor.commands.undo()
      await insert('甲')
    },
    '前|一句话甲|后',
  ],
  [
    'it was selected anew',
    async ({ ask, select, insert }) => [await ask(), await ask('一句话'), select(2), select(), await insert('甲')],
    '前|甲|后',
  ],
])('an answer takes the place of a selected passage, or stands behind it: %s', async (_what, act, after) => {
  const scene = await show()
  scene.select()
  await act(scene)
  // The separator shows the paragraphs: 前|甲|后 means that the passage was replaced, 前|一句话甲|后 that
  // it was kept.
  expect(scene.editor.getText({ blockSeparator: '|' })).toBe(after)
})

test('the passage that was asked about stays marked as long as it is selected', async () => {
  const { editor, select, ask } = await show()
  const marked = () => editor.view.dom.querySelector('.selection-highlight')?.textContent
  select()
  await ask('一句话')
  expect(marked()).toBe('一句话')
  // A bare cursor behind 前, so the passage is no longer selected.
  select(2, 2)
  expect(marked()).toBeUndefined()
})
