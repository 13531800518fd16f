/*
 * Draws Markdown through AnswerDrawing into plain elements and compares the DOM that results. A
 * drawing is first given its text and whether that text is complete, then worked on until it
 * reports that all is drawn or the callback says that the time is over. The table of cases
 * compares simplified HTML, while the tests below it check growing text, kept nodes, interrupted
 * work, held pictures, the queue and the scroll height. Pressed pictures are remembered in a set
 * that belongs to the heldMedia module, so an address released in one test is no longer held back
 * in later ones.
 */
import { expect, test, vi } from 'vitest'
import '../answer.css'
import type { TextRules } from '../text/rules'
import { AnswerDrawing } from './AnswerDrawing'
import { releasePicture } from './heldMedia'
import { planDrawing } from './drawingQueue'

/**
 * With this callback the time doesn't run out, so a single call of work is expected to draw
 * everything that was set.
 */
const neverOver = (): boolean => false

/**
 * Works on the drawing directly instead of through planDrawing, so a test can look at the box as
 * soon as this returns.
 */
function update(drawing: AnswerDrawing, text: string, complete: boolean): void {
  drawing.set(text, complete)
  drawing.work(neverOver)
}

/**
 * The box isn't attached to the document, which is enough for comparing HTML. A test that measures
 * heights has to attach its own.
 */
function draw(text: string, rules: TextRules = {}): HTMLElement {
  const box = document.createElement('div')
  update(new AnswerDrawing(box, rules), text, true)
  return box
}

/** The HTML with every formula as its source, and without what all links have. */
function htmlOf(box: HTMLElement): string {
  // This changes the box itself, so read anything else from it beforehand. A formula that couldn't
  // be drawn has no annotation and shows up as "⟨undefined⟩".
  for (const formula of box.querySelectorAll('[data-formula]'))
    formula.replaceWith(`⟨${formula.querySelector('annotation')?.textContent.trim()}⟩`)
  // Joining only the contents of the sections keeps the wrappers, and with them the way a text was
  // divided, out of the expected strings.
  const html = Array.from(box.querySelectorAll('.result-section'), (section) => section.innerHTML).join('')
  // Only line ends directly behind a tag are dropped. The one in "echo 中文\n</code>" follows text
  // and stays, so the cases can still check line ends inside code.
  return html.replaceAll(' target="_blank" rel="noopener"', '').replace(/>\n+/g, '>').trim()
}

/**
 * No line end follows the closing fence, so whoever puts text behind it must add one.
 */
const fence = (kind: string, content: string): string => `\`\`\`${kind}\n${content}\n\`\`\``

// The expected value is a string or a matcher such as expect.stringContaining, which toEqual
// accepts too. Without a fourth entry the rules are empty, and some cases come in pairs to show
// what a rule changes: "[^12]" stays text by default but becomes a mark with deepReport, while
// "[^1234]" stays text in both.
test.each<[what: string, text: string, html: string, rules?: TextRules]>([
  ['a comparison', 'a < b && c > d', '<p>a &lt; b &amp;&amp; c &gt; d</p>'],
  ['a type of code', '**List<String>** x<y>z', '<p><strong>List&lt;String&gt;</strong> x&lt;y&gt;z</p>'],
  ['a product', '2*3*4', '<p>2*3*4</p>'],
  ['a spoken tag', 'The <title> tag', '<p>The &lt;title&gt; tag</p>'],
  ['an open comment', '<!-- a\n\nb', '<p>&lt;!-- a</p><p>b</p>'],
  ['a quoted list', '>1. 甲\n>2. 乙', '<blockquote><ol><li>甲</li><li>乙</li></ol></blockquote>'],
  ['a quoted year', '>2024年增长', '<blockquote><p>2024年增长</p></blockquote>'],
  ['a footnote text', '[^1]: 来源', '<p>[^1]: 来源</p>'],
  [
    'a link of a file whose target stands above it',
    '[a]: https://a.test\n\n[a]',
    '<p><a href="https://a.test">a</a></p>',
    { isFile: true },
  ],
  ['indented code of a file', '    echo 中文', '<pre><code>echo 中文\n</code></pre>', { isFile: true }],

  ['a script', '<script>alert(1)</script>', '<p>&lt;script&gt;alert(1)&lt;/script&gt;</p>'],
  ['a script, any HTML allowed', 'a<script>alert(1)</script>', '<p>a</p>', { anyHtml: true }],
  ['a style sheet', '<style>body{display:none}</style>', '<p>&lt;style&gt;body{display:none}&lt;/style&gt;</p>'],
  ['a style sheet, any HTML allowed', '<b>a<style>*{top:0}</style></b>', '<p><b>a</b></p>', { anyHtml: true }],
  ['handlers', '<b onclick="x()" ONFOCUS=x>a</b>', '<p><b>a</b></p>'],
  ['a script address', '<a href="java&#115;cript:x()">a</a> [b](javascript:x)', '<p><a>a</a> [b](javascript:x)</p>'],
  [
    'a drawing as data',
    '<img src="data:image/svg+xml,<svg/>" alt="图"> <img src="data:image/png;base64,AA">',
    expect.not.stringContaining('svg+xml'),
  ],
  ['an address inside the program', '[a](index.html)', '<p><a>a</a></p>'],
  [
    'a covering style',
    '<div style="position:fixed;inset:0;width:100px;color:red;color:#FFF;margin:10 20px">a</div>',
    '<div style="width:100px;color:#FFF;margin:10 20px">a</div>',
  ],
  ['a broken plugin block', fence('plugin_cards', '<img src=x onerror=x()>'), '<p>&lt;img src=x onerror=x()&gt;</p>'],
  ['hostile code', fence('', '</code><img onerror=x>'), expect.stringContaining('&lt;/code&gt;&lt;img onerror=x&gt;')],
  ['a hostile formula', '$\\href{javascript:x}{a}$', expect.not.stringContaining('<a')],

  [
    'bold beside Chinese marks',
    '**“引号”**后文**注意：**请',
    '<p><strong>“引号”</strong>后文<strong>注意：</strong>请</p>',
  ],
  ['bold after bold', '**甲** 乙，**丙**丁', '<p><strong>甲</strong> 乙，<strong>丙</strong>丁</p>'],
  ['products beside brackets', '(a+b)*(c+d)*e', '<p>(a+b)*(c+d)*e</p>'],
  ['a deletion beside Chinese marks', '~~“旧”~~新', '<p><s>“旧”</s>新</p>'],
  [
    'marks that are meant as such',
    '\\*a\\* &amp; [b][c]\n\n[c]: https://c.test',
    '<p>*a* &amp; <a href="https://c.test">b</a></p>',
  ],
  ['prices', '票价$20，学生票$10，$x$ 与 $\\text{速度}$', '<p>票价$20，学生票$10，⟨x⟩ 与 ⟨\\text{速度}⟩</p>'],
  ['formulas', '\\[a\\] \\(x\\) $y$ $$z$$', '<p>⟨a⟩ ⟨x⟩ ⟨y⟩ ⟨z⟩</p>'],
  [
    'a task list',
    '- [ ] a\n- [x] b\n- [c] d',
    '<ul><li class="task">a</li><li class="task done">b</li><li>[c] d</li></ul>',
  ],
  ['dollars', '$5 and $6', '<p>$5 and $6</p>'],
  ['a formula of several lines', '文\n\\[ a\n\nb \\]\n$$c$$', '<p>文</p>⟨a\n\nb⟩\n⟨c⟩'],
  ['a formula with a line like an underline', '$$\na\n=\nb\n$$', '⟨a\n=\nb⟩'],
  ['a comment with an empty line', 'a\n<!-- b\n\nc -->\nd', '<p>a</p><p>d</p>'],
  ['other line ends', 'a\r\rb\r\n\r\nc', '<p>a</p><p>b</p><p>c</p>'],
  ['Arabic', 'مرحبا\n\na', '<p dir="auto">مرحبا</p><p>a</p>'],
  [
    'pictures for other screens',
    '<img src="https://a.test/a" srcset="b 2x">',
    '<img src="https://a.test/a">',
    { anyHtml: true },
  ],
  ['text behind a formula', '$$a$$ 文\n\n$$b$$', '<p>⟨a⟩ 文</p>⟨b⟩'],
  [
    'footnote marks',
    '[^1^][^1.2^][^12][^1234]',
    '<p><span class="custom-footnote" role="button" tabindex="0" data-index="1">1</span><span class="custom-footnote" role="button" tabindex="0" data-index="1.2">1</span>[^12][^1234]</p>',
  ],
  [
    'footnote marks of a deep report',
    '[^12][^1234]',
    '<p><span class="custom-footnote" role="button" tabindex="0" data-index="12">12</span>[^1234]</p>',
    { deepReport: true },
  ],
  ['a picture tag', '<unused3>', '<p>&lt;unused3&gt;</p>'],
  [
    'a picture tag of a source',
    'a<unused12>b',
    '<p>a<span class="doc-image-source-tag" role="button" tabindex="0" data-unusedkey="unused12" data-sourceindex="4">查看图片</span>b</p>',
    { sourceIndex: '4' },
  ],
  [
    'Markdown inside HTML',
    '<details>\n\n**a**\n\n</details>\n\nb',
    '<details><p><strong>a</strong></p></details><p>b</p>',
  ],
  ['a plugin block that is no JSON', fence('metadata', 'no'), '<p>no</p>'],
  ['a document being read', fence('plugin_chat_file', 'vectoring\n'), expect.stringContaining('文档解析中：')],
  [
    'a poster',
    `${fence('metadata', '{"pluginInvoked":true,"pluginMetadataList":[{"pluginId":"plugin-xyz-2018ba0c"}]}')}\n|a|\n|-|\n\n|b|\n|-|`,
    expect.stringMatching(/ckt-poster-table0[^]*ckt-poster-table1/),
  ],
])('%s', (_what, text, html, rules) => expect(htmlOf(draw(text, rules))).toEqual(html))

/**
 * Much of this changes its meaning with what follows: the target of the first link stands far
 * below, "loose now" sets apart items that were tight until then, "---" turns a paragraph into a
 * heading, and some marks and tags stay open to the end. The 45 items, numbered 3 to 47, exceed
 * the 20 that listParts keeps together, so they become parts of 20, 20 and 5. The fence in the
 * first numbered item is indented on every line, or it would end the list.
 */
const everything = `See [a link][later] and **注意：**请看 $x^2$ and \`code\`[^1^].

<div align="center">

**inside** HTML

</div>

text
- a
- b

  loose now

1. x
   ${fence('js', 'let x = 1').replaceAll('\n', '\n   ')}
2. y

Title
---
a | b
--|--
1 | 2
not a table

\\[
a = b

c
\\]
text $$x$$ more

\\[ never closed

- after

[later]: https://a.test "t"

> quote
lazy

${Array.from({ length: 45 }, (_, n) => `${n + 3}. item`).join('\n')}

   of a loose list

<b>open
${fence('python', 'print("a")\n\nprint(1)')}
<div>

never closed
`

// The loop starts with an empty text and stops short of the whole one, which only the last update
// brings, marked as complete. Pieces of one character also cut through fences and formula marks.
// The raw innerHTML is compared, so the wrappers and attributes must agree as well, not just what
// htmlOf leaves.
test.each([1, 2, 13, 100])('a text in pieces of %i ends as if drawn at once', (size) => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  for (let end = 0; end < everything.length; end += size) update(drawing, everything.slice(0, end), false)
  update(drawing, everything, true)
  expect(box.innerHTML).toBe(draw(everything).innerHTML)
})

// Each item has 7 × 3000 = 21,000 characters. More than four pieces for four items means that at
// least one item was itself divided.
test('the points of a huge list keep their numbers in all its pieces', () => {
  const words = '很长的一段话。'.repeat(3000)
  const box = draw(`3. ${words}\n7. ${words}\n8. ${words}\n1200. ${words}`)
  expect(box.querySelectorAll('.result-piece').length).toBeGreaterThan(4)
  const numbers = Array.from(box.querySelectorAll('ol'), (list) => {
    const first = list.querySelector('li')
    // In a piece that goes on with an item, the list's start holds the number. Otherwise the
    // item's own value counts, and since that reads 0 when it isn't set, the start of the list
    // stands in for it.
    return first?.dataset.continues ? list.start : first?.value || list.start
  })
  // The set removes the repeats from divided items and keeps the order in which the numbers first
  // appeared.
  expect([...new Set(numbers)]).toEqual([3, 7, 8, 1200])
})

// Covers two ways to leave a completed text: going on behind its end, and a text that doesn't
// begin with the old one, whose blocks must then disappear.
test('a text that is replaced or goes on after its end is drawn anew', () => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  const [first, second] = ['one\n\ntwo', 'two\n\nthree **x**']
  update(drawing, first, true)
  update(drawing, `${first} and`, true)
  expect(box.textContent).toBe('one\ntwo and\n')
  update(drawing, second, false)
  update(drawing, second, true)
  expect(box.innerHTML).toBe(draw(second).innerHTML)
})

// Checks the identity of the nodes: an element that was rebuilt with equal HTML would no longer be
// inside the box. The count of four matters because every() is also true for an empty list.
test('what is drawn stays while more text comes', () => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  const text = 'first $x$\n\n- ![](https://a.test/a.png) one\n'
  update(drawing, text, false)
  const before = [...box.querySelectorAll('p, .katex, li, img')]
  update(drawing, `${text}- two\n\nnext`, false)
  expect(before).toHaveLength(4)
  expect(before.every((element) => box.contains(element))).toBe(true)
})

// The time is over from the start here, yet each call must still get something done, or the loop
// wouldn't end. More than 1000 unfinished calls for 3000 paragraphs means fewer than three
// paragraphs a call on average.
test('a long text is drawn in steps that end when the time is over', () => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  const text = 'a paragraph\n\n'.repeat(3000)
  drawing.set(text, true)
  let steps = 0
  while (!drawing.work(() => true)) steps++
  expect(steps).toBeGreaterThan(1000)
  expect(box.querySelectorAll('p')).toHaveLength(3000)
})

// The picture gives way to a placeholder that names its host and its alt text. The audio element
// stays, but without autoplay and with preload set to "none". Pressing puts an img with the full
// address, query included, where the placeholder was.
test('an answer about a page asks no other host for a picture until the user presses it', async () => {
  const box = draw('![plan](https://site.test/a.png?talk=secret) <audio src="https://site.test/b" autoplay></audio>', {
    mediaOnPress: true,
  })
  expect(box.querySelector('img, [autoplay]')).toBeNull()
  expect(box.querySelector('audio')?.preload).toBe('none')
  const place = box.querySelector<HTMLElement>('[role="button"]')!
  expect(place.textContent).toBe('显示 site.test 的图片：plan')
  releasePicture(place)
  expect(box.querySelector('img')?.src).toBe('https://site.test/a.png?talk=secret')
})

test('a picture that is pressed while its answer is still being drawn holds up nothing of it', () => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, { mediaOnPress: true })
  drawing.set('a\n\n'.repeat(100) + fence('multi_image_url', '{"url": "https://site.test/late.png"}'), true)
  const find = () => box.querySelector<HTMLElement>('.held-picture')
  // The placeholder is looked for before each step, so the work stops as soon as it is there and
  // the press can come before the drawing has reported its end.
  while (!find() && !drawing.work(() => true));
  releasePicture(find()!)
  drawing.work(neverOver)
  expect(box.querySelectorAll('p')).toHaveLength(100)
  expect(box.querySelector('.result-reach:last-child .result-section')?.lastElementChild?.localName).toBe('img')
})

// Both drawings are planned before the queued microtask runs, and the queue takes the newest
// first. So the broken one throws first and is dropped, and the other still gets its call.
// reportError is replaced so that the expected error can be counted and doesn't fail the run.
test('a drawing that fails leaves the others their turn', async () => {
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  const last = vi.fn(() => true)
  planDrawing({ work: last }, true)
  const broken = {
    work: () => {
      throw new Error('broken')
    },
  }
  planDrawing(broken, true)
  await expect.poll(() => last.mock.calls.length).toBe(1)
  expect(report).toHaveBeenCalledTimes(1)
  vi.unstubAllGlobals()
})

// Needs real layout, hence the attached area with a fixed size and the class for the styles. The
// height is read before scrolling and compared with the one after all parts have passed through
// the view.
test('the scroll bar keeps its scale when the short parts of an answer are laid out', async () => {
  const area = document.body.appendChild(document.createElement('div'))
  area.style.cssText = 'width: 700px; height: 300px; overflow: auto'
  const box = area.appendChild(document.createElement('div'))
  box.className = 'markdown-body'
  update(new AnswerDrawing(box, {}), '一句话。\n\n'.repeat(160), true)
  const claimed = area.scrollHeight
  // Steps of 200 pixels in a view of 300 overlap, so no part is skipped. The height is read anew
  // each turn because it may change as parts are laid out, and the wait for a frame gives the
  // browser time for that.
  for (let top = 0; top < area.scrollHeight; top += 200) {
    area.scrollTop = top
    await new Promise(requestAnimationFrame)
  }
  // With a claimed height of 8000, the final one may lie between about 5,714 and 11,429.
  expect(claimed / area.scrollHeight).toBeGreaterThan(0.7)
  expect(claimed / area.scrollHeight).toBeLessThan(1.4)
  area.remove()
})
