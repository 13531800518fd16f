/*
 * Presses Tab at the end of a block in a real browser, then types x, which shows both the new
 * indentation and that the focus stayed in the editor.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createEditorExtensions } from './index'

test.each([
  ['a paragraph', '<p>字</p>', '<p data-indent="1">字x</p>'],
  ['a heading', '<h2>字</h2>', '<h2 data-indent="1">字x</h2><p></p>'],
  ['an item', '<ul><li><p>字</p></li></ul>', '<ul><li data-indent="1"><p>字x</p></li></ul><p></p>'],
  ['code', '<pre><code>字</code></pre>', '<pre><code>字  x</code></pre><p></p>'],
  ['the last level', '<p data-indent="8">字</p>', '<p data-indent="8">字x</p>'],
])('Tab stays in the text: %s', async (_where, before, after) => {
  // Only an element attached to the page can take the focus and the keys.
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions: createEditorExtensions(), content: before })
  // Steps back over the closing ends to stand behind the text: one for a plain block, three for
  // paragraph, item and list.
  editor.commands.setTextSelection(editor.state.doc.firstChild!.nodeSize - (before.startsWith('<ul') ? 3 : 1))
  editor.view.focus()
  await userEvent.keyboard('{Tab}x')
  expect(editor.getHTML().replace(/ class="[^"]*"/g, '')).toBe(after)
  editor.destroy()
  element.remove()
})
