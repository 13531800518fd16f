/*
 * Checks that a document which has just come takes the focus from the field, and that a key press
 * or an input event in between leaves the focus alone. A bare store stands in for the article, so
 * the test sets the phase by hand.
 */
import { Editor } from '@tiptap/core'
import { StarterKit } from '@tiptap/starter-kit'
import { afterEach, expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'
import { setArticle } from '../document/articleOf'
import type { OpenArticle } from '../document/OpenArticle'
import { beginInText } from './beginInText'

afterEach(() => document.body.replaceChildren())

const frame = () => new Promise(requestAnimationFrame)

test.each([
  ['nothing happens', 'none', true],
  ['a key is pressed', 'keydown', false],
  ['a text is put in without a key', 'beforeinput', false],
])('the document has just come, and %s (%s): it takes the focus: %s', async (_what, event, takesFocus) => {
  const field = document.body.appendChild(document.createElement('input'))
  const editor = new Editor({
    element: document.body.appendChild(document.createElement('div')),
    extensions: [StarterKit],
  })
  const store = createStore(() => ({ phase: 'loading', fileId: 'a' }))
  setArticle(editor, { store } as unknown as OpenArticle)
  field.focus()
  const end = beginInText(editor)
  store.setState({ phase: 'open' })
  // The phase is open by now, but the focus moves only in the next animation frame, so an event
  // here can still prevent it. These events don't bubble; listeners in the capture phase on the
  // document hear them all the same.
  field.dispatchEvent(new Event(event))
  await frame()
  await frame()
  expect(document.activeElement).toBe(takesFocus ? editor.view.dom : field)
  end()
  editor.destroy()
})
