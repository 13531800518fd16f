/*
 * Checks how Markdown takes the place of a selection, a cursor or a remembered passage, and what
 * becomes of pictures, uploads and undo steps meanwhile. The tests share one editor: show() fills
 * it from HTML and selects what stands between two signs, an edit follows, and html() reads the
 * document back in a short form. Later tests remember a passage, let something else change the
 * document, and then replace or restore the passage. Uploads wait in a list until arrive()
 * completes them, so a test decides when a file lands.
 */
import { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { afterEach, expect, test } from 'vitest'
import { getSelectedText, type Passage, rememberSelection, replaceSelection } from './edits'
import { createEditorExtensions } from './extensions'
import { uploadsOf } from './files/fileHandler'
import { contextOf } from './instanceContext'

const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
afterEach(() => editor.setEditable(true))

/** "«" and "»" stand around the selected text. */
function show(html: string): void {
  editor.commands.setContent(html)
  const places: number[] = []
  editor.state.doc.descendants((node, at) => {
    // A text node begins at `at`, so a sign stands at `at` plus its index. In `<p>前«一»后</p>` the
    // two signs stand at 2 and 4.
    for (const { index } of node.text?.matchAll(/[«»]/g) ?? []) places.push(at + index)
  })
  const [from = 0, to = 0] = places
  // The closing sign goes first. Were the opening one taken out before it, the closing sign would
  // move from 4 to 3, and `to` would hit the letter behind.
  editor
    .chain()
    .deleteRange({ from: to, to: to + 1 })
    .deleteRange({ from, to: from + 1 })
    .run()
  // One less, as the opening sign in front is gone by now: 2 to 3 holds 一. With nothing between
  // the signs this gives a cursor.
  editor.commands.setTextSelection({ from, to: to - 1 })
  // Ends the undo step of this preparation. A change that does not close the history itself, such
  // as that of type(), could otherwise join it, and one undo would take the content away too.
  editor.view.dispatch(closeHistory(editor.state.tr))
}
/** Without attributes, and without the empty paragraph that ends every document. */
const html = (): string =>
  editor
    .getHTML()
    .replace(/<(\w+) [^>]*>/g, '<$1>')
    .replace(/<colgroup>.*?<\/colgroup>|<\/?tbody>|<p><\/p>$/g, '')

const IMG = '<img src="data:image/png;base64,">'
const table = (...cells: string[]): string =>
  `<table><tr>${cells.map((cell) => `<td><p>${cell}</p></td>`).join('')}</tr></table>`
const list = (...items: string[]): string => `<ul>${items.map((item) => `<li><p>${item}</p></li>`).join('')}</ul>`
const code = (text: string): string => `<pre><code>${text}</code></pre>`

// A row holds a name, the document with its selection, the Markdown and the expected document.
// With two items selected and three lines given, 甲 and 乙 take the items, and 丙 becomes a third one
// that also gets the 尾 from behind the selection. A picture, table or code block that the
// selection merely reaches over stays, and the new text goes around it.
test.each([
  ['a word', '<h2>灯会«手册»指南</h2>', '**说明**', '<h2>灯会<strong>说明</strong>指南</h2>'],
  ['one item', '<ul><li>«一»</li><li>二</li></ul>', '甲', '<ul><li><p>甲</p></li><li><p>二</p></li></ul>'],
  ['items', '<ul><li>«一</li><li>二»</li></ul>', '甲\n乙', '<ul><li><p>甲</p></li><li><p>乙</p></li></ul>'],
  [
    'more lines',
    '<ul><li>«一</li><li>二»尾</li></ul>',
    '甲\n乙\n丙',
    '<ul><li><p>甲</p></li><li><p>乙</p></li><li><p>丙尾</p></li></ul>',
  ],
  ['fewer lines', '<p>«一</p><p>二</p><p>三»尾</p>', '甲', '<p>甲尾</p>'],
  ['a list for a paragraph', '<p>«一»</p>', '- 甲\n- 乙', '<ul><li><p>甲</p></li><li><p>乙</p></li></ul>'],
  ['lines for a paragraph', '<p>前«一»后</p>', '甲\n\n乙', '<p>前甲</p><p>乙后</p>'],
  ['a paragraph with its line end', '<p>«一</p><p>»二</p>', '甲', '<p>甲</p><p>二</p>'],
  ['a line end before a heading', '<p>«一</p><h2>»二</h2>', '甲\n\n乙', '<p>甲</p><p>乙</p><h2>二</h2>'],
  ['a line end before the passage', '<h2>一«</h2><p>二»</p>', '甲', '<h2>一</h2><p>甲</p>'],
  ['a line with its break', '<p>«一<br>»二</p>', '甲', '<p>甲<br>二</p>'],
  ['a word with its blank', '<p>«one »two</p>', 'three', '<p>three two</p>'],
  ['lines with breaks', '<p>«一<br>二</p><p>三»</p>', '甲\n乙\n丙', '<p>甲<br>乙</p><p>丙</p>'],
  ['an item with its line end', list('«一', '»二'), '甲', list('甲', '二')],
  ['a list for items', list('前', '«一', '二»', '后'), '- 甲\n- 乙', list('前', '甲', '乙', '后')],
  ['a paragraph and an item', `<p>«一</p>${list('二»', '三')}`, '甲', `<p>甲</p>${list('三')}`],
  ['text around a picture', `<p>«一</p>${IMG}<p>二»</p>`, '甲\n乙', '<p>甲</p><img><p>乙</p>'],
  ['one line around a picture', `<p>«一</p>${IMG}<p>二»尾</p>`, '甲', '<p>甲</p><img><p>尾</p>'],
  ['blocks around a picture', `<p>«一</p>${IMG}<p>二»</p>`, '甲\n\n- 乙', `<p>甲</p><img>${list('乙')}`],
  ['one block around a picture', `<p>«一</p>${IMG}<p>二»</p><p>三</p>`, '- 甲', `${list('甲')}<img><p>三</p>`],
  ['text around a table', `<p>«一</p>${table('a', 'b')}<p>二»</p>`, '甲\n乙', `<p>甲</p>${table('a', 'b')}<p>乙</p>`],
  ['text up into a table', `<p>«一</p>${table('a»b', 'c')}`, '甲\n\n乙', `<p>甲</p><p>乙</p>${table('ab', 'c')}`],
  ['a cell', table('«a', '»b'), '甲', table('甲', 'b')],
  [
    'a table for a word',
    '<p>前«一»后</p>',
    '| 甲 |\n| --- |\n| 乙 |',
    '<p>前</p><table><tr><th><p>甲</p></th></tr><tr><td><p>乙</p></td></tr></table><p>后</p>',
  ],
  ['a heading and its text', '<h2>«一</h2><p>二»</p>', '甲\n乙。\n丙。', '<h2>甲</h2><p>乙。</p><p>丙。</p>'],
  ['a heading that is left out', '<h2>«一</h2><p>二»</p>', '甲。', '<p>甲。</p>'],
  ['the end of a heading', '<h2>前«一</h2><p>二»</p>', '甲。', '<h2>前</h2><p>甲。</p>'],
  ['the start of a heading', '<p>«一</p><h2>二»尾</h2>', '甲。', '<p>甲。</p><h2>尾</h2>'],
  ['a heading with more text', '<h2>«一»</h2><p>二</p>', '甲\n乙。', '<h2>甲</h2><p>乙。</p><p>二</p>'],
  ['paragraphs for a heading', '<h2>«一»</h2><p>二</p>', '甲。\n\n乙。', '<p>甲。</p><p>乙。</p><p>二</p>'],
  ['blocks for a heading', '<h2>«一»</h2><p>二</p>', '甲。\n\n- 乙', `<p>甲。</p>${list('乙')}<p>二</p>`],
  ['blocks up into a heading', '<p>«一</p><h2>二»尾</h2>', '- 甲', `${list('甲')}<h2>尾</h2>`],
  ['a heading for a heading', '<h2>«一</h2><p>二»</p>', '## 甲\n\n乙', '<h2>甲</h2><p>乙</p>'],
  ['more text before a heading', '<p>«一</p><h2>二»</h2>', '甲。\n乙。\n丙', '<p>甲。</p><p>乙。</p><h2>丙</h2>'],
  ['a line of code', code('«a\n»b'), '# *c*\n  d', code('# *c*\n  d\nb')],
  ['code in a fence', code('«a»'), '```js\nb\n```', code('b')],
  ['text around code', `<p>«一</p>${code('a')}<p>二»</p>`, '甲', `<p>甲</p>${code('a')}`],
  ['the cursor', '<p>前«»后</p>', '甲', '<p>前甲后</p>'],
  ['the cursor in mid-sentence', '<p>前«»后</p>', '甲\n\n乙', '<p>前</p><p>甲</p><p>乙</p><p>后</p>'],
  ['the cursor, by a list,', '<p>前«»后</p>', '- 甲\n- 乙', `<p>前</p>${list('甲', '乙')}<p>后</p>`],
  ['a word, by a list,', '<p>前«一»后</p>', '- 甲', `<p>前</p>${list('甲')}<p>后</p>`],
  ['the cursor in a heading', '<h2>前«»后</h2>', '- 甲', `<h2>前后</h2>${list('甲')}`],
  ['an empty item', list('一', '«»'), '- 甲\n- 乙', list('一', '甲', '乙')],
  ['nothing but a picture', `<p>一«</p>${IMG}<p>»二</p>`, '甲', '<p>一</p><img><p>甲二</p>'],
])('%s is replaced, and one step back brings it again', (_what, before, markdown, after) => {
  show(before)
  const old = html()
  expect(replaceSelection(editor, markdown)).toBe(true)
  expect(html()).toBe(after)
  editor.commands.undo()
  expect(html()).toBe(old)
})

test('what is inserted twice stands there twice', () => {
  for (const [before, answer] of [
    ['<p>前«»后</p>', '甲'],
    ['<p>前«»</p><h2>后</h2>', '- 甲'],
    ['<p>«»</p><h2>后</h2>', `![甲](https://a.example/1.png)`],
    ['<p>«前»</p><h2>后</h2>', '# 甲\n\n一'],
  ] as const) {
    show(before)
    replaceSelection(editor, answer)
    // The first answer has to leave the cursor behind itself, or this one would land in front of
    // it or inside the heading that follows.
    replaceSelection(editor, answer.replace('甲', '乙'))
    editor.commands.insertContent('丙')
    // The full HTML is searched, as in the picture row 甲 and 乙 are alternative texts, and html()
    // would cut those off with the other attributes.
    const signs = editor
      .getHTML()
      .match(/[前甲乙丙后]/g)!
      .join('')
    expect(signs.replace('前', '')).toBe('甲乙丙后')
  }
})

// Where the new text ends in a paragraph or an item, the letter joins that last line, as in 乙字.
// Behind code it gets a paragraph of its own, so that it neither becomes code nor runs into 后.
test.each([
  ['the cursor, by a heading and a paragraph', '«»', '# 甲\n\n乙', '<h1>甲</h1><p>乙字</p>'],
  ['the cursor, by code', '«»', '甲\n\n```\n乙\n```', `<p>甲</p>${code('乙')}<p>字</p>`],
  ['a paragraph, by a list', '«中»', '- 甲\n- 乙', list('甲', '乙字')],
  ['a paragraph, by code', '«中»', '```\n甲\n```', `${code('甲')}<p>字</p>`],
])('the next letter does not begin the paragraph that follows: %s', (_what, middle, markdown, after) => {
  show(`<p>前</p><p>${middle}</p><p>后</p>`)
  replaceSelection(editor, markdown)
  editor.commands.insertContent('字')
  expect(html()).toBe(`<p>前</p>${after}<p>后</p>`)
})

test('a remembered passage moves along; a second text takes the place of the first', () => {
  show('<p>前«一»后</p>')
  const passage = rememberSelection(editor)!
  expect(passage.text).toBe('一')
  // Four letters and the two ends of their paragraph put six positions in front, so the passage
  // moves from 2 to 8. The cursor then goes elsewhere, which shows that replace() follows the
  // passage and not the selection.
  editor.commands.insertContentAt(0, '<p>新的一段</p>')
  editor.commands.setTextSelection(1)
  passage.replace('很长的甲')
  editor.commands.insertContentAt(1, '开头')
  passage.replace('乙')
  expect(html()).toBe('<p>开头新的一段</p><p>前乙后</p>')
  // Takes back 乙 alone, as 开头 belongs to an earlier step. The passage must still know its place
  // when 丙 comes.
  editor.commands.undo()
  passage.replace('丙')
  expect(html()).toBe('<p>开头新的一段</p><p>前丙后</p>')
})

test('what stays in the document is not given to be rewritten', () => {
  show(`<p>«一<br>二</p>${table('a')}${code('b')}<p>三</p><p>»四</p>`)
  expect(rememberSelection(editor)?.text).toBe('一\n二\n三')
})

test('the lines of a selected text stay apart, also within a paragraph', () => {
  show(`<p>«每月 8000<br>3 号楼</p>${IMG}<p>二»</p>`)
  expect([getSelectedText(editor), getSelectedText(editor, ' ')]).toEqual([
    '每月 8000\n3 号楼\n二',
    '每月 8000 3 号楼 二',
  ])
})

test('text of several cells is no passage', () => {
  show(table('«a', 'b»'))
  expect([rememberSelection(editor), replaceSelection(editor, '甲')]).toEqual([null, false])
  // Before this, a text selection ran from one cell into the other; now the cells themselves are
  // selected. The first stands at 2, within table and row, and takes up five positions with its
  // paragraph and letter, so the second stands at 7. A range for each cell makes selectedPlaces()
  // answer null.
  editor.commands.setCellSelection({ anchorCell: 2, headCell: 7 })
  expect([rememberSelection(editor), replaceSelection(editor, '甲')]).toEqual([null, false])
  expect(html()).toBe(table('a', 'b'))
})

/**
 * Places are those of the document at the time of the call. The row that types at both edges
 * therefore begins with the far one: 尾 at 8 leaves 2 where it was. An empty text deletes the
 * range.
 */
const type = (text: string, from: number, to = from) => editor.view.dispatch(editor.state.tr.insertText(text, from, to))
const undo = () => editor.commands.undo()
const WHOLE = '<p>前甲</p><p>乙后</p>'

// the passage stands from 2 to 8
test.each<[string, (passage: Passage) => unknown, string | null]>([
  ['a version was undone', (passage) => [passage.replace('子\n丑\n寅'), undo()], WHOLE],
  ['a shorter one was undone', (passage) => [passage.replace('子'), undo()], WHOLE],
  ['one was redone', (passage) => [passage.replace('一二\n三四\n寅'), undo(), editor.commands.redo()], WHOLE],
  ['a list was chosen before', (passage) => passage.replace('- 子\n- 丑\n\n# 寅'), WHOLE],
  ['a version was typed on', (passage) => [passage.replace('子'), type('字', 3)], '<p>前甲</p><p>乙字后</p>'],
  ['it was deleted and brought back', () => [type('', 2, 8), undo()], WHOLE],
  ['it was made bold', () => editor.commands.setBold(), WHOLE],
  ['its edges were typed at', () => [type('尾', 8), type('头', 2)], '<p>前头甲</p><p>乙尾后</p>'],
  ['it was typed over', () => [type('新', 2, 8), type('的', 3)], null],
  ['a part was typed over', () => type('新', 1, 3), null],
  ['it was typed into', () => type('新', 3), null],
  ['a version was typed into', (passage) => [passage.replace('子丑'), type('新', 3)], null],
])('a passage is replaced whole or not at all: %s', (_what, meanwhile, after) => {
  show('<p>前«一二</p><p>三四»后</p>')
  const passage = rememberSelection(editor)!
  meanwhile(passage)
  const before = html()
  // The array is filled from left to right: isGone is asked before replace() runs, and html()
  // shows what that did. Where `after` is null, the document must stay as it was after
  // `meanwhile`, hence `before`.
  expect([passage.isGone, passage.replace('甲\n乙'), html()]).toEqual([!after, Boolean(after), after ?? before])
  passage.forget()
})

const uploads: (() => void)[] = []
const uploadAttachment = ({ name }: File) =>
  new Promise((resolve) => uploads.push(() => resolve({ code: 200, message: `http://127.0.0.1:8787/${name}` })))

/**
 * An upload finishes only when its function in `uploads` is called, here the oldest first. The
 * timer after each turn lets promise callbacks run before the queue is asked again. A turn may
 * find nothing waiting, hence the optional call.
 */
async function arrive(): Promise<void> {
  const { queue } = uploadsOf(editor)
  for (; queue.isUploading; await new Promise((resolve) => setTimeout(resolve))) uploads.shift()?.()
}
function drop(at: number, ...names: string[]): void {
  const files = names.map((name) => new File(['a'], name, { type: name.endsWith('png') ? 'image/png' : 'text/plain' }))
  uploadsOf(editor).add(files, at)
}
const TXT = '<p><a>a.txt</a></p>'

// the files stand between the two paragraphs, from 4 on
test.each<[string, string[], string, (passage: Passage) => unknown, string | null]>([
  ['a photo arrives', ['a.png'], '甲\n乙', arrive, '<img>'],
  ['two photos arrive', ['a.png', 'b.png'], '甲', arrive, '<img><img>'],
  ['a text file arrives', ['a.txt'], '甲\n乙\n丙', arrive, TXT],
  ['a photo and a text file arrive', ['a.png', 'a.txt'], '- 甲\n- 乙', arrive, `<img>${TXT}`],
  [
    'one of two is taken away',
    ['a.png', 'a.txt'],
    '甲',
    async () => [editor.commands.deleteRange({ from: 4, to: 5 }), await arrive()],
    TXT,
  ],
  [
    'a photo that is there is taken away',
    ['a.png'],
    '甲',
    async () => [await arrive(), editor.commands.deleteRange({ from: 4, to: 5 })],
    '',
  ],
  [
    'the answer comes in pieces',
    ['a.png', 'a.txt'],
    '甲',
    async (passage) => [await arrive(), passage.grow('甲。\n乙。')],
    `<img>${TXT}`,
  ],
  [
    'it has a heading by now',
    ['a.png'],
    '甲',
    async () => [editor.commands.insertContentAt(0, '<h1>题</h1>'), await arrive()],
    '<img>',
  ],
  [
    'one is put into the new text',
    ['a.txt'],
    '- 甲\n- 乙',
    async () => [drop(4, 'b.png'), await arrive()],
    `<img>${TXT}`,
  ],
  ['the user has written in it', ['a.png'], '甲', async () => [type('新', 3), await arrive()], null],
])(
  'whoever refuses a rewritten passage gets the old words back, and the files in it stay: %s',
  async (_what, names, markdown, meanwhile, files) => {
    contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
    show('<p>前«一</p><p>二»后</p>')
    // Dropped before the selection is remembered, so the files lie within the passage. 甲 is as
    // long as 一, which keeps the first file at 4 after the rewrite, where two of the rows delete
    // it.
    drop(4, ...names)
    const passage = rememberSelection(editor)!
    passage.grow(markdown)
    await meanwhile(passage)
    const before = html()
    passage.restore()
    // Null is asked for by name, as an empty string is a result of its own: the old words return
    // and no file is left. With null, restore() must leave alone what the user has written into.
    // The heading is taken out because it was put in front of the passage.
    expect(html().replace('<h1>题</h1>', '')).toBe(files === null ? before : `<p>前一</p>${files}<p>二后</p>`)
    passage.forget()
  },
)

test.each(['a.png', 'a.txt'])(
  'whoever takes a version back after %s has arrived can choose another one',
  async (name) => {
    contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
    show('<p>«一</p><p>二»</p>')
    drop(3, name)
    const passage = rememberSelection(editor)!
    passage.replace('甲')
    await arrive()
    const file = name === 'a.png' ? '<img>' : TXT
    // The file arrived after the replacement, yet this one step takes back the replacement and
    // leaves the file between the old paragraphs.
    undo()
    expect(html()).toBe(`<p>一</p>${file}<p>二</p>`)
    expect([passage.replace('丙\n丁'), html()]).toEqual([true, `<p>丙</p>${file}<p>丁</p>`])
  },
)

// the file comes behind the first new paragraph, and stands at "|" when the old words are back
test.each([
  ['a photo among paragraphs', '<p>«一»</p>|<p>后</p>', '甲\n\n乙\n\n![丙](https://a.example/1.png)', 'a.png'],
  ['a photo before a table', '<p>«一</p><p>二»</p>|<p>后</p>', '甲\n\n| 乙 |\n| --- |\n\n丙', 'a.png'],
  ['a text file in a cell', '<table><tr><td><p>«一»</p>|</td></tr></table>', '甲\n\n乙', 'a.txt'],
])('what was put into the new text stays when that is refused: %s', async (_what, old, markdown, name) => {
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  show(old.replace('|', ''))
  const passage = rememberSelection(editor)!
  // One position for 甲 and one for the end of its paragraph. In the first row the selection begins
  // at 1, so the file goes to 3.
  const place = editor.state.selection.from + 2
  passage.replace(markdown)
  drop(place, name)
  await arrive()
  const file = name === 'a.png' ? '<img>' : TXT
  expect(html()).toContain(`<p>甲</p>${file}`)
  passage.restore()
  const back = old.replace(/«|»/g, '').replace('|', file)
  expect(html()).toBe(back)
  const renew = (text: string): string => text.replace('一', '丁').replace('二', '戊')
  // The passage must be usable again after restore(): its text holds the old words, and with these
  // exchanged the document must show the same exchange, the file still in its place.
  expect([passage.replace(renew(passage.text)), html()]).toEqual([true, renew(back)])
  passage.forget()
})

test('two passages of one paragraph are replaced each for itself', () => {
  show('<p>«一»，二</p>')
  const first = rememberSelection(editor)!
  editor.commands.setTextSelection({ from: 3, to: 4 })
  const second = rememberSelection(editor)!
  // Each passage has to follow the changes of the other. 甲甲 is one letter longer than 一 and pushes
  // 二 from 3 to 4; 丙 later draws its successor back.
  for (const [passage, text] of [
    [first, '甲甲'],
    [second, '乙'],
    [first, '丙'],
    [second, '丁'],
  ] as const)
    passage.replace(text)
  expect(html()).toBe('<p>丙，丁</p>')
})

test('a document that is being written by somebody else stays as it is', () => {
  show('<p>«一»</p>')
  // Remembered while editing is still allowed, so the refusal depends on the state of the editor
  // when replace() is called.
  const passage = rememberSelection(editor)!
  editor.setEditable(false)
  expect([replaceSelection(editor, '甲'), passage.replace('甲'), html()]).toEqual([false, false, '<p>一</p>'])
})
