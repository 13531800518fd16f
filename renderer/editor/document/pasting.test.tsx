/*
 * Checks in a real browser what comes into the document by clipboard, drag, keyboard or storage,
 * and what it gives to other programs. Every test gets a fresh editor in the variable `editor`,
 * which the helpers share; HTML and files reach it through clipboard events built by hand, and the
 * outcome is read from the DOM, the editor's HTML or a DocumentSheet. Many tests type a letter
 * after the paste, because the cursor's place matters as much as the content. Two orders count: an
 * upload service is set before the file is pasted, and the history is closed before the change
 * that a later undo is to take back alone.
 */
import { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { MarkdownAnswer } from '../../markdown'
import { endShow, showForTest } from '../../shell/showForTest'
import { focusOn } from './cursor'
import { DocumentSheet } from './DocumentSheet'
import { replaceSelection } from './edits'
import { loadPictures } from './export/word/pictures'
import { documentToWordHtml } from './export/wordHtml'
import { createEditorExtensions } from './extensions'
import { uploadsOf } from './files/fileHandler'
import { editorJsonToMarkdown } from './formats'
import { contextOf } from './instanceContext'

let editor: Editor
beforeEach(() => {
  const element = document.body.appendChild(document.createElement('div'))
  editor = new Editor({ element, extensions: createEditorExtensions() })
})
// The wrapper has to be looked up first: destroying the view takes its DOM out of the parent, and
// the empty wrapper would stay on the page for the tests that follow.
afterEach(() => {
  const element = editor.view.dom.parentElement
  editor.destroy()
  element?.remove()
})

/**
 * A made-up event has no default action in the browser, so whatever comes in was put there by the
 * editor's own handlers. They run before dispatchEvent returns; only what they leave to promises,
 * such as an upload, has to be waited for.
 */
function paste(html: string, ...files: File[]): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/html', html)
  for (const file of files) clipboardData.items.add(file)
  editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}
const open = (richContent: string) => new DocumentSheet(editor).show({ richContent })
const find = (selector: string) => editor.view.dom.querySelector<HTMLElement>(selector)

/**
 * The same markup takes both ways into the document, and the result has to be equal. Pasting is
 * wrapped in an async function so that a test can await either of them.
 */
const ROADS = [
  ['pasted', async (html: string) => paste(html)],
  ['stored', open],
] as const

test.each(ROADS)('a %s link keeps its address and nothing else', async (_road, take) => {
  await take('<p><a href="https://a.example/" target="_self" rel="opener" class="image-resize-handles">链接</a></p>')
  // All attributes are compared, not just the expected ones, so one that slips through fails the
  // test too. The link brings its own target and rel, and both have to be overruled.
  expect(Object.fromEntries([...find('a')!.attributes].map(({ name, value }) => [name, value]))).toEqual({
    href: 'https://a.example/',
    target: '_blank',
    rel: 'noopener noreferrer',
  })
})

// The ending md is also a top-level domain, so a search for links that goes by endings alone would
// take readme.md for an address. The blank at the end completes the last word; href reads as the
// browser resolves it, hence the added scheme and slash.
test('a typed address that begins with www becomes a link, the name of a file does not', async () => {
  await userEvent.type(editor.view.dom, 'readme.md www.example.com ')
  expect([...editor.view.dom.querySelectorAll('a')].map(({ href }) => href)).toEqual(['https://www.example.com/'])
})

// Plain black or white text and grounds go, also the light on dark of a dark page, but a text
// colour stays when the ground under it does: white on navy would be unreadable without it. A
// see-through ground is mixed with white: red at 0.2 keeps 255 for red, and green and blue become
// 0 × 0.2 + 255 × 0.8 = 204.
test.each([
  ['color: black', ''],
  ['color: #1F2937; background-color: transparent', ''],
  ['color: rgb(0, 0, 0); background-color: rgb(255, 255, 255)', ''],
  ['color: #eee; background-color: #141414', ''],
  ['color: windowtext; background-color: inherit', ''],
  ['color: #EF4444; background-color: white', 'color: rgb(239, 68, 68);'],
  ['color: #9CA3AF', 'color: rgb(156, 163, 175);'],
  ['background-color: #F0F1F3', 'background-color: rgb(240, 241, 243);'],
  ['color: black; background-color: rgba(255, 0, 0, 0.2)', 'color: black; background-color: rgb(255, 204, 204);'],
  ['color: white; background-color: navy', 'color: white; background-color: navy;'],
])('of the pasted "%s" remains "%s"', (style, kept) => {
  paste(`<span style="${style}">字</span>`)
  // A span that is gone altogether counts the same as one without a style.
  expect(find('p > span')?.style.cssText ?? '').toBe(kept)
})

// A colspan or rowspan may claim far more than there is. In the first table the row with three
// cells decides, so 900 shrinks to 3; in the second both rows add up to the same width, 3 + 1 and
// 1 + 3, which makes 4.
test.each(ROADS)('a %s table has no more columns than its cells need', async (_road, take) => {
  await take(`<table><tr><td colspan="900">题</td></tr><tr><td rowspan="900">甲</td><td>乙</td><td>丙</td></tr></table>
    <table><tr><td colspan="3">一</td><td>二</td></tr><tr><td>三</td><td colspan="3">四</td></tr></table>`)
  const tables = [...editor.view.dom.querySelectorAll('table')]
  expect(tables.map((table) => table.querySelectorAll('col').length)).toEqual([3, 4])
})

// A form offers its named fields as properties, so `form.firstChild` can be an input instead of
// the first node, and a document does likewise with named images, as in `document.body`. Code that
// walks through the markup by such properties would go astray and lose words.
test.each(ROADS)('%s names that hide the properties of elements hide no text', async (_road, take) => {
  const fields = ['nodeName', 'firstChild', 'nextElementSibling'].map((name) => `<input name="${name}">`).join('')
  const pictures = ['body', 'write', 'close', 'createTextNode'].map((name) => `<img name="${name}">`).join('')
  await take(`<p>前</p>${pictures}<FORM>${fields}中<span>&nbsp;</span></FORM>${' '.repeat(20_000)}<p>后</p>`)
  expect(editor.getText().replace(/\s/g, '')).toBe('前中后')
})

// The file counts when the HTML has a picture whose address only the other program or page can
// open; a file beside mere text is left out. The last column is the text that has to remain.
test.each([
  ['<img src="file:///C:/a.png">', true, ''],
  ['<img src="blob:https://a.example/1">', true, ''],
  ['<p>话</p><img src="file:///C:/a.png">', true, '话'],
  // office programs add a picture of the whole selection
  ['<p>话</p>', false, '话'],
])('with %s the bytes on the clipboard are taken: %s', (html, isTaken, text) => {
  // The stub accepts the file but puts nothing into the document, so the text that is read
  // afterwards comes from the HTML alone.
  const add = vi.spyOn(uploadsOf(editor), 'add').mockReturnValue(true)
  paste(html, new File(['png'], 'a.png', { type: 'image/png' }))
  expect([add.mock.calls.length > 0, editor.getText().trim(), find('img[src]')]).toEqual([isTaken, text, null])
})

test('words that were undone can be had back, also when a screenshot has arrived meanwhile', async () => {
  // It gets its value only when the upload is called, which the paste brings about. Until then
  // there is nothing to answer.
  let arrive!: (answer: object) => void
  const uploadAttachment = () => new Promise<object>((resolve) => (arrive = resolve))
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  paste('', new File(['png'], 'a.png', { type: 'image/png' }))
  // Starts a new group in the history. Otherwise the words, typed right after the paste, could be
  // joined with it, and one undo would take away both.
  editor.view.dispatch(closeHistory(editor.state.tr))
  editor.commands.insertContent('一句话')
  expect(new DocumentSheet(editor).read()).toMatchObject({
    content: '一句话',
    richContent: expect.not.stringContaining('img'),
  })
  editor.commands.undo()
  // The file arrives between undo and redo on purpose: an ordinary change at this point would
  // empty the redo stack, and the words would be lost. So the arrival must not enter the history
  // as a change of its own.
  arrive({ code: 200, message: 'http://127.0.0.1:8787/a.png' })
  await expect.poll(() => find('img[src]')).not.toBeNull()
  editor.commands.redo()
  expect(editor.getText().trim()).toBe('一句话')
})

/**
 * Several tests share it, since it is only read. Its name is unlike any other text here, so it can
 * be searched for in what is handed to other programs.
 */
const SCREENSHOT = new File(['png'], '身份证.png', { type: 'image/png' })

test('a file on its way is deleted by a click and a key', async () => {
  editor.commands.setContent('<p>字</p>')
  paste('', SCREENSHOT)
  const box = find('[data-on-way]')!
  // The click is a real one and needs a box with some height to hit.
  box.style.height = '20px'
  await userEvent.click(box)
  await userEvent.keyboard('{Delete}')
  expect([editor.getText().trim(), find('[data-on-way]'), new DocumentSheet(editor).isUploading]).toEqual([
    '字',
    null,
    false,
  ])
})

test.each(['<p></p>', '<h1></h1>', '<ul><li><p></p></li></ul>', '<blockquote><p></p></blockquote>'])(
  'a sheet with nothing but a file on its way is blank: in %s',
  (html) => {
    editor.commands.setContent(html)
    focusOn(editor, 'start')
    const sheet = new DocumentSheet(editor)
    // The two answers are independent: a sheet can be blank while something is still being
    // uploaded, so isBlank alone doesn't tell that nothing is going on.
    expect(sheet).toMatchObject({ isBlank: true, isUploading: false })
    paste('', SCREENSHOT)
    expect(sheet).toMatchObject({ isBlank: true, isUploading: true })
    expect(sheet.read()).toEqual({ title: '', content: '' })
  },
)

test('a file on its way is nothing to be saved until it has arrived', async () => {
  let arrive!: (answer: object) => void
  const uploadAttachment = () => new Promise<object>((resolve) => (arrive = resolve))
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  await open('<p>前</p>')
  const sheet = new DocumentSheet(editor)
  const { version } = sheet
  editor.commands.selectTextblockEnd()
  paste('', SCREENSHOT)
  // The placeholder has changed the editor's document, yet the version still counts as current.
  // Only the arrived picture makes it differ, as the last line of this test checks.
  expect(sheet.isAt(version)).toBe(true)
  arrive({ code: 200, message: 'http://127.0.0.1:8787/a.png' })
  await expect.poll(() => find('img[src]')).not.toBeNull()
  expect(sheet.isAt(version)).toBe(false)
})

test('an empty line that was added beside a file is saved once that was taken out', async () => {
  await open('<p>前</p><p>后</p>')
  focusOn(editor, 'end')
  paste('', SCREENSHOT)
  const sheet = new DocumentSheet(editor)
  const { version } = sheet // a save in between
  sheet.dropUploads()
  expect(sheet.isAt(version)).toBe(true)
  // The paragraph before takes the positions 0 to 3, one for the letter and one for each edge, so
  // 3 lies between the two paragraphs. Though it has no text, this line is the user's own and has
  // to count as a change, unlike what went with the file.
  editor.commands.insertContentAt(3, '<p></p>')
  expect(sheet.isAt(version)).toBe(false)
})

test('a screenshot that is pasted once more is not sent a second time, another one is', async () => {
  // The address is made of the file's bytes: "one" is answered with one.png. That way the picture
  // on the page tells which upload it belongs to, while the files all have the same name and can
  // be told apart only by their content.
  const uploadAttachment = vi.fn(async (file: File) => ({
    code: 200,
    message: `http://127.0.0.1:8787/${await file.text()}.png`,
  }))
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  const copy = async (bytes: string) => {
    paste('', new File([bytes], 'image.png', { type: 'image/png' }))
    await expect.poll(() => find('img[src]')?.getAttribute('src')).toContain(bytes)
    // Takes the picture out before the next round, whose poll looks at the first picture it finds.
    // Of the three pastes the second has known bytes, which leaves two uploads.
    editor.commands.undo()
  }
  for (const bytes of ['one', 'one', 'two']) await copy(bytes)
  expect(uploadAttachment).toHaveBeenCalledTimes(2)
})

test('other programs get nothing of a file on its way, and the lines beside it stay apart', () => {
  editor.commands.setContent('<blockquote><p>引文</p></blockquote>')
  // The quotation and its paragraph open at 0 and 1 and the text begins at 2, so 3 is between the
  // two letters. The file parts them into two paragraphs, and Word has to get a line break there
  // although the file itself is left out.
  editor.commands.setTextSelection(3)
  paste('', SCREENSHOT)
  editor.commands.selectAll()
  const { dom, text } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect([dom.innerHTML.includes('身份证'), text.includes('身份证')]).toEqual([false, false])
  expect(documentToWordHtml(editor)).toContain('引<br />文')
})

test('a screenshot that is pasted onto selected cells comes into them', () => {
  editor.commands.setContent('<table><tr><td>甲</td><td>乙</td></tr></table>')
  // Positions of the cells, not of their text: the table is at 0, its row at 1, the first cell at
  // 2. That cell takes 5 positions, its letter and the edges of paragraph and cell, so the second
  // is at 7.
  editor.commands.setCellSelection({ anchorCell: 2, headCell: 7 })
  paste('', new File(['png'], 'a.png', { type: 'image/png' }))
  expect(find('td [data-on-way]')).not.toBeNull()
})

const PICTURE = '<img src="http://127.0.0.1:8787/a.png">'

/** What stands between « and » is selected. */
function show(html: string): void {
  editor.commands.setContent(html)
  const places: number[] = []
  // Other nodes than text have no `text` and count as empty. A mark's position is that of its text
  // node plus the index within it.
  editor.state.doc.descendants(({ text = '' }, at) => {
    for (const { index } of text.matchAll(/[«»]/g)) places.push(at + index)
  })
  const [from = 0, to = 0] = places
  // The later mark goes first, so the position of the earlier one still holds. With 前«中»后 in a
  // paragraph the marks are at 2 and 4; once both are gone, 中 reaches from 2 to 3, which is why
  // the selection ends at `to - 1`. With nothing between the marks it is a mere cursor.
  editor.view.dispatch(editor.state.tr.delete(to, to + 1).delete(from, from + 1))
  editor.view.focus()
  editor.commands.setTextSelection({ from, to: to - 1 })
}

// A paragraph is parted by the picture, and the letter goes to the front of its second half. A
// heading and code stay whole: the picture comes behind them and a new paragraph takes the letter.
// A selected word is replaced first.
test.each([
  ['a sentence', '<p>前«»后</p>', '<p>前</p><img><p>字后</p>'],
  ['a heading', '<h2>前«»后</h2>', '<h2>前后</h2><img><p>字</p>'],
  ['code', '<pre><code>前«»后</code></pre>', '<pre><code>前后</code></pre><img><p>字</p>'],
  ['a selected word', '<p>前«中»后</p>', '<p>前</p><img><p>字后</p>'],
  ['the end', '<p>前«»</p>', '<p>前</p><img><p>字</p>'],
])('a picture that is pasted into %s stays when one writes on', async (_where, before, after) => {
  show(before)
  paste(PICTURE)
  await userEvent.keyboard('字')
  // Attributes are cut off, since only the order and the kind of blocks matter here.
  expect(editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')).toBe(after)
})

const LIST = `<ul><li>点${PICTURE}</li></ul>`

// The letter belongs in a new paragraph inside the same cell, item or quotation, neither in place
// of the picture nor in the text that follows. Only a part of the HTML is compared, so the
// expected piece includes the closing or following tag that shows where the paragraph lies.
test.each([
  ['a list, into a cell', LIST, '<table><tr><td>前«»</td><td>后</td></tr></table>', '<p>前点</p><img><p>字</p></td>'],
  ['a list, into a point', LIST, '<ul><li>前«»</li><li>后</li></ul>', '<p>前点</p><img><p>字</p></li><li>'],
  [
    'a quotation, between lines',
    `<blockquote><p>引</p>${PICTURE}</blockquote>`,
    '<p>前</p><p>«»</p><p>后</p>',
    '<p>引</p><img><p>字</p></blockquote><p>后</p>',
  ],
])('a picture that ends what is pasted stays when one writes on behind it: %s', async (_what, html, before, after) => {
  show(before)
  paste(html)
  await userEvent.keyboard('字')
  expect(editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')).toContain(after)
})

test.each([
  ['a cell', `<table><tr><td>${PICTURE}</td><td>乙</td></tr></table>`],
  ['an item', `<ul><li><p>甲</p>${PICTURE}</li><li>乙</li></ul>`],
])('a screenshot that is pasted over the picture of %s stands in its place', (_where, html) => {
  editor.commands.setContent(html)
  // Selects the picture as a node, so the paste has to replace it. The file must then stand within
  // the first cell or item, not behind the table or list.
  editor.commands.setNodeSelection(editor.view.posAtDOM(find('.image-resize-container')!, 0))
  paste('', SCREENSHOT)
  expect(find('td, li')!.querySelector('[data-on-way]')).not.toBeNull()
})

/**
 * Drops all attributes but the number at which a list starts: `<ol start="2">` becomes `<ol2>`. It
 * takes a single digit and only a start that comes first in the tag.
 */
const plainHtml = (): string =>
  editor.getHTML().replace(/<(\w+)(?: start="(\d)")?[^>]*>/g, (_all, name, start = '') => `<${name}${start}>`)

/**
 * The editor's handler fills the given clipboard data before dispatchEvent returns, and a cut has
 * taken the selection out by then as well. The HTML can go straight into `paste`.
 */
const carry = (type: 'copy' | 'cut'): string => {
  const clipboardData = new DataTransfer()
  editor.view.dom.dispatchEvent(new ClipboardEvent(type, { clipboardData, cancelable: true }))
  return clipboardData.getData('text/html')
}

// The selection reaches from the start of a line to the start of the next one, so it includes the
// line's end and means a whole line. The third column selects the block at whose start it is
// pasted. Put between two numbers, it parts the list, and the second half counts on: `<ol2>`.
test.each([
  ['a paragraph before a heading', '<h2>题</h2><p>«段</p><p>»后</p>', 'h2', '<p>段</p><h2>题</h2><p>后</p>'],
  [
    'a point before another one',
    '<ul><li>一</li><li>«二</li></ul><h2>»题</h2>',
    'li p',
    '<ul><li><p>二</p></li><li><p>一</p></li></ul><h2>题</h2>',
  ],
  [
    'a point behind its list',
    '<ul><li>«一</li><li>»二</li></ul><h2>题</h2>',
    'h2',
    '<ul><li><p>二</p></li><li><p>一</p></li></ul><h2>题</h2>',
  ],
  [
    'a point of an inner list before an outer one',
    '<ul><li>一<ul><li>«二</li></ul></li><li>»三</li></ul>',
    'li p',
    '<ul><li><p>二</p></li><li><p>一</p></li><li><p>三</p></li></ul>',
  ],
  [
    'a heading before a list',
    '<ul><li>一</li></ul><h2>«题</h2><p>»后</p>',
    'li p',
    '<h2>题</h2><ul><li><p>一</p></li></ul><p>后</p>',
  ],
  [
    'a paragraph between two numbers',
    '<ol><li>一</li><li>二</li></ol><p>«段</p><p>»后</p>',
    'li + li p',
    '<ol><li><p>一</p></li></ol><p>段</p><ol2><li><p>二</p></li></ol><p>后</p>',
  ],
  [
    'an empty line before a list',
    '<ul><li>一</li></ul><p>«</p><p>»后</p>',
    'li p',
    '<p></p><ul><li><p>一</p></li></ul><p>后</p>',
  ],
  [
    'a line of a cell before a heading',
    '<h2>题</h2><table><tr><td><p>«一</p><p>»二</p></td></tr></table>',
    'h2',
    '<p>一</p><h2>题</h2><table>',
  ],
])('a whole line that is moved stays what it is, and so does the other: %s', (_what, before, place, after) => {
  show(before)
  const html = carry('cut')
  // Keeps cut and paste apart in the history, so that a single undo has to lead back to exactly
  // the state after the cut.
  editor.view.dispatch(closeHistory(editor.state.tr))
  const without = editor.getHTML()
  editor.commands.setTextSelection(editor.view.posAtDOM(find(place)!, 0))
  paste(html)
  expect(plainHtml()).toContain(after)
  // Throws when a node holds content that the schema forbids, which the HTML alone might not show.
  editor.state.doc.check()
  editor.commands.undo()
  expect(editor.getHTML()).toBe(without)
})

const lineOf = (words: string): HTMLElement =>
  [...editor.view.dom.querySelectorAll<HTMLElement>('p, h2')].find(({ textContent }) => textContent === words)!

// The first column decides on the selection around 到. Before a heading the moved paragraph remains
// a paragraph, but in place of the heading's words it takes on the heading: `<h2>移</h2>`. Behind
// an item that has an inner list, it becomes the first item of that list.
test.each([
  ['before', '<p>移</p><h2>到</h2><p>后</p>', '<p>移</p><h2>到</h2><p>后</p>'],
  ['before', '<p>到</p><p>移</p>', '<p>移</p><p>到</p>'],
  ['behind', '<p>移</p><p>到</p><p>后</p>', '<p>到</p><p>移</p><p>后</p>'],
  ['behind', '<h2>移</h2><p>到</p><p>后</p>', '<p>到</p><h2>移</h2><p>后</p>'],
  ['in place of', '<p>移</p><h2>到</h2><p>后</p>', '<h2>移</h2><p>后</p>'],
  [
    'in place of',
    '<p>移</p><ol><li>前</li><li>到</li><li>后</li></ol><p></p>',
    '<ol><li><p>前</p></li><li><p>移</p></li><li><p>后</p></li></ol><p></p>',
  ],
  ['behind', '<ul><li>移</li><li>到</li></ul><p></p>', '<ul><li><p>到</p></li><li><p>移</p></li></ul><p></p>'],
  ['behind', '<p>移</p><ul><li>到</li></ul><p></p>', '<ul><li><p>到</p></li></ul><p>移</p><p></p>'],
  [
    'behind',
    '<ol><li>移</li><li>到<ol><li>内</li></ol></li></ol><p></p>',
    '<ol><li><p>到</p><ol><li><p>移</p></li><li><p>内</p></li></ol></li></ol><p></p>',
  ],
])('a line that three clicks have marked is cut and stays a line %s another one: %s', async (where, before, after) => {
  editor.commands.setContent(before)
  await userEvent.tripleClick(lineOf('移'))
  const html = carry('cut')
  editor.view.dispatch(closeHistory(editor.state.tr))
  const without = editor.getHTML()
  const start = editor.view.posAtDOM(lineOf('到'), 0)
  // The target is a single character, so `start + 1` is its end. "Behind" sets the cursor there,
  // "before" sets it at the start, and "in place of" selects the character.
  editor.commands.setTextSelection({
    from: where === 'behind' ? start + 1 : start,
    to: where === 'before' ? start : start + 1,
  })
  paste(html)
  expect(plainHtml()).toBe(after)
  editor.state.doc.check()
  editor.commands.undo()
  expect(editor.getHTML()).toBe(without)
})

test('whoever cuts a line writes on in its place', async () => {
  editor.commands.setContent(`<p>移</p>${PICTURE}<p>后</p>`)
  await userEvent.tripleClick(lineOf('移'))
  carry('cut')
  await userEvent.keyboard('字')
  // The emptied paragraph has to remain with the cursor in it. Were it removed along with its
  // words, the letter would land at the picture or in the line behind it.
  expect(plainHtml()).toBe('<p>字</p><img><p>后</p>')
})

test('of several lines that are cut none is lost', async () => {
  editor.commands.setContent('<p>一</p><p>二</p><p>三</p><h2>到</h2>')
  await userEvent.tripleClick(lineOf('一'))
  // Shift is held down during the second triple click, which extends the selection from the first
  // line to the third instead of starting anew.
  await userEvent.keyboard('{Shift>}')
  await userEvent.tripleClick(lineOf('三'))
  await userEvent.keyboard('{/Shift}')
  const html = carry('cut')
  expect(editor.getText().trim()).toBe('到')
  editor.commands.setTextSelection(editor.view.posAtDOM(lineOf('到'), 0))
  paste(html)
  expect(editor.getText().replace(/\s/g, '')).toBe('一二三到')
})

// The counterpart to the moved lines: within a sentence or behind a label, the same clipboard
// content has to join the text without parting the paragraph or the item.
test.each([
  ['cut', '<p>由«»写</p>', '<p>由张三写</p>'],
  ['cut', '<ul><li>姓名：«»</li></ul><p></p>', '<ul><li><p>姓名：张三</p></li></ul><p></p>'],
  ['copy', '<p>姓名：«»</p>', '<p>姓名：张三</p>'],
] as const)('elsewhere such a line is words: %s', async (type, before, after) => {
  editor.commands.setContent('<p>张三</p>')
  await userEvent.tripleClick(find('p')!)
  const html = carry(type)
  show(before)
  paste(html)
  expect(plainHtml()).toBe(after)
})

test('a whole line that is dragged before a list stays what it is, and selected', () => {
  show('<ul><li>一</li></ul><p>«段落</p><p>»后</p>')
  const drag = (type: string, at: number): void => {
    // A drop finds its place by coordinates, so the point has to lie on the character itself: just
    // right of its left edge and halfway up the line.
    const { left, top, bottom } = editor.view.coordsAtPos(at)
    const where = { clientX: left + 1, clientY: (top + bottom) / 2, bubbles: true, cancelable: true }
    // Each event has an empty DataTransfer of its own, so the drop can't take the content from
    // there. It comes from what the view has kept since the drag began.
    editor.view.domAtPos(at).node.dispatchEvent(new DragEvent(type, { ...where, dataTransfer: new DataTransfer() }))
  }
  drag('dragstart', editor.state.selection.from)
  // List, item and paragraph open at 0, 1 and 2, so 3 is the start of the item's text.
  drag('drop', 3)
  expect(plainHtml()).toBe('<p>段落</p><ul><li><p>一</p></li></ul><p>后</p>')
  // Shows what is selected after the drop: deleting it removes the whole line and leaves no empty
  // paragraph behind.
  editor.commands.deleteSelection()
  expect(plainHtml()).toBe('<ul><li><p>一</p></li></ul><p>后</p>')
})

test('a line between sections is pasted with the picture beside it', () => {
  editor.commands.setContent('<p>前</p>')
  editor.commands.selectAll()
  paste(`<hr>${PICTURE}`)
  expect([find('hr'), find('img')]).not.toContain(null)
})

/**
 * A new address on each call, so that a picture which one test has let through can't decide the
 * result of another.
 */
const foreign = (): string => `http://localhost:1/${crypto.randomUUID()}.png`

// The position is where the table is pasted: 2 is the end of the first paragraph, 4 the inside of
// the empty one between the others, and in the list 4 is the end of the first item's text.
test.each([
  ['at the end', '<p>前</p>', 2, /^前\s+格\s+x$/],
  ['on an empty line between others', '<p>前</p><p></p><p>后</p>', 4, /^前\s+格\s+x\s+后$/],
  ['in an item', '<ul><li><p>前</p></li><li><p>后</p></li></ul>', 4, /^\s*前\s+格\s+x\s+后\s*$/],
])('whoever pastes a table writes on behind it: %s', async (_where, before, at, after) => {
  editor.commands.setContent(before)
  focusOn(editor)
  editor.commands.setTextSelection(at)
  paste('<table><tr><td>格</td><td></td></tr></table>')
  await userEvent.keyboard('x')
  expect(editor.getText()).toMatch(after)
})

const CELL = '<table><tr><td style="text-align: right; font-weight: 700">12.5</td></tr></table>'

// The cell's bold type comes along as strong, and the next letter is still part of it; the table
// is dropped. In a heading or a cell the words join the block that is there.
test.each([
  ['a sentence', '<p>价格是«»元</p>', '<p>价格是<strong>12.5x</strong>元</p>'],
  ['its end', '<p>价格是«»</p>', '<p>价格是<strong>12.5x</strong></p>'],
  ['a selected word', '<h2>约«十»元</h2>', '<h2>约<strong>12.5x</strong>元</h2>'],
  ['a sentence in a cell', '<table><tr><td>约«»元</td></tr></table>', '<p>约<strong>12.5x</strong>元</p>'],
])('a single cell that is pasted into %s is its words', async (_where, before, after) => {
  show(before)
  paste(CELL)
  await userEvent.keyboard('x')
  expect(editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')).toContain(after)
})

test('so is a cell of the document that three clicks have marked', async () => {
  editor.commands.setContent('<table><tr><td>张三</td><td>李四</td></tr></table>')
  await userEvent.tripleClick(find('td p')!)
  const html = carry('copy')
  show('<table><tr><td>姓名：«»</td></tr></table>')
  paste(html)
  expect(find('td')!.textContent).toBe('姓名：张三')
})

// The cells fill those of the table from the first one on, and the letter goes to the end of the
// last one that was filled: two cells give 1|2x. A picture has no textContent, hence the bare x
// behind it and the separate check for the image.
test.each([
  ['a cell', '<td>1</td>', '1x|'],
  ['two cells', '<td>1</td><td>2</td>', '1|2x'],
  ['a cell with a picture', `<td>1</td><td>${PICTURE}</td>`, '1|x'],
])('whoever pastes %s into a table writes on behind it', async (_what, cells, after) => {
  editor.commands.setContent('<table><tr><td></td><td></td></tr></table>')
  focusOn(editor, 'start')
  paste(`<table><tr>${cells}</tr></table>`)
  await userEvent.keyboard('x')
  expect([...editor.view.dom.querySelectorAll('td')].map(({ textContent }) => textContent).join('|')).toBe(after)
  expect(find('img') !== null).toBe(cells.includes('img'))
})

test.each([
  ['a heading and a paragraph', '<h2>一</h2><p>二</p>', '<h2>一</h2><p>二x</p>'],
  ['a centred line', '<p style="text-align: center">一</p>', '<p>一x</p>'],
  ['words and a picture', `<p>一</p>${PICTURE}`, '<p>一</p><img><p>x</p>'],
  ['words and a line', '<p>一</p><hr>', '<p>一</p><hr><p>x</p>'],
  ['code', '<pre><code>一</code></pre>', '<pre><code>一</code></pre><p>x</p>'],
])(
  'behind %s, pasted between two paragraphs, the next letter stands in a line of its own',
  async (_what, html, after) => {
    editor.commands.setContent('<p>前</p><p></p><p>后</p>')
    focusOn(editor)
    // The inside of the empty paragraph: the first one takes 0 to 3, and this one opens at 3. The
    // pasted blocks replace it, so the expected HTML has no empty line left. Behind a paragraph
    // the letter continues it; behind a picture, a rule or code it needs a new one.
    editor.commands.setTextSelection(4)
    paste(html)
    await userEvent.keyboard('x')
    expect(editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')).toBe(`<p>前</p>${after}<p>后</p>`)
  },
)

test('a foreign picture waits for a press, also when it was cut and pasted', async () => {
  const address = foreign()
  await open(`<p>前</p><img src="${address}" alt="图"><p>后</p>`)
  editor.commands.selectAll()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  expect(dom.querySelector('img[src]')).toBeNull()
  // The editor's own clipboard content must not count as a picture from elsewhere, which would be
  // shown at once. Otherwise cutting and pasting would load it without a press.
  paste(dom.innerHTML)
  expect(find('img[src]')).toBeNull()
  await userEvent.click(find('.held-picture')!)
  expect(find('img[src]')?.getAttribute('src')).toBe(address)
})

test('a held picture is neither fetched for Word nor handed to the program that the text is copied to', async () => {
  // Watches fetch before the sheet is opened, so that a request at that point would be noticed
  // too. The spy sits on the window, which outlives this test's editor, and is therefore taken off
  // again.
  const fetching = vi.spyOn(window, 'fetch')
  await open(`<img src="${foreign()}">`)
  await loadPictures(editor.getJSON().content)
  expect(fetching).not.toHaveBeenCalled()
  fetching.mockRestore()
  expect(documentToWordHtml(editor)).not.toContain('<img')
})

test('a picture of the service does not bring a foreign original along', async () => {
  await open(`<img src="http://127.0.0.1:8787/a.png" data-original-src="${foreign()}">`)
  expect(find('.held-picture')?.textContent).toBe('显示 localhost:1 的图片')
})

test('a pasted picture is shown, but not another address on its host', async () => {
  const address = foreign()
  paste(`<img src="${address}">`)
  // The paste has made this one address known, so it is also shown when opened from storage. The
  // same address with a query is another one: loading it would tell the host the words in it.
  await open(`${editor.getHTML()}<img src="${address}?words=secret">`)
  expect([...editor.view.dom.querySelectorAll('img[src]')].map((one) => one.getAttribute('src'))).toEqual([address])
})

const insert = async (answer: string): Promise<void> => void replaceSelection(editor, answer)

test.each([...ROADS, ['inserted', insert] as const])(
  'lowered signs of %s text stay apart from what they follow, and small print as it is, also in Markdown and Word',
  async (_road, take) => {
    // Digits, n and the minus have lowered characters; without them log₂8 would read log28. The B
    // of 10B has none and stays beside ₁₀, whereas whole words such as water stay plain. A
    // paragraph that is lowered from start to end is small print, so its digits are not converted
    // either.
    await take(
      '<p>log<sub>2</sub>8、H<sub>2</sub>O、CO<sub>2</sub>、x<sub>n</sub>、2<sub>n−1</sub>、1<sub>10B</sub>、S<sub>阴影</sub>、T<sub>water</sub></p>' +
        '<p><sub>图 1：2026 年销量</sub></p><p><sub>Figure 2: 2026</sub></p>',
    )
    const text = 'log₂8、H₂O、CO₂、xₙ、2ₙ₋₁、1₁₀B、S阴影、Twater'
    const all = [text, '图 1：2026 年销量', 'Figure 2: 2026']
    expect(editor.getText().trim()).toBe(all.join('\n\n'))
    expect(editorJsonToMarkdown(editor.getJSON().content)).toBe(all.join('\n\n'))
    for (const line of all) expect(documentToWordHtml(editor)).toContain(line)
  },
)

test('what is copied from an answer arrives with its numbers and formulas', async () => {
  const answer =
    String.raw`长 $\frac{1}{6}$ 米，共 450[^1^]、10<sup>8</sup> 个，log<sub>2</sub>8。` + '\n\n3. B\n7. D\n8. A'
  showForTest(<MarkdownAnswer mdText={answer} isAnswerComplete />)
  // The answer may be rendered with a delay, and what isn't on the page yet can't be selected. The
  // list comes last in it, so an item shows that the rest is there.
  await expect.poll(() => document.querySelector('.result-inner li')).not.toBeNull()
  getSelection()!.selectAllChildren(document.querySelector('.result-inner')!)
  const clipboardData = new DataTransfer()
  document.dispatchEvent(new ClipboardEvent('copy', { clipboardData, cancelable: true }))
  paste(clipboardData.getData('text/html'))
  // The numbers 3, 7 and 8 become two lists, since an HTML list counts on by one: the first starts
  // at 3 with B, the second at 7 with D, and A follows as 8. Classes and data attributes are cut
  // off before comparing.
  expect(editor.getHTML().replace(/ (?:class|data-[\w-]+)="[^"]*"/g, '')).toContain(
    String.raw`<p>长 $\frac{1}{6}$ 米，共 450[1]、10<sup>8</sup> 个，log₂8。</p>` +
      '<ol start="3"><li><p>B</p></li></ol><ol start="7"><li><p>D</p></li><li><p>A</p></li></ol>',
  )
  endShow()
})
