/*
 * Sends Markdown through HTML into an editor and back, and checks both the spelling that returns
 * and that a second trip gives the same document. The same cases are then rendered by a plain
 * markdown-it, to see that other programs would read the written text alike. The tests share one
 * editor, and each setContent() discards the document before it, so texts must be taken from it
 * before the next one is set.
 */
import { Editor } from '@tiptap/core'
import MarkdownIt from 'markdown-it'
import { expect, test } from 'vitest'
import { createEditorExtensions } from '../extensions'
import { editorJsonToMarkdown, htmlToMarkdown, markdownToHtml } from '.'

/** Markdown, and how it comes back where it is written in another way. */
const texts: Record<string, string | [string, string]> = {
  'lines of one paragraph': '第一行\n第二行\n\n第二段',
  headings: '# 一级\n\n###### 六级\n\n####### 不是标题',
  'Chinese emphasis': '这是**重点**和*强调*，还有***两者***、~~删除~~、==标记==。',
  'emphasis in emphasis': '**粗体里有*斜体*的字**',
  'strong words in emphasis': ['*斜体里有**粗体***', '<em>斜体里有</em><strong>*粗体*</strong>'],
  'signs inside of words': 'snake_case_name 2 * 3 * 4 = 24',
  'stars that only others take for marks': ['a**b**c', 'a\\*\\*b\\*\\*c'],
  'half-written marks': '**没有写完\n\n`也没有\n\n[链接](https://a.example\n\n~~半个',
  'comparisons are no tags': ['a<b 和 c>d，<template> 与 x < y', 'a&lt;b 和 c>d，&lt;template> 与 x < y'],
  'inline code': '`<div>` 与 `__init__` 和 ``a`b`` 以及 `$&`、`a|b`',
  code: '```c++\n  int main() {\n\treturn 0; // **不是粗体** <b>\n}\n```',
  'code with fences in it': '````md\n```js\n1\n```\n````',
  'code that never ends': ['```js\nlet a = 1\n\nlet b', '```js\nlet a = 1\n\nlet b\n```'],
  diagram: '```mermaid\ngraph TD;\n  A-->B;\n```',
  'code between tildes': ['~~~text\n`a`\n~~~', '```text\n`a`\n```'],
  'text after code': '```\n1\n```\n\n后面的字',
  'nested lists': '- 一\n  - 二\n    1. 三\n    2. 四\n- 五',
  'lists of both kinds': '- 一\n- 二\n\n1. 三\n2. 四',
  'lists indented by two or four': ['1. 一\n    - 二\n2. 三\n  - 四\n3. 五', '1. 一\n   - 二\n2. 三\n   - 四\n3. 五'],
  'text and code under items': [
    '1. 一\n  说明\n2. 二\n  ```js\n  let a\n  ```\n3. 三',
    '1. 一\n   说明\n2. 二\n   ```js\n   let a\n   ```\n3. 三',
  ],
  'numbers of two digits': '9. 九\n10. 十\n    - 点\n\n      说明\n11. 十一',
  'numbers that begin later under an item': '- 一\n\n  3. 三\n  4. 四\n- 二',
  'numbers that jump': '2024. 甲\n2025. 乙\n\n<!-- -->\n\n2027. 丙\n      1. 一\n\n      <!-- -->\n\n      3. 三',
  'numbers that jump in a quote': '> 1. 一\n>\n> <!-- -->\n>\n> 3. 三',
  'things to do': '[ ] 待办\n\n- [x] 好了\n- [ ] 还没有',
  'a calculation': 'f(x) - 1 和 (a) + b',
  links: '[**官网**](https://a.example/x_(y)_z_?b=1&c=2) - 说明',
  picture: '![一_张_图](https://a.example/a_b_c.png)',
  'text in the line of a picture': ['![](https://a.example/a.png)- 一', '![](https://a.example/a.png)\n\n- 一'],
  table: '| 名称 | 值 |\n| --- | --- |\n| **a** | `x\\|y` |\n|  | 一<br>二 |',
  quotes: '> 一\n> 二\n>\n> - 三\n>\n> > 四',
  'raised text': ['水的注释[^1^]与 x^2^', '水的注释^1^与 x^2^'],
  'colours and lines': '<span style="color: rgb(239, 68, 68);">红</span> 和 <u>线</u>',
  rule: '一\n\n---\n\n二',
}

const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })

test.each(Object.entries(texts))('%s: goes round through HTML and document', (_name, text) => {
  // A text alone must come back sign for sign. A pair names the other spelling it returns in, as a
  // fence of tildes does, which comes back with backticks.
  const [source, written] = typeof text === 'string' ? [text, text] : text
  editor.commands.setContent(markdownToHtml(source, { breaks: true }))
  const html = editor.getHTML()
  const markdown = htmlToMarkdown(html, { breaks: true })
  expect.soft(markdown).toBe(written)
  editor.commands.setContent(markdownToHtml(markdown, { breaks: true }))
  // Even where the spelling has changed, the document must not: the HTML of the second trip equals
  // that of the first.
  expect.soft(editor.getHTML()).toBe(html)
  // The JSON writer starts from the document of the second trip, which the line above has found
  // equal to the first.
  editor.commands.setContent(markdownToHtml(editorJsonToMarkdown(editor.getJSON().content), { breaks: true }))
  // The order of evaluation matters: getText() runs before textOf(), which overwrites the editor's
  // content. Here the plain text is compared, not the HTML, and cases written with colours or
  // underlines are left out.
  if (!/<span|<u>/.test(written)) expect.soft(editor.getText()).toBe(textOf(html))
})

/**
 * Replaces the shared document, so whatever is still needed from it has to be read before this
 * call.
 */
function textOf(html: string): string {
  editor.commands.setContent(html)
  return editor.getText()
}

/**
 * Tags are let through because the writers use some themselves, such as "<br>" in a cell, and
 * single line ends become breaks as in the editor's own reading.
 */
const others = new MarkdownIt({ html: true, breaks: true })

/** What only the editor has, and what Markdown can't say. */
const OWN = /==|\^|<span/

// toString() joins a pair with a comma, so a sign in either the source or the written form
// excludes the case.
test.each(Object.entries(texts).filter(([, text]) => !OWN.test(text.toString())))(
  '%s: other programs read what is written',
  (_name, text) => {
    editor.commands.setContent(markdownToHtml(typeof text === 'string' ? text : text[0], { breaks: true }))
    const html = editor.getHTML()
    // Both writers run before the loop, whose first step replaces the document they read.
    const written = [htmlToMarkdown(html, { breaks: true }), editorJsonToMarkdown(editor.getJSON().content)]
    for (const markdown of written) {
      // markdown-it leaves a line end before "</code>" in a block of code. In the editor it would
      // count as one more line of the code and make the comparison fail.
      editor.commands.setContent(others.render(markdown).replaceAll('\n</code>', '</code>'))
      expect.soft(editor.getHTML(), markdown).toBe(html)
    }
  },
)

test('in a table empty cells stand in place of merged ones, and headings are plain', () => {
  editor.commands.setContent(`<table><tr><th colspan="2">a</th><th><h2>b</h2></th></tr>
    <tr><td rowspan="2">c</td><td>d</td><td>e</td></tr><tr><td>f</td><td>g</td></tr></table>`)
  const written = [htmlToMarkdown(editor.getHTML()), editorJsonToMarkdown(editor.getJSON().content)]
  // The cell "a" spans two columns, so an empty one follows it, and "c" spans two rows, so the
  // last row begins with an empty one. Thus the rows keep three cells each, and "b" has lost its
  // heading.
  const table = '| a |  | b |\n| --- | --- | --- |\n| c | d | e |\n|  | f | g |'
  expect(written).toEqual([table, table])
})
