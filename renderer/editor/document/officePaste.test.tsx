/** Text as office programs put it on the clipboard. */
import { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { DocumentSheet } from './DocumentSheet'
import { replaceSelection } from './edits'
import { createEditorExtensions } from './extensions'
import { uploadsOf } from './files/fileHandler'
import { contextOf } from './instanceContext'

let editor: Editor
beforeEach(() => {
  const element = document.body.appendChild(document.createElement('div'))
  editor = new Editor({ element, extensions: createEditorExtensions() })
})
afterEach(() => {
  const element = editor.view.dom.parentElement
  editor.destroy()
  element?.remove()
})

function paste(html: string): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/html', html)
  editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

const WORD = `<html xmlns:o="urn:office" xmlns:w="urn:word">
<head>
<meta http-equiv=Content-Type content="text/html; charset=utf-8">
<meta name=ProgId content=Word.Document>
<link rel=File-List href="file:///C:/Users/me/AppData/Local/Temp/msohtmlclip1/01/clip_filelist.xml">
<!--[if gte mso 9]><xml><w:WordDocument><w:View>Normal</w:View></w:WordDocument></xml><![endif]-->
<style>
<!--
 /* Font Definitions */
 @font-face
	{font-family:宋体;
	panose-1:2 1 6 0 3 1 1 1 1 1;
	mso-font-charset:134;}
 /* Style Definitions */
 p.MsoNormal, li.MsoNormal, div.MsoNormal
	{mso-style-unhide:no;
	margin:0cm;
	text-align:justify;
	text-justify:inter-ideograph;
	mso-pagination:none;
	font-size:10.5pt;
	color:black;}
h1
	{mso-style-link:"标题 1 字符";
	text-align:justify;
	font-size:22.0pt;}
span.a
	{mso-style-name:"标题 1 字符";
	color:black;}
@page WordSection1
	{size:595.3pt 841.9pt;}
div.WordSection1
	{page:WordSection1;}
-->
</style>
<!--[if gte mso 10]><style>table.MsoNormalTable {mso-style-name:普通表格;}</style><![endif]-->
</head>
<body lang=ZH-CN style='tab-interval:21.0pt;word-wrap:break-word;text-justify-trim:punctuation'>
<!--StartFragment-->
<h1 align=center style='text-align:center'><span class=a>灯会通知</span><span lang=EN-US><o:p></o:p></span></h1>
<p class=MsoNormal><span class=a style='color:red'>九月</span><b><span style='mso-ascii-font-family:Calibri'>二十八日</span></b></p>
<p class=MsoNormal align=center style='text-align:center'><span lang=EN-US style='mso-no-proof:yes'><!--[if gte vml 1]><v:shape
 id="图片_x0020_1" type="#_x0000_t75"><v:imagedata src="file:///C:/Users/me/AppData/Local/Temp/msohtmlclip1/01/clip_image001.png" o:title=""/></v:shape><![endif]--><![if !vml]><img
width=320 height=200 src="file:///C:/Users/me/AppData/Local/Temp/msohtmlclip1/01/clip_image002.png" v:shapes="图片_x0020_1"><![endif]></span></p>
<p class=MsoNormal align=right style='text-align:right'>联络组<span lang=EN-US><o:p></o:p></span></p>
<!--EndFragment-->
</body>
</html>`

const TEXT_PROGRAM = `<!DOCTYPE html>
<html>
<head>
	<meta http-equiv="content-type" content="text/html; charset=utf-8"/>
	<title></title>
	<meta name="generator" content="LibreOffice 7.4.7.2 (Linux)"/>
	<style type="text/css">
		@page { size: 8.27in 11.69in; margin: 0.79in }
		p { color: #000000; line-height: 115%; text-align: left; orphans: 2; widows: 2; margin-bottom: 0.1in; background: transparent }
		h1 { text-align: left; font-size: 18pt }
	</style>
</head>
<body lang="zh-CN" link="#000080" vlink="#800000" dir="ltr"><h1 align="center" class="western">
灯会通知</h1>
<p align="center" style="line-height: 100%; margin-bottom: 0in">
<font color="#ff0000"><font face="Noto Serif CJK SC"><font size="2" style="font-size: 10pt"><span lang="zh-CN">九月</span></font></font></font><span style="background: #ffff00">二十八日</span></p>
<p align="right" style="line-height: 100%; margin-bottom: 0in">联络组</p>
</body>
</html>`

const WORKBOOK = `<html xmlns:x="urn:workbook">
<head>
<meta http-equiv=Content-Type content="text/html; charset=utf-8">
<meta name=ProgId content=Excel.Sheet>
<style>
<!--table
	{mso-displayed-decimal-separator:"\\.";
	mso-displayed-thousand-separator:"\\,";}
tr
	{mso-height-source:auto;}
td
	{padding-top:1px;
	color:black;
	font-size:12.0pt;
	font-weight:400;
	text-align:general;
	white-space:nowrap;
	mso-rotate:0;}
.xl65
	{font-weight:700;
	text-align:center;}
-->
</style>
</head>
<body link="#0563C1" vlink="#954F72">
<table border=0 cellpadding=0 cellspacing=0 width=174 style='border-collapse:collapse;width:130pt'>
<!--StartFragment-->
 <col width=87 span=2 style='width:65pt'>
 <tr height=21 style='height:16.0pt'>
  <td height=21 class=xl65 width=87 style='height:16.0pt;width:65pt'>品名</td>
  <td class=xl65 width=87 style='width:65pt'>单价</td>
 </tr>
 <tr height=21 style='height:16.0pt'>
  <td height=21 style='height:16.0pt'>灯笼</td>
  <td align=right>12.5</td>
 </tr>
<!--EndFragment-->
</table>
</body>
</html>`

const ONLINE = `<meta charset='utf-8'><b style="font-weight:normal;" id="internal-guid-1"><h1 dir="ltr" style="line-height:1.38;text-align: center;margin-top:20pt;"><span style="font-size:20pt;font-family:Arial,sans-serif;color:#000000;background-color:transparent;font-weight:400;white-space:pre-wrap;">灯会通知</span></h1><p dir="ltr" style="line-height:1.38;text-align: center;"><span style="font-size:11pt;color:#ff0000;background-color:transparent;font-weight:400;white-space:pre-wrap;">九月</span><span style="font-size:11pt;color:#000000;background-color:transparent;font-weight:700;white-space:pre-wrap;">二十八日</span></p><p dir="ltr" style="line-height:1.38;text-align: right;"><span style="font-size:11pt;color:#000000;white-space:pre-wrap;">联络组</span></p></b><br class="interchange-newline">`

/** Elements with their alignment and colours, without all else. */
const look = (): string =>
  editor
    .getHTML()
    .replace(/ (?!style=)[\w-]+="[^"]*"|<colgroup>.*?<\/colgroup>|<\/?tbody>/g, '')
    .replace(/ style="([^"]*)"/g, (_all, style: string) => ` ${/(?:text-align|color): [^;]*/.exec(style)?.[0] ?? ''}`)
    .replace(/<(\w+) >/g, '<$1>')
    .replace(/<span>(.*?)<\/span>/g, '$1')
    .replace(/(<p>\s*<\/p>)+$/, '')

test.each([
  [
    'a text program',
    WORD,
    '<h1 text-align: center>灯会通知</h1><p text-align: justify><span color: red>九月</span><strong>二十八日</strong></p><p text-align: right>联络组</p>',
  ],
  [
    'another one',
    TEXT_PROGRAM,
    '<h1 text-align: center>灯会通知</h1><p text-align: center><span color: rgb(255, 0, 0)>九月</span><span color: rgb(255, 255, 0)>二十八日</span></p><p text-align: right>联络组</p>',
  ],
  [
    'a workbook',
    WORKBOOK,
    '<table><tr><td text-align: center><p><strong>品名</strong></p></td><td text-align: center><p><strong>单价</strong></p></td></tr><tr><td><p>灯笼</p></td><td text-align: right><p>12.5</p></td></tr></table>',
  ],
  [
    'an online office',
    ONLINE,
    '<h1 text-align: center>灯会通知</h1><p text-align: center><span color: rgb(255, 0, 0)>九月</span><strong>二十八日</strong></p><p text-align: right>联络组</p>',
  ],
])('text from %s keeps its alignment and colours', (_program, html, expected) => {
  paste(html)
  expect(look()).toBe(expected)
})

test.each([
  ['', (table: string) => table],
  [' within another table', (table: string) => `<table><tr><td>${table}</td><td>二</td><td>三</td></tr></table>`],
])('columns of a workbook%s keep their widths, also equal ones', (_where, around) => {
  const sheet = WORKBOOK.replace(/<col .*/, '$&<col width=40>').replaceAll('</tr>', '<td>备注</td></tr>')
  paste(sheet.replace(/<table.*<\/table>/s, around))
  const columns = editor.view.dom.querySelectorAll<HTMLElement>('table:not(:has(table)) col')
  expect(Array.from(columns, ({ style }) => style.width)).toEqual(['87px', '87px', '40px'])
})

/** A paragraph with its sign or number as one program writes it, and another one. */
const WRITERS = {
  one: (mark: string, level: number, text: string) =>
    `<p class=MsoListParagraph style='margin-left:22.0pt;text-indent:-22.0pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
lang=EN-US style='font-family:Wingdings;mso-bidi-font-family:Wingdings'><span style='mso-list:Ignore'>${mark}<span
style='font:7.0pt "Times New Roman"'>&nbsp; </span></span></span><![endif]>${text}<span lang=EN-US><o:p></o:p></span></p>`,
  other: (mark: string, level: number, text: string) =>
    `<p class=MsoNormal  style="margin-left:21.0000pt;text-indent:-21.0000pt;mso-list:l0 level${level} lfo1;" ><![if !supportLists]><span style="font-family:Wingdings;" ><span style='mso-list:Ignore;' >${mark}<span>&nbsp;</span></span></span><![endif]><span style="font-family:宋体;" >${text}</span><span><o:p></o:p></span></p>`,
}

test.each(Object.entries(WRITERS))('points of text programs become points, numbers stay: %s', (_program, write) => {
  paste(
    `<body><!--StartFragment-->${[
      write('l', 1, '牛奶'),
      write('n', 2, '低脂'),
      write('²', 2, '鲜奶'),
      write('l', 1, '鸡蛋'),
      '<p>先做：</p>',
      write('1.', 1, '打蛋'),
      write('②', 1, '加盐'),
      write('·', 2, '少许'),
      write('Ø', 1, '要点'),
      write('§', 2, '细节'),
    ].join('\n')}<!--EndFragment--></body>`,
  )
  expect(look().replace(/(?:&nbsp;|\s)+/g, ' ')).toBe(
    '<ul><li><p>牛奶</p><ul><li><p>低脂</p></li><li><p>鲜奶</p></li></ul></li><li><p>鸡蛋</p></li></ul>' +
      '<p>先做：</p><p>1. 打蛋</p><p>② 加盐</p><ul><li><p>少许</p></li><li><p>要点</p><ul><li><p>细节</p></li></ul></li></ul>',
  )
})

test.each([
  [
    'an empty line',
    '<p>前</p><p></p><p>后</p>',
    4,
    '<p>前</p><p text-align: center>一</p><p text-align: right>二</p><p>后</p>',
  ],
  [
    'an empty point',
    '<ul><li><p></p></li></ul>',
    3,
    '<ul><li><p text-align: center>一</p><p text-align: right>二</p></li></ul>',
  ],
  ['a sentence', '<p>前</p><p>后</p>', 2, '<p>前一</p><p text-align: right>二</p><p>后</p>'],
])('the first of two paragraphs that are pasted on %s', (_where, before, at, expected) => {
  editor.commands.setContent(before)
  editor.commands.setTextSelection(at)
  paste('<p align=center>一</p><p align=right>二</p>')
  expect(look()).toBe(expected)
})

test('whoever pastes text learns how many pictures could not come along', async () => {
  paste(WORD)
  await expect.element(page.getByText('1 张图片没能一起粘贴过来，可以逐张复制')).toBeVisible()
})

const ICON = 'data:image/png;base64,iVBORw0K'
const PHOTO = ICON + 'iVBORw0K'.repeat(500)
/** Some megabytes, as cameras make them. */
const LARGE = ICON + 'iVBORw0K'.repeat(1_250_000)
const LETTER = `<p>前</p><p><span><img width="320" alt="合影" src="${PHOTO}"></span></p><p>后</p>`

test('a photo in pasted text is stored once, and stands in its place as soon as it is', async () => {
  const uploads: { file: File; end: (isStored: boolean) => void }[] = []
  const uploadAttachment = (file: File) =>
    new Promise((resolve, reject) => {
      const end = (isStored: boolean): void =>
        isStored ? resolve({ code: 200, message: 'http://127.0.0.1:8787/a.png' }) : reject(new Error('no'))
      uploads.push({ file, end })
    })
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  const { queue } = uploadsOf(editor)
  const picture = () => editor.view.dom.querySelector('img[src]')

  paste(LETTER.replace(PHOTO, LARGE))
  expect(editor.getHTML().length).toBeLessThan(1000)
  editor.commands.insertContentAt(1, '最')
  await expect.poll(() => uploads.length).toBe(1)
  expect(uploads[0]!.file).toMatchObject({ type: 'image/png', size: 7_500_006 })
  uploads[0]!.end(false)
  await expect.poll(() => queue.files.getState()[0]?.status).toBe('failed')
  expect(new DocumentSheet(editor).isUploading).toBe(true) // it would be lost without a question
  queue.retry(queue.files.getState()[0]!.id)
  await expect.poll(() => uploads.length).toBe(2)
  uploads[1]!.end(true)
  await expect.poll(picture).not.toBeNull()
  const after = '<p>最前</p><img><p>后</p>'
  const html = (): string => editor.getHTML().replace(/<(\w+) [^>]*>/g, '<$1>')
  expect(html()).toBe(after)
  expect(picture()).toMatchObject({ alt: '合影', style: { width: '320px' } })

  editor.commands.undo()
  expect(picture()).toBeNull()
  editor.commands.redo()
  expect([html(), uploads.length]).toEqual([after, 2])
})

test('photos of a table come into their cells, and one writes on behind it', async () => {
  const uploadAttachment = () => Promise.resolve({ code: 200, message: 'http://127.0.0.1:8787/a.png' })
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  editor.commands.setContent('<p>前</p><p></p><p>后</p>')
  editor.commands.setTextSelection(4)
  const cell = `<td><img src="${PHOTO}"></td>`
  paste(`<table><tr>${cell}<td>格</td>${cell}</tr></table>`)
  editor.commands.insertContent('字')
  await expect.poll(() => editor.view.dom.querySelectorAll('img[src]').length).toBe(2)
  expect(look()).toBe(
    '<p>前</p><table><tr><td><img></td><td><p>格</p></td><td><img></td></tr></table><p>字</p><p>后</p>',
  )
})

const IMG = `<img src="${PHOTO}">`
const TWO = `<p>一二</p>${IMG}<p>三四</p>`
/** Behind a sign of the text. */
function behind(sign: string): number {
  let place = 0
  editor.state.doc.descendants(({ text = '' }, at) => {
    if (text.includes(sign)) place = at + text.indexOf(sign) + 1
  })
  return place
}
const select = (from: string, to: string) =>
  editor.commands.setTextSelection({ from: behind(from) - 1, to: behind(to) })
const remove = (from: string, to: string) => select(from, to) && editor.commands.deleteSelection()
const undo = () => editor.commands.undo()
const endStep = () => editor.view.dispatch(closeHistory(editor.state.tr))
function cutAll(): string {
  const clipboardData = new DataTransfer()
  editor.commands.selectAll()
  editor.view.dom.dispatchEvent(new ClipboardEvent('cut', { clipboardData, cancelable: true }))
  return clipboardData.getData('text/html')
}

test.each<[string, string, () => unknown, string]>([
  ['the paste is undone', TWO, undo, '前||后'],
  ['and done again', TWO, () => [undo(), editor.commands.redo()], '前|一二|图|三四|后'],
  ['only the photo was pasted, and is undone', IMG, undo, '前||后'],
  ['a second paste is undone', TWO, () => [paste(IMG), undo()], '前|一二|图|三四|后'],
  [
    'it is undone, pasted once more, undone and done again',
    TWO,
    () => [undo(), paste(TWO), endStep(), undo(), editor.commands.redo()],
    '前|一二|图|三四|后',
  ],
  ['everything is cut, and pasted', TWO, () => paste(cutAll()), '前|一二|图|三四|后'],
  ['everything is deleted', TWO, () => [editor.commands.selectAll(), editor.commands.deleteSelection()], ''],
  ['its text is deleted', `<p>一二</p>${IMG}`, () => remove('一', '二'), '前||图||后'],
  [
    'its text is typed over',
    `<p>一二</p>${IMG}`,
    () => [select('一', '二'), editor.view.dispatch(editor.state.tr.insertText('字'))],
    '前|字|图||后',
  ],
  ['it is pasted once more over the first', TWO, () => [select('一', '四'), paste(TWO)], '前|一二|图|三四|后'],
  ['and that is undone', TWO, () => [select('一', '四'), paste(TWO), undo()], '前|一二|图|三四|后'],
  ['the text on both sides is deleted', TWO, () => remove('二', '三'), '前|一四|后'],
  ['and is brought back', TWO, () => [remove('二', '三'), undo()], '前|一二|图|三四|后'],
  ['the line before it is deleted', TWO, () => remove('一', '二'), '前||图|三四|后'],
  [
    'its text is deleted by the letter',
    `<p>一二</p>${IMG}`,
    () => [remove('二', '二'), remove('一', '一')],
    '前||图||后',
  ],
  ['a letter before it is deleted', `<p>一二</p>${IMG}`, () => remove('二', '二'), '前|一|图||后'],
  [
    'it is deleted from behind, like any picture',
    TWO,
    () =>
      editor
        .chain()
        .setTextSelection(behind('三') - 1)
        .joinBackward()
        .run(),
    '前|一二|三四|后',
  ],
  [
    'its line is split',
    TWO,
    () => editor.chain().setTextSelection(behind('一')).splitBlock().run(),
    '前|一|二|图|三四|后',
  ],
  [
    'its text is rewritten and that undone',
    TWO,
    () => [select('一', '四'), replaceSelection(editor, '甲\n\n乙'), undo()],
    '前|一二|图|三四|后',
  ],
  ['its text is rewritten', TWO, () => [select('一', '四'), replaceSelection(editor, '甲\n\n乙')], '前|甲|图|乙|后'],
])('a photo on its way stands, goes and comes back like any picture: %s', async (_what, html, change, after) => {
  const uploads: (() => void)[] = []
  const stored = { code: 200, message: 'http://127.0.0.1:8787/a.png' }
  const uploadAttachment = () => new Promise((resolve) => uploads.push(() => resolve(stored)))
  contextOf(editor).set({ chatId: 1, services: { attachmentApiService: { uploadAttachment } } as never })
  editor.commands.setContent('<p>前</p><p></p><p>后</p>')
  editor.commands.setTextSelection(4)
  endStep()
  paste(html)
  endStep()
  change()
  const { queue } = uploadsOf(editor)
  expect(queue.files.getState().length).toBe(after.includes('图') ? 1 : 0)
  for (const end of uploads) end()
  await queue.whenArrived()
  const lines = editor.state.doc.children.map(({ type, textContent }) =>
    type.name === 'enhancedImage' ? '图' : textContent,
  )
  expect(lines.join('|')).toBe(after)
})

test('icons stay in the text, and where nothing can be stored, photos, too', () => {
  const addresses = () => [...editor.view.dom.querySelectorAll('img')].map((one) => one.getAttribute('src'))
  paste(LETTER)
  expect(addresses()).toEqual([PHOTO])
  editor.commands.clearContent()
  contextOf(editor).set({ chatId: 1, services: {} as never })
  paste(LETTER.replace(PHOTO, ICON))
  expect(addresses()).toEqual([ICON])
})
