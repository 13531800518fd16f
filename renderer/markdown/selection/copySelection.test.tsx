/*
 * Renders answers in a real browser, selects parts of them and compares what a copy would deliver
 * with fixed text or HTML. Most tests go the same way: draw, wait until the last words are there,
 * set the selection, then call a helper that sends a copy event through the page's own listener.
 * The waiting has to come first, because answers are drawn in steps and a selection needs text
 * nodes that exist. The last test needs no page and checks the HTML made directly from a text.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { MarkdownAnswer } from '../MarkdownAnswer'
import { textToHtml } from './textToHtml'

afterEach(endShow)

/**
 * The numbers jump from 3 to 7, so a copy that merely counted the points would show 4. The code is
 * fenced with tildes because backticks would end the template. The last word occurs nowhere else,
 * which lets show() wait for it.
 */
const ANSWER = String.raw`半径为 $r$，面积 $\frac{1}{2}\pi r^2$，共 10<sup>8</sup>[^1^]。

3. 甲
7. 乙
   - 丙
   - [x] 丁

| a | b |
|---|---|
| 1 | $2$ |

~~~js
if (a) {
  b()
}
~~~

完`

/** A conversation of two turns with what stands around answers. */
async function show(): Promise<void> {
  // Each neighbour of the answers is read differently: the pre-wrap question keeps its line end
  // and two blanks as typed, while the button, the words that can't be selected and the visually
  // hidden ones are left out.
  showForTest(
    <>
      {['问一\n  问二', '问三'].map((question) => (
        <section key={question}>
          <div style={{ whiteSpace: 'pre-wrap' }}>{question}</div>
          <button type="button">编辑</button>
          <MarkdownAnswer mdText={ANSWER} isAnswerComplete />
          <div style={{ userSelect: 'none' }}>由模型生成</div>
          <p className="visually-hidden">回答已结束</p>
        </section>
      ))}
      <textarea aria-label="提问" defaultValue="$x$ 问" />
    </>,
  )
  // a busy machine draws them in several steps
  const answers = () => Array.from(document.querySelectorAll('section'), ({ textContent }) => textContent)
  await expect.poll(() => answers().filter((text) => text.includes('完'))).toHaveLength(2)
}

/** What is copied. The clipboard itself is shared with the tests of other files. */
function copy(type = 'text/plain'): string {
  const selection = getSelection()!
  const clipboardData = new DataTransfer()
  const event = new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true })
  // A focused field gets the event itself; otherwise it starts at the selected text and bubbles up
  // to the document, where copySelection listens.
  const target = document.activeElement === document.body ? selection.anchorNode : document.activeElement
  target?.dispatchEvent(event)
  // A prevented default means that copySelection has filled the clipboard. If not, the browser
  // would copy its own words, so these are returned, whatever type was asked for.
  return event.defaultPrevented ? clipboardData.getData(type) : selection.toString()
}

const SHOWN = String.raw`半径为 $r$，面积 $\frac{1}{2}\pi r^2$，共 10^8[1]。

3. 甲
7. 乙
  • 丙
  ☑ 丁

a	b
1	$2$

if (a) {
  b()
}

完`

/**
 * Finds the first text node of a turn that holds the words. They must lie within one node: words
 * split by markup or by coloured code are not found.
 */
function textIn(words: string, turn = 0): Text {
  const texts = document.createTreeWalker(document.querySelectorAll('section')[turn]!, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) if (texts.currentNode.textContent?.includes(words)) return texts.currentNode as Text
  throw new Error(`There is no "${words}"`)
}

test('a selection over several turns is copied whole, in its order, without buttons', async () => {
  await show()
  // Offset 1 skips the first letter of the question, so the expected text begins with its second
  // one.
  getSelection()!.setBaseAndExtent(textIn('问一'), 1, textIn('完', 1), 1)
  expect(copy()).toBe(`一\n  问二\n\n${SHOWN}\n\n问三\n\n${SHOWN}`)
})

// The offsets count within the text node that was found: 1 in "，面积 " skips the comma. A formula
// that is touched comes whole. A piece of a single text is left to the browser, so "半径为 " keeps
// its blank and the point selected by three clicks comes without "3. ".
test.each([
  ['within a sentence', '面积', 1, '共 10', 2, String.raw`面积 $\frac{1}{2}\pi r^2$，共`],
  ['from a formula on', 'r', 0, '，面积', 3, '$r$，面积'],
  ['up to a formula', '半径', 0, '半径', 4, '半径为 '],
  ['from one point to the next', '甲', 0, '乙', 1, '3. 甲\n7. 乙'],
  ['one point, by three clicks', '甲', 0, '乙', 0, '甲\n'],
  ['within code', '(a)', 2, '()', 1, 'a) {\n  b('],
  ['from code on', '(a)', 2, '完', 1, 'a) {\n  b()\n}\n\n完'],
])('a part of an answer: %s', async (_what, from, start, to, end, expected) => {
  await show()
  getSelection()!.setBaseAndExtent(textIn(from), start, textIn(to), end)
  expect(copy()).toBe(expected)
})

// Brackets appear where a raised or lowered sign would be misread: "n+1" is more than one word or
// number, and the 2 of the logarithm is followed by the figure 8. Wide blanks at the beginning
// stay, while ordinary ones shrink to one. An empty point keeps its number, and a table starts on
// the line of its own.
test.each([
  ['2<sup>n+1</sup>、x<sup>(1)</sup>、10<sup>-3</sup>、log<sub>2</sub>8', '2^(n+1)、x^(1)、10^-3、log_(2)8'],
  ['450<sup>[1]</sup>，40<sup>°</sup>，21<sup>st</sup>', '450[1]，40°，21st'],
  ['　　首行 **缩进**  的 `a  b`\n次行', '　　首行 缩进 的 a b\n次行'],
  ['5. 甲\n\n   乙\n6.\n7. | a |\n   |---|\n   | 1<br>2 |', '5. 甲\n乙\n6. \n7. a\n1 2'],
])('the text of %j', async (text, expected) => {
  showForTest(<MarkdownAnswer mdText={text} isAnswerComplete />)
  await expect.poll(() => document.querySelector('.result-inner')?.textContent).toBeTruthy()
  getSelection()!.selectAllChildren(document.querySelector('.result-inner')!)
  expect(copy()).toBe(expected)
})

// Every text ends its selection at 乙. Headings, tables and links bring their own element along,
// but a bold line loses its paragraph and paragraphs within a point lose the list.
test.each([
  [
    'a table from its headings on',
    '| 甲 | b |\n|---|---|\n| 1 | 乙 |',
    /^<table border="1".*<th>甲.*<td>乙<\/td>.*<\/table>$/s,
  ],
  ['a whole heading', '## 甲**乙**\n\n丙', /^<h2>甲<strong>乙<\/strong><\/h2>$/],
  ['a bold line', '**甲乙**\n\n丙', /^<strong>甲乙<\/strong>$/],
  ['a letter within a point', '1. 丙\n\n   甲\n\n   乙', /^<p>甲<\/p>\s*<p>乙<\/p>$/],
  ['a link', '丙[甲乙](https://a.example/)', /^<a href="https:\/\/a.example\/">甲乙<\/a>$/],
])('%s stays what it is', async (_what, text, html) => {
  showForTest(
    <section>
      <MarkdownAnswer mdText={text} isAnswerComplete />
    </section>,
  )
  await expect.poll(() => document.querySelector('section')?.textContent).toContain('乙')
  const end = textIn('乙')
  getSelection()!.setBaseAndExtent(textIn('甲'), 0, end, end.length)
  expect(copy('text/html')).toMatch(html)
})

test('lines of code are copied with their ends', async () => {
  showForTest(
    <section>
      <MarkdownAnswer mdText={'```\n甲\n乙\n丙\n```'} isAnswerComplete />
      {['复制', '重新回答', '分享'].map((name) => (
        <div key={name}>
          <button type="button" aria-label={name} />
        </div>
      ))}
      <p>丁</p>
    </section>,
  )
  await expect.poll(() => document.querySelector('.result-inner')?.textContent).toContain('丙')
  const code = textIn('甲')
  // The end lies behind the second line end, so two whole lines are selected. The plain text keeps
  // that line end, while the HTML goes without it.
  getSelection()!.setBaseAndExtent(code, 0, code, '甲\n乙\n'.length)
  expect(copy()).toBe('甲\n乙\n')
  expect(copy('text/html')).toMatch(/^<pre><code.*>甲\n乙<\/code><\/pre>$/)
  // three clicks, or a drag behind the last one, go on up to the next words
  getSelection()!.setBaseAndExtent(code, 0, textIn('丁'), 0)
  // The selection reaches past the empty blocks of the buttons, whose line ends must shrink to the
  // single one behind the code.
  expect(copy()).toBe('甲\n乙\n丙\n')
})

test('links beside answers stay links, and their words stand as on the screen', async () => {
  showForTest(
    <>
      <MarkdownAnswer mdText="甲" isAnswerComplete />
      <ul style={{ listStyle: 'none' }}>
        {['乙', '丙'].map((name) => (
          <li key={name}>
            <a href="https://a.example/">{name}</a>
          </li>
        ))}
      </ul>
    </>,
  )
  await expect.element(page.getByText('丙')).toBeInTheDocument()
  getSelection()!.selectAllChildren(document.querySelector('ul')!)
  expect(copy('text/html')).toMatch(/<a href="https:\/\/a.example\/">乙<\/a>.*<a href="https:\/\/a.example\/">丙<\/a>/)
  // The words come from the browser here, so the points don't get the "• " that plainText would
  // write.
  expect(copy()).toBe('乙\n丙')
})

test('what is selected in a field is copied as it is', async () => {
  await show()
  // The click gives the field the focus, which makes copy() send the event there.
  await page.getByRole('textbox', { name: '提问' }).click()
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}')
  expect(copy()).toBe('$x$ 问')
})

test('words of a chart are copied as the browser does it', async () => {
  showForTest(
    <div data-file-text="">
      <svg>
        <text y="20">4月</text>
        <text y="40">5月</text>
      </svg>
      <MarkdownAnswer mdText="" />
    </div>,
  )
  await expect.element(page.getByText('5月')).toBeVisible()
  getSelection()!.selectAllChildren(document.querySelector('svg')!)
  // Nothing is read from an svg, so readSelection gives up and the browser's words are taken. What
  // blanks it puts between them is left open.
  expect(copy()).toMatch(/^4月\s*5月$/)
})

test('lists, tables and paragraphs that are drawn in pieces arrive whole', async () => {
  const points = Array.from({ length: 45 }, (_, index) => `${index * 2 + 1}. 第${index}题`)
  const rows = Array.from({ length: 3000 }, (_, index) => `| ${index} | 甲乙丙丁 |`)
  const long = '一二三四五六七八九十'.repeat(6000)
  const text = [points.join('\n'), `| a | b |\n|---|---|\n${rows.join('\n')}`, long].join('\n\n')
  showForTest(<MarkdownAnswer mdText={text} isAnswerComplete />)
  // The long paragraph has 60,000 letters and the rows have about 23,000, so neither alone ends
  // the waiting.
  await expect.poll(() => document.querySelector('.result-inner')?.textContent.length).toBeGreaterThan(80_000)
  getSelection()!.selectAllChildren(document.querySelector('.result-inner')!)
  // The expected text is made from the source: the line below the headings goes, and "| 7 | 甲乙丙丁
  // |" becomes two cells with a tab between them. A list, table or paragraph still in pieces would
  // show extra line ends.
  expect(copy()).toBe(text.replace('|---|---|\n', '').replace(/^\| (.*) \| (.*) \|$/gm, '$1\t$2'))
})

test.each([
  ['code with its language', '```js\na\n```', '<pre><code class="language-js">a</code></pre>'],
  ['the marks of a report', '450[^12]', '<p>450[12]</p>'],
  [
    'a picture that waits for a press',
    '![猫](https://a.example/b.png)',
    '<p><a href="https://a.example/b.png">显示 a.example 的图片：猫</a></p>',
  ],
])('the HTML of a whole text: %s', (_what, text, html) => {
  expect(textToHtml(text, { deepReport: true })).toBe(html)
})
