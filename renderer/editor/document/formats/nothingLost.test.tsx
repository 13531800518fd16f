/*
 * Reads Markdown into a live editor, compares the document with an expected outline in HTML, then
 * writes it as Markdown from the editor's HTML and from its JSON, and reads both again to see that
 * the outline is unchanged. One editor serves the whole run: read() and setContent() replace its
 * content, while outline() and the writers take whatever it holds at that moment, so the order of
 * calls inside a test matters. Further cases begin with HTML, compare the reading with sample
 * answers, or limit the time that long runs of signs may take.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { REAL_ANSWERS } from '../../../markdown/realAnswers'
import { createEditorExtensions } from '../extensions'
import { markdownBlocks } from '../writing/readBlocks'
import { editorJsonToMarkdown, htmlToMarkdown, markdownToHtml } from '.'

const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })

/** The document's HTML with the attributes that carry a text, and without the tags of paragraphs. */
const outline = (): string =>
  editor
    .getHTML()
    .replace(/ (?!(?:href|src|alt|title|start)=)[\w-]+="[^"]*"|<\/?(?:colgroup|col|tbody)\b[^>]*>/g, '')
    .replaceAll('<p></p>', '')
    .replaceAll('</p><p>', '¶')
    .replace(/<\/?p>/g, '')

/**
 * The blocks are built with the editor's own schema and go in as JSON, so this way of reading
 * doesn't pass through HTML. The document stays in the editor afterwards, and callers rely on that
 * when they ask for its text or JSON.
 */
function read(markdown: string): string {
  editor.commands.setContent(markdownBlocks(editor.schema, markdown).map((block) => block.toJSON() as object))
  return outline()
}

/**
 * The editor must already hold the document that the expected outline describes, because the
 * writers start from it and not from the argument.
 */
function expectToComeBack(expected: string): void {
  // Both texts are made before the loop, since read() replaces the document that they are written
  // from.
  const written = [htmlToMarkdown(editor.getHTML(), { breaks: true }), editorJsonToMarkdown(editor.getJSON().content)]
  // A soft expectation lets the second writer be checked even if the first one fails, and the
  // Markdown as message shows which text was read wrongly.
  for (const markdown of written) expect.soft(read(markdown), markdown).toBe(expected)
}

const WEB = 'https://a.example/'
const link = (text: string, address = WEB): string => `<a href="${address}">${text}</a>`
/**
 * The text is put in as HTML, so a case has to escape its own signs, as "&lt;b&gt;" in the
 * indented code.
 */
const code = (text: string): string => `<pre><code>${text}</code></pre>`
const row = (tag: string, ...cells: string[]): string =>
  `<tr>${cells.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`

/** Markdown and the document that it becomes. A text alone stays as it is. */
const texts: Record<string, string | [string, string]> = {
  'brackets that are no link': '[公司名称](盖章)，handlers[i](event)',
  'addresses that lead nowhere': '[说明](./_docs_/a.md)、[上文](#一)、![图](logo.png)、[x](javascript:go())',
  'tags with such addresses': ['<a href="#top">顶部</a> <img src="a.png">', '顶部(#top) &lt;img src="a.png"&gt;'],
  'a link around code': [`[\`run()\` 的说明](${WEB})`, link('<code>run()</code> 的说明')],
  'a link around a picture': [`[![状态](${WEB}a.svg)](${WEB})`, `<img src="${WEB}a.svg" alt="状态">${link(WEB)}`],
  'the same in tags': [
    `<a href="${WEB}">\n<img src="${WEB}a.svg" alt="">\n</a>`,
    `<img src="${WEB}a.svg" alt="">${link(WEB)}`,
  ],
  'a link without words': [`[](${WEB})`, link(WEB)],
  'a link with brackets and a title': [`[见[1]](${WEB} '题')`, `<a href="${WEB}" title="题">见[1]</a>`],
  'a bracket in an address': [`[一](<${WEB}a)b>)`, link('一', `${WEB}a)b`)],
  'signs in a bare address': [`${WEB}_a_/?b==c==&copy=1`, `${WEB}_a_/?b==c==&amp;copy=1`],
  'lines of HTML that begin like a word about tags': [
    '<ul>\n<li>标签管理</li>\n<li>是否完成</li>\n</ul>',
    '<ul><li>标签管理</li><li>是否完成</li></ul>',
  ],
  'a line about a tag that ends in one': [
    '<div> 是块级元素，写作 <div></div>',
    '&lt;div&gt; 是块级元素，写作 &lt;div&gt;&lt;/div&gt;',
  ],
  'underlined words with their blanks': ['He <u> is </u> late.', 'He <u>is </u>late.'],
  powers: 'a^2 + b^2，x^2+y^2，a ^ b ^ c，^_^',
  'raised text': ['x^2^y、Na^+^、注[^见 1^]', 'x<sup>2</sup>y、Na<sup>+</sup>、注<sup>见 1</sup>'],
  comparisons: 'a == 1 或 b == 2，x==1或y==2',
  'blanks to fill in': '____年__月__日，__年__月__日，姓名：__，年龄：__。',
  'labels right before figures': [
    '**差额：**616 元 ｜ **难度：**A，2**n + 3**n，（长）**2+（宽）**2',
    '<strong>差额：</strong>616 元 ｜ <strong>难度：</strong>A，2**n + 3**n，（长）**2+（宽）**2',
  ],
  'stars and waves': '*.js, *.ts 和 ~~ 好 ~~',
  formulas: String.raw`\(x\)、\[ a \\ b \]、$\{a\}_{i} + {b}_{j}$`,
  'formulas whose lines begin with a sign': [
    String.raw`$$<br>x = a<br>- b<br>+ c<br>$$<br><br>1. \[<br>   \sqrt{a}<br>   + b<br>   \]<br><br>$$ 中档<br>- $$$ 高档`.replaceAll(
      '<br>',
      '\n',
    ),
    String.raw`$$ x = a - b + c $$<ol><li>\[ \sqrt{a} + b \]</li></ol>$$ 中档<ul><li>$$$ 高档</li></ul>`,
  ],
  'escaped signs': [String.raw`\*不斜\* \[1\] \`a\` C:\dir \\`, '*不斜* [1] `a` C:\\dir \\'],
  'escaped beginnings': ['\\# 一\n\\- 二\n2024\\. 三\n\\> 四\n\\---', '# 一<br>- 二<br>2024. 三<br>&gt; 四<br>---'],
  'letters of icon fonts': '\uE0000\uE001 \uE002 `',
  'numbers with text between them': [
    '1. 一\n\n说明\n\n2. 二',
    '<ol><li>一</li></ol>说明<ol start="2"><li>二</li></ol>',
  ],
  years: ['2024. 这一年\n2026. 那一年', '<ol start="2024"><li>这一年</li></ol><ol start="2026"><li>那一年</li></ol>'],
  'a one for every number': ['1. 一\n1. 二', '<ol><li>一</li><li>二</li></ol>'],
  'numbers with a bracket': ['1) 一\n2) 二\n\n说明', '<ol><li>一</li><li>二</li></ol>说明'],
  'numbers with another sign': [
    '1. 背景\n1) 市场规模\n2) 用户画像\n2. 目标',
    '<ol><li>背景</li></ol><ol><li>市场规模</li><li>用户画像</li></ol><ol start="2"><li>目标</li></ol>',
  ],
  'rules of other signs': ['一\n\n* * *\n\n二\n___\n三\n\n****', '一<hr>二<hr>三<hr>'],
  'a rule behind a list': ['- 一\n\n* * *\n\n- 二', '<ul><li>一</li></ul><hr><ul><li>二</li></ul>'],
  'longer lines to write on': '____<br>姓名：<br>________',
  'a number too long for a list': '13800138000. 电话',
  'a picture as an item': [`3. ![](${WEB})\n4. 四`, `<ol start="3"><li><img src="${WEB}" alt=""></li><li>四</li></ol>`],
  'a fence right behind the mark': ['- ```\n  a\n  ```\n- 二\n\n三', `<ul><li>${code('a')}</li><li>二</li></ul>三`],
  'a quote under an item': ['- 一\n  > 二', '<ul><li>一<blockquote>二</blockquote></li></ul>'],
  'a fence in a quote': ['> ```\n> # *a*\n> ```', `<blockquote>${code('# *a*')}</blockquote>`],
  'words behind a fence': ['```js 第一个例子\na\n```', `第一个例子${code('a')}`],
  'indented code': ['一\n\n    /* a */ <b>\n    - c', `一${code('/* a */ &lt;b&gt;\n- c')}`],
  'indented prose': ['    这是**正文**', '这是<strong>正文</strong>'],
  'a row of dashes': ['| a | b |\n| - | - |\n| - | - |', `<table>${row('th', 'a', 'b')}${row('td', '-', '-')}</table>`],
  'a table without edges': [
    'a | b\n--|--\n`x|y` | 2',
    `<table>${row('th', 'a', 'b')}${row('td', '<code>x|y</code>', '2')}</table>`,
  ],
  'bars that are no table': '| - | - |<br>|x| = 3<br>|y| = 4',
}

test.each(Object.entries(texts))('%s: read, and written by both writers', (_name, text) => {
  // A text alone serves twice: with line ends for "<br>" it is the input, and unchanged it is the
  // expected outline. So "____<br>姓名：<br>________" is read as three lines and must give two
  // breaks.
  const [markdown, expected] = typeof text === 'string' ? [text.replaceAll('<br>', '\n'), text] : text
  expect(read(markdown)).toBe(expected)
  // This works on the document that read() has just left in the editor.
  expectToComeBack(expected)
})

/** Documents know no keys, and a star before a blank begins a point. */
const IS_READ_OTHERWISE = /<kbd>|^\* /
/**
 * Picks the sample answers by how their kind begins. A kind with another beginning is skipped
 * silently, so renaming kinds can remove cases without a failure.
 */
const SIGNS = /^(?:powers and|emphasis|stars and lines|tags that)/
/**
 * Cuts a text into runs of digits, runs of letters and single other signs, and drops blanks and
 * bullets: "ab12, c" becomes "ab 12 , c". Two texts that differ just in spacing or list points are
 * therefore equal. The fallback covers a text without a single piece, where match() gives null.
 */
const piecesOf = (text: string): string => (text.match(/\p{N}+|\p{L}+|[^\s•]/gu) ?? []).join(' ')

test.each(REAL_ANSWERS.filter(({ kind, text }) => SIGNS.test(kind) && !IS_READ_OTHERWISE.test(text)))(
  'signs mean what they mean in an answer: $text',
  ({ text, shown, marked }) => {
    // Kept for the end of the test, where the written Markdown has to lead back to this same
    // outline.
    const html = read(text)
    expect(piecesOf(editor.getText())).toBe(piecesOf(shown))
    // What is parsed into a template stays inert, so pictures in a sample aren't loaded. It also
    // leaves the editor's document alone, which is still needed below.
    const page = document.createElement('template')
    page.innerHTML = markdownToHtml(text, { breaks: true, speaksOfTags: true })
    // The marks come in document order, and a nested one is listed separately after the one around
    // it, so the expected list must follow the same order.
    expect([...page.content.querySelectorAll('strong, em, del')].map((one) => one.textContent)).toEqual(marked)
    expectToComeBack(html)
  },
)

// These cases begin as HTML, so signs such as "**不粗**" are plain text in the document, and the
// writers have to spell them so that they aren't read as marks.
test.each([
  String.raw`\\server\*.txt 和 \_ 与 \(`,
  '**不粗** ==不亮== x^2^ &amp;lt; &lt;b&gt;',
  `[不是链接](${WEB})!${link('是]')}- 一`,
  'a<strong>b</strong>c<mark>d</mark>e <em>一<br>二</em> <s>~</s>',
  '```<br>| a | b |<br>| c | d |',
  '1) 一<br>* * *<br>___',
  `<h2>1. *一*</h2><table>${row('th', '`', '`')}${row('td', 'a\\|b', '*一<br>二*')}</table>`,
  `<img src="${WEB}a(.png" alt="[一" title="&quot;题&quot;">`,
])('what is written as %s comes back from Markdown', (html) => {
  editor.commands.setContent(html)
  // The expected outline is what the editor made of the HTML, not the HTML itself. It is taken
  // before the writers' texts are read, as those readings replace the content.
  expectToComeBack(outline())
})

test('a picture has no empty line before it', () => {
  const picture = `![](${WEB}a.png)`
  editor.commands.setContent(
    markdownBlocks(
      editor.schema,
      `一\n\n${picture}\n\n${picture} 二\n\n三\n${picture}\n${picture}\n\n- ${picture}`,
    ).map((block) => block.toJSON() as object),
  )
  // outline() would remove empty paragraphs, the very thing looked for here, so the editor's full
  // HTML is used and just the attributes are cut off.
  const html = editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')
  // A picture ends the paragraph it stands in: the one before "二" becomes a block of its own, and
  // "二" a paragraph behind it. Empty paragraphs are expected in two places, before the picture in
  // the list item and at the end of the document.
  expect(html).toBe('<p>一</p><img><img><p>二</p><p>三</p><img><img><ul><li><p></p><img></li></ul><p></p>')
})

test('code without a language is exported without one', () => {
  read('```\na\n```')
  // outline() strips attributes such as class, so a language added to the block could go unnoticed
  // there. The exact Markdown shows it.
  expect(editorJsonToMarkdown(editor.getJSON().content)).toBe('```\na\n```')
})

test.each(['[', '![a](', '](', '> ', '- ', ' ', '| ', '*a ', '^a ', '\\[ ', '$', '<a href="a">', '`` ` '])(
  'a long run of %j is read in a moment',
  (signs) => {
    const start = performance.now()
    // Signs of different length give runs of about the same size: five characters are repeated
    // 40,000 times, and for twelve repeat() cuts the fraction off, which leaves 16,666. The run
    // follows "| a |", where the second line of a table would stand, and the "x" keeps a run of
    // blanks from being an empty line.
    markdownToHtml(`| a |\n${signs.repeat(200_000 / signs.length)}x`)
    // The limit is wide enough for a slow machine, but work that grows with the square of 200,000
    // signs comes to some 40 billion steps and would exceed it.
    expect(performance.now() - start).toBeLessThan(5000)
  },
)
