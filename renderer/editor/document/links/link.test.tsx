import { Editor } from '@tiptap/core'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createEditorExtensions } from '../extensions'

function open(content = ''): Editor {
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions: createEditorExtensions(), content })
  onTestFinished(() => {
    editor.destroy()
    element.remove()
  })
  editor.view.focus()
  return editor
}

function paste({ view }: Editor, type: string, text: string): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData(type, text)
  view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

/** The words that are links, each with its address where that says more. */
const linksOf = ({ view }: Editor): string[] =>
  [...view.dom.querySelectorAll('a')].map((link) => {
    const address = decodeURI(link.getAttribute('href')!)
    return address === link.textContent ? address : `${link.textContent} ${address}`
  })

const WIKI = 'https://en.example.org/wiki/Foo_(bar)'

test.each([
  ['https://example.com/a（密码 8866）', ['https://example.com/a']],
  ['https://example.com/a提取码8866', ['https://example.com/a']],
  ['https://example.com。', ['https://example.com']],
  ['https://example.com/item/番茄炒蛋，很好吃', ['https://example.com/item/番茄炒蛋']],
  ['https://example.com/第3章.pdf', ['https://example.com/第3章.pdf']],
  ['https://example.com/?q=番茄&page=2#做法', ['https://example.com/?q=番茄&page=2#做法']],
  ['http://例子.中国/你好', ['http://例子.中国/你好']],
  ['https://fr.example.org/wiki/Café', ['https://fr.example.org/wiki/Café']],
  [WIKI, [WIKI]],
  [`(${WIKI})`, [WIKI]],
])('the link in %s ends where the address does', async (text, links) => {
  const pasted = open()
  paste(pasted, 'text/plain', text)
  expect.soft(linksOf(pasted)).toEqual(links)
  const typed = open()
  await userEvent.keyboard(`${text} `)
  expect.soft(linksOf(typed)).toEqual(links)
  expect(typed.getText()).toBe(`${text} `)
})

test.each(['', '## 资料\n\n- '])('pasted sentences have a link for each of their addresses: %j', (before) => {
  const editor = open()
  paste(
    editor,
    'text/plain',
    `${before}官网https://a.example/x、https://b.example，邮箱name@example.com。See https://c.example/d.`,
  )
  expect(linksOf(editor)).toEqual(['https://a.example/x', 'https://b.example', 'https://c.example/d'])
})

test('an address that is pasted over words becomes their link, without the full stop behind it', () => {
  const editor = open('<p>官网</p>')
  editor.commands.selectAll()
  paste(editor, 'text/plain', 'https://a.example/x')
  expect(linksOf(editor)).toEqual(['官网 https://a.example/x'])
  editor.commands.selectAll()
  paste(editor, 'text/plain', 'https://a.example/y。')
  expect(linksOf(editor)).toEqual(['官网 https://a.example/y'])
})

test('a link that comes as HTML keeps its address', () => {
  const editor = open()
  const link = '<a href="https://a.example/x（一）">https://a.example/x（一）</a>'
  paste(editor, 'text/html', `<p>${link}</p>`)
  expect(linksOf(editor)).toEqual(['https://a.example/x（一）'])
})
