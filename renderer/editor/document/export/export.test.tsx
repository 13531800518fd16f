/*
 * Checks what leaves the editor: Word files, HTML for word processors, plain text, Markdown and
 * file names. For Word files wordOf() opens an editor with the content, writes the file, unpacks
 * it again and gives back its main part as XML, which valuesOf() searches for attributes in
 * document order. The copy tests select by position in an open editor and look at the HTML or text
 * made from it.
 */
import { type Content, Editor } from '@tiptap/core'
import JSZip from 'jszip'
import { expect, onTestFinished, test } from 'vitest'
import { createEditorExtensions } from '../extensions'
import { editorJsonToMarkdown, htmlToMarkdown } from '../formats'
import { contextOf } from '../instanceContext'
import { sanitizeFileName } from './fileNames'
import { selectedText } from './plainText'
import { writeDocx } from './word/exportToDocx'
import { documentToWordHtml, selectionToWordHtml } from './wordHtml'

function open(content: Content, title = '手册'): Editor {
  const element = document.createElement('div')
  const editor = new Editor({ element, content, extensions: createEditorExtensions() })
  contextOf(editor).set({ editorTitle: { value: title } })
  onTestFinished(() => editor.destroy())
  return editor
}

/**
 * `read` gives an empty string for a part that the archive lacks, so an expectation fails on the
 * content and not on a missing file.
 */
async function wordOf(content: Content, title?: string) {
  const file = await JSZip.loadAsync(await (await writeDocx(open(content, title))).arrayBuffer())
  const read = async (name: string): Promise<string> => (await file.file(name)?.async('string')) ?? ''
  const page = new DOMParser().parseFromString(await read('word/document.xml'), 'text/xml')
  return { page, read, names: Object.keys(file.files) }
}

const valuesOf = (page: Document | Element, tag: string, name = 'w:val'): (string | null)[] =>
  [...page.getElementsByTagName(tag)].map((element) => element.getAttribute(name))

test('every numbered list of a Word file begins at 1; nested ones belong to it', async () => {
  const item = (text: string, more = '') => `<li><p>${text}</p>${more}</li>`
  const first = `<ol>${item('一', `<ol>${item('甲')}</ol>`)}${item('二')}</ol>`
  const { page } = await wordOf(`${first}<ul>${item('点')}</ul><ol>${item('三')}</ol>`)
  // One id for each numbered paragraph, in the order 一, 甲, 二, 点, 三. The nested 甲 shares the id of
  // its outer list and differs by its level alone.
  const [one, inner, two, bullet, other] = valuesOf(page, 'w:numId')
  expect([inner, two]).toEqual([one, one])
  expect(new Set([one, bullet, other]).size).toBe(3)
  expect(valuesOf(page, 'w:ilvl')).toEqual(['0', '1', '0', '0', '0'])
})

test('a second numbered list under the same point of a Word file begins at 1 again', async () => {
  const inner = (text: string) => `<ol><li><p>${text}</p></li></ol>`
  const { page } = await wordOf(
    `<ol><li><p>一</p>${inner('甲')}<p>说明</p>${inner('乙')}</li><li><p>二</p>${inner('丙')}</li></ol>`,
  )
  // Word starts a deeper level anew after a point of a higher level, so 丙 behind 二 can share the
  // id. Between 甲 and 乙 stands only a paragraph without a number; with the same id 乙 would go on
  // at 2.
  const [one, first, second, two, third] = valuesOf(page, 'w:numId')
  expect([first, two, third]).toEqual([one, one, one])
  expect(second).not.toBe(one)
})

test('signs that no Word file may hold are left out of its title, text and code', async () => {
  // XML 1.0 allows none of these four characters. DOMParser doesn't throw on them but returns a
  // document with a `parsererror` element, which is why the test looks for one.
  const signs = '\uFFFE\uFFFF\u0000\u000B'
  const { page } = await wordOf(`<p>正${signs}文</p><pre><code>代${signs}码</code></pre>`, `标${signs}题`)
  expect(page.getElementsByTagName('parsererror')).toHaveLength(0)
  expect(page.documentElement.textContent).toMatch(/^标题正文代码/)
})

test('a numbered list of a Word file keeps its first number, also inside of another', async () => {
  const { page, read } = await wordOf('<ol start="2024"><li><p>年</p><ol start="3"><li><p>月</p></li></ol></li></ol>')
  const numbering = new DOMParser().parseFromString(await read('word/numbering.xml'), 'text/xml')
  const counts = [...numbering.getElementsByTagName('w:num')]
  // Each paragraph here lies one level deeper than the one before, so its index serves as its
  // level: the first takes override 0 with 2024, the second override 1 with 3.
  const starts = valuesOf(page, 'w:numId').map((id, level) => {
    const count = counts.find((one) => one.getAttribute('w:numId') === id)!
    return valuesOf(count, 'w:startOverride')[level]
  })
  expect(starts).toEqual(['2024', '3'])
})

// Word's fill is a plain colour without transparency, so a see-through one is mixed with white:
// black at 0.2 leaves 255 × 0.8 = 204, which is CC. A colour that is fully transparent or can't be
// resolved gives no fill.
test.each([
  ['transparent', []],
  ['rgba(0, 0, 0, 0)', []],
  ['var(--shade)', []],
  ['rgba(0, 0, 0, 0.2)', ['CCCCCC']],
  ['oklch(1 0 0)', ['FFFFFF']],
])('the background %s is %j in a Word file', async (color, fills) => {
  const text = { type: 'text', text: '底', marks: [{ type: 'textStyle', attrs: { backgroundColor: color } }] }
  const { page } = await wordOf({ type: 'doc', content: [{ type: 'paragraph', content: [text] }] })
  expect(valuesOf(page, 'w:shd', 'w:fill')).toEqual(fills)
})

test('the lines of a Word file grow with what stands in them', async () => {
  const { read } = await wordOf('<h2>节</h2><p>字</p><hr><table><tr><td><p>格</p></td></tr></table>')
  const spacings = ((await read('word/document.xml')) + (await read('word/styles.xml'))).match(/<[^>]* w:line=[^>]*>/g)!
  // Only with the rule `auto` is `w:line` a multiple of the line's own height; an exact height
  // would cut off taller content. The filter keeps the offenders, so a failure shows them.
  expect(spacings.filter((spacing) => !spacing.includes('w:lineRule="auto"'))).toEqual([])
})

test('cells keep their alignment in Word files and for word processors', async () => {
  const table = `<table><tr><td style="text-align: right"><p>12.5</p><p style="text-align: left">元</p></td>
    <td><p style="text-align: center">甲</p><p>乙</p></td><td style="text-align: center"><h3>丙</h3></td></tr></table>`
  const { page } = await wordOf(table)
  const cells = [...page.getElementsByTagName('w:p')].filter(({ parentElement }) => parentElement?.tagName === 'w:tc')
  expect(cells.map((line) => line.textContent + valuesOf(line, 'w:jc').join())).toEqual([
    '12.5right',
    '元left',
    '甲center',
    '乙',
    '丙center',
  ])
  const box = document.createElement('div')
  box.innerHTML = documentToWordHtml(open(table))
  // Computed styles need an element that is in the document. They also count the alignment that a
  // paragraph merely inherits from its cell.
  document.body.append(box)
  const alignmentOf = (text: string) => {
    const words = document.evaluate(`.//text()[.="${text}"]`, box).iterateNext()!.parentElement!
    return getComputedStyle(words).textAlign
  }
  expect(['12.5', '元', '甲', '丙'].map(alignmentOf)).toEqual(['right', 'left', 'center', 'center'])
  expect(alignmentOf('乙')).not.toBe('center')
})

test('a link around code keeps its address in a Word file', async () => {
  // A Word file keeps link addresses in the relationships part and not beside the text, so that
  // part is read.
  const { read } = await wordOf('<p><a href="https://a.example/run"><code>run()</code></a></p>')
  expect(await read('word/_rels/document.xml.rels')).toContain('https://a.example/run')
})

test('a Word file has the look of the text, and nothing of it is lost', async () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 1_200, height: 900 })
  const { page, read, names } = await wordOf(`
    <h2 style="text-align: center">节</h2>
    <p><span style="color: rgb(220, 38, 38)">红</span><span style="background-color: #fe0">底</span></p>
    <blockquote><p>引</p><ul><li><p>引文里的列表</p></li></ul></blockquote>
    <table><tr><th><p>表头</p></th></tr><tr><td><p>一格</p></td></tr></table>
    <pre><code class="language-js">return 1</code></pre>
    <img src="${canvas.toDataURL('image/webp')}"><img src="file:///etc/hostname" alt="本机">`)
  expect(page.documentElement.textContent).toMatch(/^手册节红底"引"引文里的列表表头一格\/\/ jsreturn 1.*由AI生成】$/s)
  expect(valuesOf(page, 'w:pStyle').filter((style) => style?.startsWith('Heading'))).toEqual(['Heading1', 'Heading2'])
  expect(valuesOf(page, 'w:color')).toContain('DC2626')
  expect(valuesOf(page, 'w:shd', 'w:fill')).toContain('FFEE00')
  // Extents are counted in units of 9,525 to the pixel. The canvas is 1,200 pixels wide and comes
  // out at 600. A single value also means that the local picture, which can't be had, left no
  // drawing.
  expect(valuesOf(page, 'wp:extent', 'cx')).toEqual([String(600 * 9_525)])
  expect(names.filter((name) => name.startsWith('word/media/') && !name.endsWith('/'))).toEqual([
    expect.stringMatching(/\.png$/),
  ])
  expect(await read('docProps/custom.xml')).toContain('ContentProducer')
})

test('word processors get the look of what is copied', () => {
  const editor = open('<h2>一个标题</h2><ul><li><p><strong>一</strong></p></li></ul><p>"引号" &lt;b&gt;</p>', '<题目>')
  const box = document.createElement('div')
  box.innerHTML = documentToWordHtml(editor)
  expect([...box.firstElementChild!.children].map(({ localName }) => localName)).toEqual(['h1', 'h2', 'ul', 'p'])
  expect(box.innerText).toContain('<题目>')
  expect(box.querySelector('h2')?.style.fontSize).toBe('22pt')
  // within one block its form comes along
  editor.commands.setTextSelection({ from: 3, to: 5 })
  // Places 3 to 5 hold 标题, half of the heading. The expected `h2` shows that a part of a block
  // keeps the block's form.
  box.innerHTML = selectionToWordHtml(editor)
  expect(box.querySelector('h2')?.textContent).toBe('标题')
})

test('copied points keep their numbers', () => {
  const editor = open('<ol start="5"><li><p>五</p></li><li><p>六</p></li><li><p>七</p></li></ol>')
  expect(documentToWordHtml(editor)).toContain('<ol start="5"')
  // From 六 to the end of 七. The list begins at 5 and the first selected point is its second, so
  // the copy has to begin at 6.
  editor.commands.setTextSelection({ from: 8, to: 14 })
  expect(selectionToWordHtml(editor)).toContain('<ol start="6"')
})

test('copied as plain text, points have their marks and cells their places', () => {
  const editor = open(`<p>前</p><ol start="3"><li><p>三</p></li><li><p>四</p><ul><li><p>点</p></li></ul></li></ol>
    <table><tr><th colspan="2"><p>甲</p></th><th><p>乙</p></th></tr><tr><td><p>1</p><p>2</p></td><td></td><td><p>3</p></td></tr></table>`)
  const copied = (): string => editor.view.serializeForClipboard(editor.state.selection.content()).text
  editor.commands.selectAll()
  // 甲 spans two columns and is followed by two tabs, which keeps 乙 above 3. The two paragraphs of
  // one cell are joined by a blank, as a line end would break the row.
  expect(copied()).toBe('前\n\n3. 三\n4. 四\n   - 点\n\n甲\t\t乙\n1 2\t\t3\n\n')
  editor.commands.setTextSelection({ from: 11, to: 18 })
  expect(copied()).toBe('4. 四\n   - 点')
  editor.commands.setTextSelection({ from: 11, to: 12 })
  expect(copied()).toBe('四')
})

test('points that the user has indented stay below the others wherever the text goes', async () => {
  const points = '<ul><li><p>一</p></li><li data-indent="1"><p>二</p></li><li data-indent="3"><p>三</p></li></ul>'
  const editor = open(points)
  // 三 is indented by three steps but stands only one level below 二, as Markdown can't skip a
  // level. Plain text and Word keep the full distance: six blanks, or 72 points at 24 a step.
  const markdown = '- 一\n  - 二\n    - 三'
  expect(htmlToMarkdown(editor.getHTML())).toBe(markdown)
  expect(editorJsonToMarkdown(editor.getJSON().content)).toBe(markdown)
  editor.commands.selectAll()
  expect(selectedText(editor.state).trimEnd()).toBe('- 一\n  - 二\n      - 三')
  expect(documentToWordHtml(editor).match(/(?<=<li style="margin: 0 0 6pt )\w+/g)).toEqual(['0pt', '24pt', '72pt'])
  const { page } = await wordOf(points.replace('三</p>', '三</p><ul><li><p>其下</p></li></ul>'))
  expect(valuesOf(page, 'w:ind', 'w:left')).toEqual(['690', '1650', '2250'])
})

// Separators and outer dots go, and a line end with its blank becomes one blank. A title of which
// nothing is left gets the name `document`.
test.each([
  ['  ../../etc/passwd ', 'etcpasswd'],
  ['C:\\a\u0000b', 'Cab'],
  ['..?..', 'document'],
  ['第一章\n 开头..', '第一章 开头'],
])('%j is saved as %j', (title, name) => expect(sanitizeFileName(title)).toBe(name))
