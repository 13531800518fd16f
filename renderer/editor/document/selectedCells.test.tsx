/*
 * Selects part of a table, as a drag would, and checks that reading the text, copying it as plain
 * text or Word HTML, and indenting it all take in the chosen cells and leave the first column out.
 */
import { Editor } from '@tiptap/core'
import { CellSelection } from '@tiptap/pm/tables'
import { expect, test } from 'vitest'
import { getSelectedText } from './edits'
import { selectedText } from './export/plainText'
import { selectionToWordHtml } from './export/wordHtml'
import { createEditorExtensions } from './extensions'

test('what is done with selected cells is done with each of them', () => {
  const row = (...cells: string[]): string => `<tr>${cells.map((cell) => `<td><p>${cell}</p></td>`).join('')}</tr>`
  const content = `<table>${row('甲', '一', '二')}${row('乙', '三', '四')}</table>`
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions(), content })
  // Filled in document order: 甲 0, 一 1, 二 2, 乙 3, 三 4, 四 5. A cell selection from 1 to 5 is a
  // rectangle, columns two and three of both rows, so 乙 stays out although it lies between the
  // ends.
  const cells: number[] = []
  editor.state.doc.descendants(({ type }, at) => {
    if (type.name === 'tableCell') cells.push(at)
  })
  // from the first to the last, as somebody drags
  editor.view.dispatch(editor.state.tr.setSelection(CellSelection.create(editor.state.doc, cells[1]!, cells[5])))

  expect(getSelectedText(editor)).toBe('一\n二\n三\n四')
  expect(selectedText(editor.state)).toBe('一\t二\n三\t四')
  const copied = document.createElement('div')
  copied.innerHTML = selectionToWordHtml(editor)
  expect([...copied.querySelectorAll('table tr')].map(({ textContent }) => textContent)).toEqual(['一二', '三四'])
  editor.commands.indent()
  const indented = [...editor.view.dom.querySelectorAll('[data-indent]')]
  expect(indented.map(({ textContent }) => textContent).join('')).toBe('一二三四')
  editor.destroy()
})
