/*
 * Runs the input against a real editor in the browser and follows the highlight of a passage
 * through asking, replacing and selecting elsewhere. The chat is a stub, so no answer comes; the
 * test makes the replacement that an answer would lead to.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createStore } from 'zustand/vanilla'
import { showForTest } from '../../../shell/showForTest'
import { replaceSelection } from '../../document/edits'
import { createEditorExtensions } from '../../document/extensions'
import { AIEditorContext } from '../useAIEditor'
import { ChatInput } from './ChatInput'
import { QuestionDraft } from './QuestionDraft'

test('the passage that was asked about stays selected for the answer, and marked as long as it is', async () => {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  // Null from ask means that nothing speaks against the question, so the draft can treat it as
  // sent.
  const chat = { key: '', chatId: 1, ask: () => null, store: createStore(() => ({ isAnswering: false })) }
  const draft = new QuestionDraft({ chat, services: {}, hint: '' } as never)
  const rewrites = { store: createStore(() => ({ isWriting: false })) }
  showForTest(
    <AIEditorContext value={{ chat, draft, rewrites, editor } as never}>
      <ChatInput isResume={false} />
    </AIEditorContext>,
  )
  // Keys reach the field only once rendering has put it into the page.
  await expect.poll(() => draft.field.view.dom.isConnected).toBe(true)
  const marked = () => editor.view.dom.querySelector('.selection-highlight')?.textContent

  const askAbout = async (from: number, to: number): Promise<void> => {
    editor.commands.setTextSelection({ from, to })
    editor.commands.setTextSelectionHighlight()
    draft.askAbout('问的是它')
    await userEvent.keyboard('换个说法{Enter}')
    // The draft empties its text once the question is gone, which makes this the sign to go on.
    await expect.poll(() => draft.state.text).toBe('')
  }
  editor.commands.setContent('<p>前</p><p>一句话</p><p>后</p>')
  // The first paragraph takes positions 0 to 3, so the text of the second starts at 4 and its
  // three characters end at 7. The replacement below has three characters too, which is why the
  // same range fits again.
  await askAbout(4, 7)
  expect(marked()).toBe('一句话')
  replaceSelection(editor, '另一句')
  expect(editor.getText({ blockSeparator: '|' })).toBe('前|另一句|后')
  await askAbout(4, 7)
  // Position 2 is a bare cursor at the end of the first paragraph, so the passage is no longer
  // selected and its mark must go.
  editor.commands.setTextSelection(2)
  expect(marked()).toBeUndefined()
})
