/*
 * Checks code colouring through the rendered spans: first that colours follow their words through
 * edits around and inside the blocks, then that a grammar loaded later reaches code that is
 * already shown.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { createEditorExtensions } from './index'

const code = (text: string): string => `<pre><code class="language-js">${text}</code></pre>`

test('colours stay with their words, whatever is typed, joined or taken away around them', () => {
  const editor = new Editor({
    element: document.createElement('div'),
    extensions: createEditorExtensions(),
    content: `<p>一</p>${code('let a = 1')}<p>二</p>${code('// b')}`,
  })
  // Pairs the class of each coloured span with its text, in document order.
  const coloured = (): string[] =>
    [...editor.view.dom.querySelectorAll('pre span')].map(({ className, textContent }) => `${className} ${textContent}`)
  expect(coloured()).toEqual(['hljs-keyword let', 'hljs-number 1', 'hljs-comment // b'])
  editor.commands.insertContentAt(1, '前面')
  // The block's opening takes one position and `let a = 1` nine, so 10 is the end of the code,
  // where 1 grows to 123.
  editor.commands.insertContentAt(editor.state.doc.child(0).nodeSize + 10, '23')
  expect(coloured()).toEqual(['hljs-keyword let', 'hljs-number 123', 'hljs-comment // b'])
  const start = editor.state.doc.child(0).nodeSize
  editor
    .chain()
    .setTextSelection(start + 2)
    .updateAttributes('codeBlock', { language: 'plain' })
    .run()
  expect(coloured()).toEqual(['hljs-comment // b'])
  editor.commands.undo()
  // With the first block gone, the second must keep its colours at its new place.
  editor.commands.deleteRange({ from: start, to: start + editor.state.doc.child(1).nodeSize })
  expect(coloured()).toEqual(['hljs-comment // b'])
})

test('a rare language is coloured once it is loaded, also under its short name', async () => {
  const editor = new Editor({
    element: document.createElement('div'),
    extensions: createEditorExtensions(),
    content: '<pre><code class="language-hs">import Data.List</code></pre>',
  })
  // Loading is asynchronous, so the colour is waited for.
  await expect.poll(() => editor.view.dom.querySelector('.hljs-keyword')?.textContent).toBe('import')
})
