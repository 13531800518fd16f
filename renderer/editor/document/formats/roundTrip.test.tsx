import { Editor } from '@tiptap/core'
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
  'marks inside of words': 'snake_case_name 2 * 3 * 4 = 24 a**b**c',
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
  'lists indented by four': ['1. 一\n    - 二\n2. 三', '1. 一\n  - 二\n2. 三'],
  'text and code under items': '1. 一\n  说明\n2. 二\n  ```js\n  let a\n  ```\n3. 三',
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
  const [source, written] = typeof text === 'string' ? [text, text] : text
  editor.commands.setContent(markdownToHtml(source, { breaks: true }))
  const html = editor.getHTML()
  const markdown = htmlToMarkdown(html, { breaks: true })
  expect.soft(markdown).toBe(written)
  editor.commands.setContent(markdownToHtml(markdown, { breaks: true }))
  expect.soft(editor.getHTML()).toBe(html)
  editor.commands.setContent(markdownToHtml(editorJsonToMarkdown(editor.getJSON().content), { breaks: true }))
  if (!/<span|<u>/.test(written)) expect.soft(editor.getText()).toBe(textOf(html))
})

function textOf(html: string): string {
  editor.commands.setContent(html)
  return editor.getText()
}
