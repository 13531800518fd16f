/*
 * Shows files in a real browser and checks what a reader would meet: visible text, messages for
 * unreadable files, geometry, pixel colours, selection and clipboard. A test builds its file as
 * text or as a packed archive, or takes a sample, and gives `show` its address together with the
 * extension that picks the viewer. Viewers draw asynchronously, so expectations on the page are
 * mostly polled, and direct measurements come after something has been awaited. Small builders
 * further down write PDF files and slides with known coordinates, which the numbers in the
 * expectations rely on. What was shown is cleared after each test, while spies and stubs are
 * undone by the test that sets them.
 */
import JSZip from 'jszip'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { container, copy, drag, middleOf, pack, paste, type Point, relations, sample, show, text } from './showFile'

afterEach(endShow)

/** Texts in the page and in the frames that it may look into. */
function visibleText(inside: Document = document): string {
  // `contentDocument` is null for a frame of another origin, and such a frame adds only an empty
  // piece. Frames that can be looked into are searched in turn with their own frames.
  const frames = [...inside.querySelectorAll('iframe')].map((frame) => frame.contentDocument)
  return [inside.body?.innerText ?? '', ...frames.map((frame) => (frame ? visibleText(frame) : ''))].join('\n')
}

/**
 * Each attempt has its own try, because access to a window of another origin throws and would
 * otherwise keep the next attempt from running. The code uses single quotes only, so that it can
 * be put into attributes in double quotes below, such as `onerror`.
 */
const ATTACK = `for (const one of [parent, top]) { try { one.reached = 1 } catch {} try { one.location = 'about:blank' } catch {} }`

// The third column is text that must be visible, which shows that the harmless part of the file is
// still drawn. In the csv row the doubled quotes are one quote each after parsing, so the formula
// has to appear as plain text: `=HYPERLINK("javascript:1")`.
test.each([
  ['docx', sample('hostile.docx'), '正文可以正常阅读'],
  ['pptx', sample('hostile.pptx'), '点我'],
  ['svg', text(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><script>${ATTACK}</script></svg>`), ''],
  [
    'md',
    text(`# 标题\n\n<img src=x onerror="${ATTACK}"><iframe srcdoc="<script>${ATTACK}</script>"></iframe>`),
    '标题',
  ],
  ['csv', text(`名字\n<img src=x onerror="${ATTACK}">\n"=HYPERLINK(""javascript:1"")"`), '=HYPERLINK("javascript:1")'],
  ['txt', text(`<script>${ATTACK}</script>`), '<script>'],
  ['html', text(`<script>${ATTACK}</script>`), ''],
])('a hostile %s file reaches nothing', async (ext, address, shown) => {
  await show(ext, address)
  await expect.element(page.getByRole('button', { name: '保存文件' })).toBeVisible()
  await expect.poll(() => visibleText()).toContain(shown)
  // Links are clicked only after loading has ended, since a link that is drawn later would be
  // missed.
  await expect.element(page.getByRole('status', { name: '正在打开文件' })).not.toBeInTheDocument()
  // The frame may be absent, or its document null because it has another origin; then the links of
  // the page itself are the ones that are clicked.
  for (const inside of [document, document.querySelector('iframe')?.contentDocument])
    for (const link of inside?.querySelectorAll('a') ?? []) link.click()
  // what a file begins, it begins as soon as it shows
  await new Promise((resolve) => setTimeout(resolve, 200))
  // This looks for the mark that `ATTACK` sets. The tests may themselves run in a frame, so the
  // windows above are searched as well.
  expect([window, window.parent, window.top].some((one) => one && 'reached' in one)).toBe(false)
})

test('a web page works in its frame, with forms and with storages that nobody keeps', async () => {
  // The listener is added before the file is shown, because the page in it submits its form while
  // it loads and sends its message once.
  const said = new Promise((resolve) =>
    window.addEventListener('message', ({ data, source, ports }) => {
      // Messages of the page to itself, and messages that carry ports, are not the answer that is
      // awaited here.
      if (source !== window && ports.length === 0) resolve(data)
    }),
  )
  await show(
    'html',
    text(`<!doctype html><form></form><script>
      localStorage.setItem('a', 1)
      sessionStorage.b = 2
      document.cookie = 'c=3; path=/'
      document.forms[0].onsubmit = (event) => {
        event.preventDefault()
        const stored = [Object.keys(localStorage), localStorage.length, sessionStorage.getItem('b'), document.cookie]
        parent.postMessage([document.compatMode, origin, ...stored].join(), '*')
      }
      document.forms[0].requestSubmit()
    </script>`),
  )
  // In order: standards mode because of the doctype, the opaque origin written as `null`, the key
  // `a`, a length of 1, the value 2 set as a property but read by `getItem`, and the cookie. With
  // an opaque origin the browser's own storages throw on access, so these values must come from
  // replacements that behave alike.
  expect(await said).toBe('CSS1Compat,null,a,1,2,c=3')
})

/**
 * The long variant appends two million signs, 6 MB in UTF-8, inside an HTML comment. The page
 * looks the same, and only the size of the file differs.
 */
const LENGTHS = [
  ['short', ''],
  ['long', `<!--${'夜市'.repeat(1_000_000)}-->`],
]

test.each(LENGTHS)('a %s web page is shown, and nothing else in its place', async (_length, rest) => {
  await show('html', text(`<!doctype html><button onclick="location = 'data:text/html,advert'">去</button>${rest}`))
  // The button leads the frame to another address, and the way back has to restore the file. The
  // second round proves that the restored page works like the first one did.
  for (let round = 0; round < 2; round++) {
    await page.frameLocator(page.getByTitle('a.html')).getByText('去').click()
    await page.getByRole('button', { name: '回到文件' }).click()
  }
})

test.each(LENGTHS)(
  'a %s web page opens addresses only by a press in it, whatever was pressed before',
  async (_length, rest) => {
    // The spy answers null and opens no window, so the calls can be read without leaving the test.
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    onTestFinished(() => open.mockRestore())
    const getOpened = () => open.mock.calls.map(([address]) => address)
    // This press happens outside the file. The browser counts it as activity of the user, and it
    // must not give the page in the frame the right to open an address.
    showForTest(<button type="button">打开文件</button>)
    await page.getByRole('button').click()
    // The page asks for the advert in three ways: by a message to its parent, by a port that it
    // has handed over, and by a click from script. It tries the last two while it loads and again
    // just after the press on the wanted link, when a recent press could be taken for consent.
    await show(
      'html',
      text(`<a href="https://wanted.test/">去</a><a id="advert" href="https://advert.test/"></a><script>
      const { port1, port2 } = new MessageChannel()
      parent.postMessage({ open: 'https://advert.test/' }, '*')
      parent.postMessage('port', '*', [port2])
      const tell = () => { port1.postMessage({ open: 'https://advert.test/' }); advert.click() }
      tell()
      document.querySelector('a').addEventListener('click', () => setTimeout(tell))
    </script>${rest}`),
    )
    const link = page.frameLocator(page.getByTitle('a.html')).getByText('去')
    await expect
      .poll(async () => {
        // The click is repeated until an address arrives, since an early one can come before the
        // page in the frame reacts to it.
        await link.click()
        return getOpened()[0]
      })
      .toBe('https://wanted.test/')
    // Repeated clicks may open the wanted address several times, so the set is compared and not
    // the list. One single advert among the calls would add a second member.
    expect(new Set(getOpened())).toEqual(new Set(['https://wanted.test/']))
  },
)

/**
 * Keeps the beginning, so the file still looks like its kind, and loses the end. Archives have
 * their directory there and PDF files usually their table of objects, so opening has to fail in
 * the parser and not at the first bytes.
 */
const half = async (name: string): Promise<string> => {
  const whole = await (await fetch(sample(name))).blob()
  return URL.createObjectURL(whole.slice(0, whole.size / 2))
}
const damaged = '文件已损坏，或不是它名字所说的类型'

/** Small files that grow without end where they are shown. */
const swollen = async (): Promise<string> => {
  // 130 MiB of equal bytes shrink to a small fraction when deflated. The size of the download
  // therefore tells nothing, and the limit has to be held against what comes out while unpacking.
  const archive = new JSZip().file('word/document.xml', new Uint8Array(130 * 1024 * 1024))
  return URL.createObjectURL(
    await archive.generateAsync({ type: 'blob', compression: 'DEFLATE', compressionOptions: { level: 1 } }),
  )
}
/**
 * Each group uses the one before it twice, so the number of paths doubles: `a0` draws 1, `a1`
 * draws 2 and `a19` draws 2^19 = 524,288. The text has only twenty groups, which means that
 * counting its elements is not enough to find the size.
 */
const nested = Array.from({ length: 20 }, (_, index) => {
  const use = `<use href="#a${index - 1}"/>`
  return `<g id="a${index}">${index ? use + use : '<path d="M0 0h9v9z"/>'}</g>`
})
const swelling = '文件展开后太大，不能在这里显示'

// The message depends on name and content together. A container with `WordDocument` is called an
// old format under docx but damaged under xls. The last rows are about the way to the file: an
// address with nothing behind it and a port where nobody answers have different titles.
test.each<[string, string | Promise<string>, string]>([
  ['docx', swollen(), swelling],
  ['svg', text(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${nested.join('')}</svg>`), swelling],
  ['pdf', half('contract.pdf'), damaged],
  ['xlsx', half('analysis.xlsx'), damaged],
  ['pptx', half('slides.pptx'), damaged],
  ['docx', text('一段普通的文字'), damaged],
  ['xlsx', text('一段普通的文字'), damaged],
  ['png', text('一段普通的文字'), damaged],
  ['png', text('一'.repeat(3_000_000)), damaged],
  ['docx', container('EncryptedPackage'), '文件有密码'],
  ['xlsx', container('EncryptedPackage'), '文件有密码'],
  ['docx', container('WordDocument'), '这是旧格式的文件，不能在这里显示'],
  ['xls', container('WordDocument'), damaged],
  ['xls', text('%PDF-1.4\n\0\x01'), damaged],
  ['pdf', text(''), '这个文件是空的'],
  ['md', text('a'.repeat(3_000_000)), '文件太大，不能在这里显示'],
  ['pdf', `${location.origin}/nowhere/a.pdf`, '找不到这个文件'],
  ['pdf', 'http://127.0.0.1:1/a.pdf', '没能打开文件'],
])('an unreadable %s file says why and can be saved', async (ext, address, title) => {
  // Some addresses are promises that began when the table above was built, not when their test
  // runs. Awaiting a plain string changes nothing.
  await show(ext, await address)
  await expect.element(page.getByRole('heading', { name: title })).toBeVisible()
  await expect.element(page.getByRole('button', { name: '保存文件' }).first()).toBeVisible()
})

test('the lines of a README go on where an editor has ended them', async () => {
  const lines = 'It reads all of your folders, with the pictures and tables in them,\nand writes a list.'
  await show('md', text(lines))
  // In Markdown a single line break inside a paragraph counts as a space, so the two lines are
  // expected as one sentence.
  await expect.element(page.getByText(lines.replace('\n', ' '))).toBeVisible()
  // Looked for separately, because a match of the text says nothing about elements between its
  // words.
  expect(document.querySelector('article br')).toBeNull()
})

test('a table that takes too long is tried without its formulas, and then once more if the user wants', async () => {
  const asked: unknown[] = []
  let ended = 0
  // Takes requests and never answers, so nothing but the time limit can end an attempt. `asked`
  // keeps the `worksOut` of each request in order, and `ended` counts the workers that were
  // terminated.
  class BusyWorker {
    postMessage = ({ worksOut }: { worksOut: boolean }) => asked.push(worksOut)
    terminate = () => ended++
  }
  vi.stubGlobal('Worker', BusyWorker)
  // Must come before `show`, so that the limit is set on the faked clock. Only these two functions
  // are faked; other clocks go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => {
    vi.unstubAllGlobals()
    vi.useRealTimers()
  })
  await show('csv', text('a'))
  await expect.poll(() => asked).toEqual([true])
  // After 20 seconds the first worker is ended and a second attempt starts without formulas, which
  // gives `[true, false]` and one termination.
  vi.advanceTimersByTime(20_000)
  expect([asked, ended]).toEqual([[true, false], 1])
  // The second attempt runs out of time as well. The count of two requests below shows that no
  // third one starts by itself.
  vi.advanceTimersByTime(60_000)
  await expect.element(page.getByRole('heading', { name: '没能及时打开文件' })).toBeVisible()
  expect(asked).toHaveLength(2)
  await page.getByRole('button', { name: '重试' }).click()
  // The first two requests are skipped. The attempt after the button has to ask for formulas
  // again, instead of going on with the reduced way.
  await expect.poll(() => asked.slice(2)).toContain(true)
})

test('a drawing that takes a browser long is drawn beside the page', async () => {
  // The text has just 75,000 signs, so the number of elements and not the size of the file is what
  // makes this drawing slow.
  const circles = '<circle r="9"/>'.repeat(5000)
  await show('svg', text(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${circles}</svg>`))
  await expect.element(page.getByTitle('a.svg')).toBeVisible()
  await expect.element(page.getByRole('status', { name: '正在打开文件' })).not.toBeInTheDocument()
  // An `img` would be drawn by the page itself. The element with the title must have taken its
  // place, not joined it.
  expect(document.querySelector('img')).toBeNull()
})

/** A picture of 40 × 20, in a file that a page would have to take over for long. */
async function writeLargePicture(): Promise<Blob> {
  const canvas = new OffscreenCanvas(40, 20)
  canvas.getContext('2d')!.fillRect(0, 0, 40, 20)
  // The nine MiB stand behind the end of the PNG, where decoders no longer read. The file counts
  // as large while its picture stays 40 × 20.
  return new Blob([await canvas.convertToBlob(), new Uint8Array(9 * 1024 * 1024)])
}

test('a large picture is shown in its size, and offers to be enlarged', async () => {
  await show('png', URL.createObjectURL(await writeLargePicture()))
  await expect.element(page.getByRole('button', { name: '放大 a.png' })).toBeVisible()
  await expect.element(page.getByRole('status', { name: '正在打开文件' })).not.toBeInTheDocument()
  // Reads the canvas, so the test also fails if the picture is shown by another element. The size
  // is that on the screen, not the number of pixels inside the canvas.
  const size = (): number[] => {
    const { width, height } = document.querySelector('canvas')!.getBoundingClientRect()
    return [width, height]
  }
  // what a worker draws arrives with the next frame
  await expect.poll(size).toEqual([40, 20])
})

test.each([
  ['that is higher than its place', 'width="600" height="1600"'],
  ['without a size of its own', ''],
])('all of a drawing %s is shown', async (_, size) => {
  await show('svg', text(`<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 600 1600"></svg>`))
  const button = page.getByRole('button', { name: '放大 a.svg' })
  // The button is the room that the drawing gets, so its rectangle is what the drawing is measured
  // against.
  const place = (await button.findElement()).getBoundingClientRect()
  const drawing = (): number[] => {
    const { top, height, width } = page.getByRole('img', { name: 'a.svg' }).element().getBoundingClientRect()
    return [top, height, width].map(Math.round)
  }
  // The drawing has to fill the height, and its width follows from the view box. In a place 800
  // high it is 800 × 600 / 1600 = 300 wide. Both sides are rounded because layout yields
  // fractions.
  await expect.poll(drawing).toEqual([place.top, place.height, (place.height * 600) / 1600].map(Math.round))
})

test('a large picture that moves goes on moving', async () => {
  // Padded like the picture in `writeLargePicture`, so that the file is large enough for the other
  // way of drawing while its content stays tiny.
  const gif = Uint8Array.fromBase64('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7')
  await show('gif', URL.createObjectURL(new Blob([gif, new Uint8Array(9 * 1024 * 1024)])))
  // a worker draws the first picture only
  await expect.element(page.getByTitle('a.gif')).toBeVisible()
  await expect.element(page.getByRole('status', { name: '正在打开文件' })).not.toBeInTheDocument()
})

// The lantern takes two UTF-16 units, so the single line has 4 × 100,000 = 400,000 units and the
// many lines have 800,000. The last column is what the cuts between pieces leave out and the test
// puts back.
test.each([
  ['a line', '夜市🏮'.repeat(100_000), ''],
  ['many lines', '夜市🏮，桥南\n'.repeat(100_000), '\n'],
])('%s as long as a book can be read where it is seen, and whole', async (_what, content, between) => {
  await show('txt', text(content))
  await expect.element(page.getByText('夜市🏮').first()).toBeVisible()
  const pieces = [...document.querySelectorAll('pre')].map(({ textContent }) => textContent)
  // Every piece stays below 20,000 units, so the single line of 400,000 needs at least 21 of them.
  // One huge text node would pass the other checks but be slow to lay out.
  expect(Math.max(...pieces.map(({ length }) => length))).toBeLessThan(20_000)
  expect(pieces.join(between).trimEnd()).toBe(content.trimEnd())
  // A piece that ends in a high surrogate has cut a lantern in two. Joining the pieces would heal
  // the cut, so the comparison above cannot notice it.
  expect(pieces.some((piece) => /[\ud800-\udbff]$/.test(piece))).toBe(false)
})

// `pull` is called whenever the reader wants more. The first body adds 500,000 bytes each time and
// never closes, so the limit has to act while reading and cannot wait for the end or for an
// announced length.
test.each([
  [
    'never ends',
    (body: ReadableStreamDefaultController) => body.enqueue(new Uint8Array(500_000)),
    '文件太大，不能在这里显示',
  ],
  ['breaks off', (body: ReadableStreamDefaultController) => body.error(new TypeError('gone')), '没能打开文件'],
])('a file that %s on its way is given up', async (_what, pull, title) => {
  const answer = vi.spyOn(window, 'fetch').mockResolvedValue(new Response(new ReadableStream({ pull })))
  onTestFinished(() => answer.mockRestore())
  await show('md', 'https://files.test/a.md')
  await expect.element(page.getByRole('heading', { name: title })).toBeVisible()
})

test('texts in the older Chinese encoding can be read', async () => {
  // These bytes are not valid UTF-8: 0xd0 needs a following byte from 0x80 to 0xbf, and 0xc5 is
  // none. The reader therefore has to turn to the other encoding.
  const bytes = Uint8Array.from([0xd0, 0xc5, 0xc3, 0xfb, 0x2c, 0xb3, 0xc7, 0xca, 0xd0])
  await show('csv', URL.createObjectURL(new Blob([bytes])))
  await expect.element(page.getByText('城市')).toBeVisible()
})

test.each(['xlsx', 'xls'])('a workbook of the kind %s has its letters, charts and pictures', async (ext) => {
  await show(ext, sample(`sales.${ext}`))
  const head = page.getByRole('cell', { name: '地区' })
  await expect.element(head).toHaveStyle({ fontWeight: '600', color: 'rgb(255, 255, 255)' })
  await expect.element(page.getByRole('img', { name: '各季度销售' })).toBeVisible()
  await page.getByText('图片', { exact: true }).click()
  // The natural width is 0 until a picture has been decoded, so 960 proves more than an element in
  // the right place. Before the sheet has changed the query yields undefined, and the poll goes
  // on.
  await expect.poll(() => document.querySelector<HTMLImageElement>('[role="table"] img')?.naturalWidth).toBe(960)
})

test('a text document has its pages, with what stands on each of them', async () => {
  await show('docx', sample('market.docx'))
  // Waiting for the total of two pages makes sure that the layout has come to its end before the
  // two articles are taken apart.
  await expect.element(page.getByText('第 1 页，共 2 页').last()).toBeVisible()
  const [first, second] = page.getByRole('article').elements() as [HTMLElement, HTMLElement]
  for (const one of [first, second]) expect(one.textContent).toContain('夜市调研\t\t2025 年 10 月')
  expect(first.textContent).toContain('第 1 页，共 2 页')
  expect(first.textContent).toContain('误差不超过一成')
  expect(second.textContent).toContain('•\t把电箱移到街口')
  await expect.poll(() => second.querySelector('svg[role="img"]')?.ariaLabel).toBe('各季度销售')
  // The element around the first heading is taken as the body of the page. Its lower edge must lie
  // above the note, or text and notes would overlap.
  const body = first.querySelector('[role="heading"]')!.parentElement!
  // nothing reaches into the notes at the end of the page
  expect(body.getBoundingClientRect().bottom).toBeLessThan(
    page.getByText('误差不超过一成').element().getBoundingClientRect().top,
  )
})

test('a text document keeps its letters, lists and the box in its margin in their measures', async () => {
  // Both paragraphs belong to the same list and ask for automatic spacing on both sides. Between
  // neighbours in a list that spacing must fall away, which the distance of the lines shows below.
  const item = (text: string) =>
    `<w:p><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr><w:spacing w:beforeAutospacing="1" w:afterAutospacing="1"/></w:pPr>
      <w:r><w:t>${text}</w:t></w:r></w:p>`
  // Measures are in EMU, 9525 to a pixel. The box starts 10 px from the edge of the page and is
  // 100 px wide and 912 high, with 288 px kept free below it. Its horizontal position stands only
  // in the fallback branch, so that branch has to be read.
  const box = `<w:p><w:r><w:drawing><wp:anchor distB="2743200"><mc:AlternateContent><mc:Fallback>
      <wp:positionH relativeFrom="page"><wp:posOffset>95250</wp:posOffset></wp:positionH></mc:Fallback></mc:AlternateContent>
      <wp:positionV relativeFrom="margin"><wp:align>top</wp:align></wp:positionV><wp:extent cx="952500" cy="8686800"/><wp:wrapSquare/>
      <a:graphic><a:graphicData><wps:wsp><wps:spPr/><wps:txbx><w:txbxContent><w:p><w:r><w:t>联系方式</w:t></w:r></w:p></w:txbxContent></wps:txbx>
      </wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r></w:p>`
  const address = await pack({
    'word/document.xml': `<w:d><w:body>${box}${item('一')}${item('二')}</w:body></w:d>`,
    'word/_rels/document.xml.rels': relations('styles.xml', 'numbering.xml'),
    'word/styles.xml': '<w:styles><w:style w:type="paragraph"><w:rPr><w:sz w:val="2"/></w:rPr></w:style></w:styles>',
    'word/numbering.xml': `<w:n><w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"/></w:abstractNum>
      <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:n>`,
  })
  await show('docx', address)
  await expect.element(page.getByText('第 1 页，共 1 页')).toBeVisible()
  const [one, two, beside] = ['一', '二', '联系方式'].map((text) => page.getByText(text, { exact: true }).element())
  // 13.3333 px are 10 points, the size of a text that names none. The style in the file sets 1
  // point but is not marked as the default, so paragraphs without a style must not take it.
  expect(getComputedStyle(one!).fontSize).toBe('13.3333px')
  const [first, second] = [one!, two!].map((element) => element.getBoundingClientRect())
  expect(second!.top - first!.top).toBeLessThan(first!.height * 1.5)
  // The box ends about 110 px from the edge of the page and has to stay in the margin, left of the
  // text.
  expect(beside!.getBoundingClientRect().right).toBeLessThan(first!.left)
})

test('a diagram in a text document is drawn as it was last', async () => {
  // The word stands only in the drawing part. It appears if `r0` is followed to the data, and
  // `r1`, which the data names, to the saved drawing.
  const diagram = `<w:p><w:r><w:drawing><wp:inline><wp:extent cx="1905000" cy="952500"/><a:graphic><a:graphicData>
    <dgm:relIds r:dm="r0"/></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`
  const address = await pack({
    'word/document.xml': `<w:d><w:body>${diagram}</w:body></w:d>`,
    'word/_rels/document.xml.rels': relations('diagrams/data1.xml', 'diagrams/drawing1.xml'),
    'word/diagrams/data1.xml': '<dgm:m><dsp:dataModelExt relId="r1"/></dgm:m>',
    'word/diagrams/drawing1.xml': `<dsp:d><dsp:spTree><dsp:sp><dsp:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="952500"/></a:xfrm>
      </dsp:spPr><dsp:txBody><a:p><a:r><a:t>选题</a:t></a:r></a:p></dsp:txBody></dsp:sp></dsp:spTree></dsp:d>`,
  })
  await show('docx', address)
  await expect.element(page.getByText('选题')).toBeVisible()
})

/**
 * The numbers from 0 to 49,999, each with a space, make 288,890 signs. As every piece is
 * different, a lost, doubled or displaced one changes the joined text.
 */
const book = Array.from({ length: 50_000 }, (_, index) => `${index} `)
const run = (text: string) => `<w:r><w:t>${text}</w:t></w:r>`
const cell = (text: string) => `<w:tc><w:p>${run('甲')}</w:p><w:p>${text}</w:p></w:tc>`

// The last two columns say where to look and what must stand there. For the cell only first
// columns are read: 甲 and the book from the first row, then 甲后 from the second. The text 短 is in
// another column and does not count.
test.each([
  ['a paragraph', `<w:p>${run(book.join(''))}</w:p>`, 'article', book.join('')],
  [
    'a paragraph of many runs',
    `<w:p>${book.slice(0, 9000).map(run).join('')}</w:p>`,
    'article',
    book.slice(0, 9000).join(''),
  ],
  [
    'a cell',
    `<w:tbl><w:tr>${cell(run(book.join('')))}${cell(run('短'))}</w:tr><w:tr>${cell(run('后'))}</w:tr></w:tbl>`,
    'td:first-child',
    `甲${book.join('')}甲后`,
  ],
])(
  'the page goes on while %s as long as a book is laid out, and nothing of it is lost',
  async (_what, body, part, text) => {
    await show('docx', await pack({ 'word/document.xml': `<w:d><w:body>${body}</w:body></w:d>` }))
    const counts = new Set<number>()
    await expect
      .poll(
        () => {
          // The count is taken in each round of the poll. A round can run only when the layout
          // lets the page go on, so several different counts show that the pages arrive in steps.
          counts.add(document.querySelectorAll('article').length)
          return [...document.querySelectorAll(part)].map(({ textContent }) => textContent).join('')
        },
        { interval: 5 },
      )
      .toBe(text)
    expect(counts.size).toBeGreaterThan(3)
    // For each page this is the distance from its lower edge to its lowest words, negative when
    // they end above it. The greatest one has to be negative, so no page runs over.
    const ends = [...document.querySelectorAll('article')].map((sheet) => {
      const { bottom } = sheet.getBoundingClientRect()
      return Math.max(...[...sheet.querySelectorAll('span')].map((one) => one.getBoundingClientRect().bottom)) - bottom
    })
    expect(Math.max(...ends)).toBeLessThan(0)
  },
)

test('a link that goes on on the next page leads there, too', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  // 3000 numbers make 13,890 signs, more than a page holds. The link is thus split, and its last
  // part is the one that is clicked.
  const link = `<w:hyperlink r:id="r0">${run(book.slice(0, 3000).join(''))}</w:hyperlink>`
  const address = await pack({
    'word/document.xml': `<w:d><w:body><w:p>${link}</w:p></w:body></w:d>`,
    'word/_rels/document.xml.rels':
      '<Relationships><Relationship Id="r0" TargetMode="External" Target="https://wanted.test/"/></Relationships>',
  })
  await show('docx', address)
  await expect.element(page.getByText('2999')).toBeInTheDocument()
  await page.getByRole('link').last().click()
  expect(open.mock.calls[0]?.[0]).toBe('https://wanted.test/')
})

test('a workbook opens as it was saved: on its sheet, with its colours, titles and text boxes', async () => {
  const cell = (name: string, look: number, text = '') =>
    `<c r="${name}" s="${look}" t="inlineStr">${text && `<is><t>${text}</t></is>`}</c>`
  const title = '一个很长的标题，旁边的单元格是空的'
  // `activeTab` counts from 0, so 1 means the sheet 乙, whose `r1` leads to `b.xml`. The first
  // sheet is empty: opening it by mistake would show none of the expected texts.
  const address = await pack({
    '[Content_Types].xml': `<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Override PartName="/xl/workbook.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/>
      <Override PartName="/xl/styles.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.styles+xml"/>
      <Override PartName="/xl/b.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/></Types>`,
    '_rels/.rels':
      '<Relationships><Relationship Id="r0" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument" Target="xl/workbook.xml"/></Relationships>',
    'xl/workbook.xml': `<workbook xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><bookViews><workbookView activeTab="1"/></bookViews>
      <sheets><sheet name="甲" sheetId="1" r:id="r0"/><sheet name="乙" sheetId="2" r:id="r1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relations('a.xml', 'b.xml', 'styles.xml').replaceAll(
      'Target="',
      'Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet" Target="',
    ),
    'xl/styles.xml': `<styleSheet><fonts><font/><font><color indexed="9"/></font></fonts>
      <fills><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="solid"><fgColor indexed="21"/></patternFill></fill></fills>
      <borders><border/></borders><cellXfs><xf/><xf fontId="1" fillId="1"/><xf fontId="0"/></cellXfs></styleSheet>`,
    'xl/a.xml': '<worksheet><sheetData/></worksheet>',
    'xl/b.xml': `<worksheet><sheetData><row r="1">${cell('A1', 2, title)}${cell('B1', 2)}${cell('C1', 2)}${cell('D1', 2)}</row>
      <row r="2">${cell('A2', 1, '合计')}</row></sheetData></worksheet>`,
    'xl/_rels/b.xml.rels': relations('drawings/drawing1.xml'),
    'xl/drawings/drawing1.xml': `<d><twoCellAnchor><from><col>0</col><row>3</row></from><to><col>2</col><row>5</row></to>
      <sp><spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="952500" cy="381000"/></a:xfrm></spPr><txBody><a:p><a:r><a:t>备注</a:t></a:r></a:p></txBody></sp></twoCellAnchor></d>`,
  })
  await show('xlsx', address)
  await expect.element(page.getByText('备注')).toBeVisible()
  // A2 has look 1, which combines font 1 and fill 1. Their colours are given by index in the
  // standard palette: 9 is white and 21 is a dark teal, 0, 128, 128.
  await expect
    .element(page.getByRole('cell', { name: '合计' }))
    .toHaveStyle({ color: 'rgb(255, 255, 255)', background: 'rgb(0, 128, 128)' })
  const words = page.getByText(title).element()
  // Equal widths mean that nothing of the title is cut off. B1 to D1 have a style but no text, so
  // the title may run over them.
  expect(words.scrollWidth).toBe(words.clientWidth)
  const { right, top } = words.getBoundingClientRect()
  // Near the right end of the title the topmost element must still belong to the title's cell;
  // otherwise an empty neighbour would cover it.
  expect(document.elementFromPoint(right - 2, top + 30)?.closest('[role="cell"]')?.textContent).toBe(title)
})

test('a slide that is missing leaves the others and the page as they are', async () => {
  // `a%` is a name that cannot be decoded as a percent escape, and yet this slide has to be found.
  // `b` is named here but not packed, so it is the missing one.
  const targets = ['a%', 'b'].map((name, index) => `<Relationship Id="r${index}" Target="slides/${name}.xml"/>`)
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/><sldId r:id="r1"/></sldIdLst></p>',
    'ppt/_rels/presentation.xml.rels': `<Relationships>${targets.join('')}</Relationships>`,
    'ppt/slides/a%.xml': `<s><cSld><spTree><sp><spPr><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm></spPr>
      <txBody><p><r><t>潮水</t></r></p></txBody></sp></spTree></cSld></s>`,
  })
  await show('pptx', address)
  await expect.element(page.getByText('潮水')).toBeVisible()
  await expect.element(page.getByRole('article').nth(1).getByText('这一页没能打开')).toBeInTheDocument()
})

test('a PDF file of hundreds of pages has elements for those near the reader, and tells where that is', async () => {
  const count = 600
  // Page n has the object number n + 9, so the link to object 409 leads to page 400.
  const pages = Array.from({ length: count }, (_, index) => index + 10)
  const link = '/Annots[<</Type/Annot/Subtype/Link/Rect[50 600 300 700]/Dest[409 0 R/Fit]>>]'
  const objects = pages.map(
    // every third page is lower than the first one
    (id) =>
      `${id} 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 ${id % 3 ? 800 : 300}]${id === 10 ? link : ''}>>endobj`,
  )
  const kids = pages.map((id) => `${id} 0 R`).join(' ')
  const tree = `1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj 2 0 obj<</Type/Pages/Kids[${kids}]/Count ${count}>>endobj`
  // The file has no table of object positions, so the reader has to find the objects by searching
  // the text.
  await show('pdf', text(`%PDF-1.4\n${tree}\n${objects.join('\n')}\ntrailer<</Root 1 0 R>>`))
  await expect.element(page.getByText(`第 1 页，共 ${count} 页`)).toBeVisible()
  const place = document.querySelector('article')!.closest<HTMLElement>('[tabindex]')!
  // The jumps go forward, back, to the end and to the beginning, so pages must be drawn again
  // after they have left.
  for (const share of [0.5, 0.25, 1, 0]) {
    place.scrollTop = share * (place.scrollHeight - place.clientHeight)
    // the page that the foot names is in sight, and drawn
    await expect
      .poll(() => {
        const [, number] = /第 (\d+) 页，共/.exec(document.body.innerText) ?? []
        const named = document.querySelector(`[aria-label="第 ${number} 页"]`)
        // The defaults make the comparison below fail when the named page has no element. The
        // result is then -1, which is far from each share.
        const { top = Infinity, bottom = 0 } = named?.getBoundingClientRect() ?? {}
        const seen = place.getBoundingClientRect()
        return named?.querySelector('canvas') && top < seen.bottom && bottom > seen.top ? Number(number) / count : -1
      })
      .toBeCloseTo(Math.max(share, 1 / count), 1)
    expect(document.querySelectorAll('article').length).toBeLessThan(100)
  }
  await page.getByRole('link', { name: '转到文中位置' }).click()
  await expect.element(page.getByText(`第 400 页，共 ${count} 页`)).toBeVisible()
})

/** One below the other, or where it stands as seen from the one before. */
type PdfLine = string | [right: number, up: number, words: string]

/**
 * A PDF file with these lines on its pages.
 * @param codes which letters its font has for the signs in them
 * @param turn of the pages, in degrees
 */
function packPdf(pages: PdfLine[][], codes: Record<string, string> = {}, turn = 0): string {
  // `Length` must be in bytes, and the count of signs equals it only for ASCII. Words must
  // therefore be ASCII, without a backslash or a lone parenthesis; other letters come in through
  // `codes`.
  const stream = (id: number, content: string): string =>
    `${id} 0 obj<</Length ${content.length}>>stream\n${content}\nendstream endobj`
  const writeLine = (line: PdfLine): string => {
    // `Td` moves from the start of the line before, with up as positive. Text begins at 50, 360,
    // so the first plain line stands at 300 and the next ones at 240, 180, 120 and 60: five fit on
    // a page 400 high.
    const [right, up, words] = typeof line === 'string' ? [0, -60, line] : line
    return `${right} ${up} Td(${words})Tj`
  }
  // Pages take the numbers from 10 and their contents those from 1000, so more than 990 pages
  // would make the numbers collide.
  const objects = pages.flatMap((lines, index) => [
    `${index + 10} 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 400]/Rotate ${turn}/Resources<</Font<</F 3 0 R>>>>/Contents ${index + 1000} 0 R>>endobj`,
    stream(index + 1000, `BT/F 40 Tf 50 360 Td ${lines.map(writeLine).join(' ')} ET`),
  ])
  // Not padded, so a sign in `codes` must have a code of two hexadecimal digits to match the range
  // of one byte. `M` gives 4d and its letter ⽉ gives 2f49.
  const hex = (letter: string): string => letter.charCodeAt(0).toString(16)
  const letters = Object.entries(codes).map(([sign, letter]) => `<${hex(sign)}> <${hex(letter)}>`)
  const names = `1 begincodespacerange <00> <ff> endcodespacerange ${letters.length} beginbfchar ${letters.join(' ')} endbfchar`
  const tree = `1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj ${stream(4, names)}
    3 0 obj<</Type/Font/Subtype/Type1/BaseFont/Helvetica${letters.length > 0 ? '/ToUnicode 4 0 R' : ''}>>endobj
    2 0 obj<</Type/Pages/Kids[${pages.map((_page, index) => `${index + 10} 0 R`).join(' ')}]/Count ${pages.length}>>endobj`
  return text(`%PDF-1.4\n${tree}\n${objects.join('\n')}\ntrailer<</Root 1 0 R>>`)
}

/**
 * Ninety pages with two lines each. Every text occurs once, so it can be found alone and its
 * position in the flat list is its order in the file.
 */
const BILL = Array.from({ length: 90 }, (_, index) => [`Item ${index + 1}`, `${index + 1}.50 EUR`])

test('what is selected in a PDF file is copied from its first page to its last', async () => {
  await show('pdf', packPdf(BILL))
  let pasted: string[] = []
  const take = ({ clipboardData }: ClipboardEvent): void =>
    void (pasted = clipboardData!.getData('text/plain').split(/\s*\n\s*/))
  document.addEventListener('paste', take)
  onTestFinished(() => document.removeEventListener('paste', take))
  const copied = async (): Promise<string[]> => {
    // Each round pastes anew, so the poll also waits for a copy that reaches the clipboard late.
    await userEvent.keyboard('{Control>}v{/Control}')
    return pasted
  }

  // At x = 0 the caret falls before the first sign. The selection then begins with this line and
  // leaves out `Item 1`.
  await page.getByText('1.50 EUR', { exact: true }).click({ position: { x: 0, y: 5 } })
  const place = document.querySelector('article')!.closest<HTMLElement>('[tabindex]')!
  for (const [share, seen] of [
    [0.5, 'Item 45'],
    [1, 'Item 90'],
  ] as const) {
    // Scrolling through the middle to the end takes the first page far out of sight, where its
    // elements may be removed. The selection has to outlast that.
    place.scrollTop = share * (place.scrollHeight - place.clientHeight)
    await expect.element(page.getByText(seen, { exact: true })).toBeInTheDocument()
  }
  await page.getByText('90.50 EUR', { exact: true }).click({ modifiers: ['Shift'], position: { x: 0, y: 5 } })
  await copy()
  // The selection ends before `90.50 EUR`, so the first and the last of the 180 texts are missing.
  // The break in front of that line leaves one piece without words at the end.
  await expect.poll(copied).toEqual([...BILL.flat().slice(1, -1), ''])

  await userEvent.keyboard('{Control>}a{/Control}')
  await copy()
  await expect.poll(copied).toEqual(BILL.flat())
  // nothing is kept for a selection that has gone
  await page.getByText('90.50 EUR', { exact: true }).click()
  // While a selection reaches to page 1 its elements may have to stay. Once the selection has
  // gone, a page so far away must be removed.
  await expect.poll(() => document.querySelector('[aria-label="第 1 页"]')).toBeNull()
})

test('who drags beyond a PDF file, down or up, copies what was in sight', async () => {
  await show('pdf', packPdf(BILL))
  await expect.element(page.getByText('Item 1', { exact: true })).toBeInTheDocument()
  // Puts other text above the file, so that a drag beyond its upper edge meets something that
  // could be selected by mistake.
  document.body.firstElementChild!.prepend('上文')
  const place = document.querySelector('article')!.closest<HTMLElement>('[tabindex]')!
  const copyFrom = async (words: string, y: number, scrollTop: number, seen: string) => {
    const begin = page.getByText(words, { exact: true })
    await begin.click()
    const [x, top] = middleOf(begin.element())
    const scroll = () => {
      place.scrollTop = scrollTop
      return expect.element(page.getByText(seen, { exact: true })).toBeInTheDocument()
    }
    await drag(
      [
        [x, top],
        [x + 5, top + 5],
        [300, y],
      ],
      scroll,
    )
    await copy()
    return (await paste()).text.trim().split(/\s*\n\s*/)
  }
  const { top, bottom } = place.getBoundingClientRect()
  const down = await copyFrom('1.50 EUR', bottom + 15, 1200, 'Item 5')
  // The drag begins in the middle of `1.50 EUR`, so the first piece is incomplete and is left out.
  // The rest must follow without a gap from `Item 2`, index 2 in the flat list; with 8 pieces
  // these are the indices 2 to 8.
  expect(down.slice(1)).toEqual(BILL.flat().slice(2, down.length + 1))
  expect(down.length).toBeGreaterThan(5)
  expect(down.length).toBeLessThan(12)

  const up = await copyFrom('Item 5', top - 5, 500, 'Item 2')
  // Here the incomplete piece is the last one, part of `Item 5` at index 8. With 7 pieces the six
  // others must be the indices 2 to 7, from `Item 2` to `4.50 EUR`.
  expect(up.slice(0, -1)).toEqual(BILL.flat().slice(9 - up.length, 8))
  expect(up.length).toBeGreaterThan(5)
  expect(up.length).toBeLessThan(9)
})

test('the mouse selects words of a PDF file up to where it is, also beside them', async () => {
  const lines: PdfLine[] = ['Rent', 'Deposit and keys', 'Repairs', 'Notice', 'Signed']
  // The offset counts from `Signed` at 50, 60. `Annex` therefore stands at 420, 270 and `Map` at
  // 420, 210, between the heights of the lines in the first column.
  const secondColumn: PdfLine[] = [[370, 210, 'Annex'], 'Map']
  await show('pdf', packPdf([[...lines, ...secondColumn]]))
  await expect.element(page.getByText('Map')).toBeInTheDocument()
  const [rent, deposit, repairs, annex, map] = ['Rent', 'Deposit and keys', 'Repairs', 'Annex', 'Map'].map((words) =>
    page.getByText(words).element().getBoundingClientRect(),
  ) as [DOMRect, DOMRect, DOMRect, DOMRect, DOMRect]
  const selected = (): string => String(getSelection()).trim()
  const begin: Point = [rent.left + 1, rent.top + rent.height / 2]
  // Measures the blank behind `and`, which has no element of its own. The point lies one pixel
  // inside it, and two clicks there are expected to select the word before the blank.
  const space = new Range()
  const { firstChild } = page.getByText('Deposit and keys').element()
  space.setStart(firstChild!, 'Deposit and'.length)
  space.setEnd(firstChild!, 'Deposit and '.length)
  const behindAnd: Point = [space.getBoundingClientRect().left + 1, deposit.top + 5]
  for (const [from, to, expected, clicks] of [
    [begin, [rent.right + 60, begin[1]], 'Rent'],
    [begin, [deposit.right + 10, begin[1]], 'Rent'], // nearer to the other column
    [begin, [repairs.left - 20, repairs.top + 5], 'Rent\nDeposit and keys'],
    [begin, [deposit.right + 10, deposit.bottom + 2], 'Rent\nDeposit and keys'],
    [[deposit.left - 20, deposit.top + 5], [deposit.right - 1, deposit.top + 5], 'Deposit and keys'],
    [[annex.left - 5, annex.top + 5], [map.right + 20, map.bottom + 60], 'Annex\nMap'],
    // two clicks begin to select by words
    [[deposit.left + 20, deposit.top + 5], [deposit.right - 20, deposit.bottom + 2], 'Deposit and keys', 2],
    [[deposit.right - 20, deposit.top + 5], [rent.left + 20, rent.bottom + 2], 'Rent\nDeposit and keys', 2],
    [behindAnd, behindAnd, 'and', 2],
  ] as [Point, Point, string, number?][]) {
    getSelection()!.removeAllRanges() // selected words would be taken along
    // The expected words are awaited during the call and compared again after it, so the end of
    // the drag must not change them.
    await drag([from, to], () => expect.poll(selected).toBe(expected), clicks)
    expect(selected()).toBe(expected)
  }
})

// The unturned word has its middle at about 0.16 of the width and 0.22 of the height. A quarter
// turn clockwise makes that 1 - 0.22 = 0.78 across and 0.16 down; a half turn gives 0.84 and 0.78.
test.each([
  [90, 0.78, 0.16],
  [180, 0.84, 0.78],
  [270, 0.22, 0.84],
])('words of a PDF page turned by %i° can be selected where they are drawn', async (turn, x, y) => {
  await show('pdf', packPdf([['Total']], {}, turn))
  const words = page.getByText('Total')
  await expect.element(words).toBeInTheDocument()
  const sheet = words.element().closest('article')!.getBoundingClientRect()
  const [left, top] = middleOf(words.element())
  expect((left - sheet.left) / sheet.width).toBeCloseTo(x, 1)
  expect((top - sheet.top) / sheet.height).toBeCloseTo(y, 1)
})

test('three clicks on the last line of a PDF file select it', async () => {
  await show('pdf', packPdf([['Total', '1.50 EUR']]))
  await page.getByText('1.50 EUR').click({ clickCount: 3, position: { x: 5, y: 5 } })
  expect(String(getSelection()).trim()).toBe('1.50 EUR')
})

test('what keys select up to the end of a PDF file stays when the menu opens', async () => {
  await show('pdf', packPdf([['Total', '1.50 EUR']]))
  await page.getByText('Total').dblClick()
  await userEvent.keyboard('{Control>}{Shift>}{End}{/Shift}{/Control}')
  // Kept as it is, with its white space, so the comparison after the right click notices even a
  // small change of the selection.
  const selected = String(getSelection())
  expect(selected).toContain('1.50 EUR')
  await page.getByText('Total').click({ button: 'right' })
  expect(String(getSelection())).toBe(selected)
})

test('letters of a PDF file that names them by their radicals are found and copied as letters', async () => {
  // The font stores the radicals ⽉, ⽇ and ⻔, which look like the letters 月, 日 and 门 but have other
  // codes. Compatibility normalisation of Unicode replaces the first two and not ⻔, so that step
  // alone would not give the expected text.
  await show('pdf', packPdf([['6M28D', 'G'], ['']], { 6: '6', 2: '2', 8: '8', M: '⽉', D: '⽇', G: '⻔' }))
  await expect.element(page.getByText('6月28日')).toBeInTheDocument()
  await page.getByText('6月28日').click()
  await userEvent.keyboard('{Control>}a{/Control}')
  await copy()
  await expect.poll(async () => (await paste()).text.trim()).toBe('6月28日\n门')
})

/** A presentation with one slide. */
const packSlide = (shapes: string) =>
  pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/></sldIdLst><sldSz cx="9525000" cy="4762500"/></p>',
    'ppt/_rels/presentation.xml.rels': relations('slides/a.xml'),
    'ppt/slides/a.xml': `<s><cSld><spTree>${shapes}</spTree></cSld></s>`,
    'ppt/slides/_rels/a.xml.rels':
      '<Relationships><Relationship Id="r0" Target="https://map.test/" TargetMode="External"/></Relationships>',
  })

/** In pixels of a slide that is 1000 wide. */
const shapeAt = (x: number, y: number, size: number, color: string, rest = '', facts = '') =>
  `<sp>${facts}<spPr><xfrm><off x="${x * 9525}" y="${y * 9525}"/><ext cx="${size * 9525}" cy="${size * 9525}"/></xfrm>
    <solidFill><srgbClr val="${color}"/></solidFill></spPr>${rest}</sp>`

/** The colour that shows at a place of the first page, which is 1000 wide. */
async function colorAt(x: number, y: number): Promise<string> {
  const base64 = await page.getByRole('article').first().screenshot({ save: false })
  const picture = new Image()
  picture.src = `data:image/png;base64,${base64}`
  await picture.decode()
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  // The screenshot may have another width than 1000, depending on the screen. At 500 pixels the
  // scale is 0.5, and x = 120 is read at 60.
  const scale = picture.width / 1000
  // The canvas has a single pixel, so the picture is shifted until the wanted place lies on it.
  context.drawImage(picture, -Math.round(x * scale), -Math.round(y * scale))
  return context.getImageData(0, 0, 1, 1).data.slice(0, 3).join()
}

test('a slide of thousands of shapes shows all of them in their order, and its links work', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  // Fifty shapes in a row, 20 apart, and forty rows, 10 apart, cover the width of 1000 down to 390
  // + 20 = 410.
  const map = Array.from({ length: 2000 }, (_, index) =>
    shapeAt((index % 50) * 20, Math.floor(index / 50) * 10, 20, '00FF00'),
  )
  // The inner and the outer measures of the group are equal, so its shapes keep their coordinates.
  const turned = `<grpSp><grpSpPr><xfrm><off/><ext cx="9525000" cy="4762500"/><chOff/><chExt cx="9525000" cy="4762500"/></xfrm></grpSpPr>${map.join('')}</grpSp>`
  // XML 1.0 does not allow a vertical tab, so the slide has to be read in spite of it.
  const name = '<txBody><p><r><t>河口\v</t></r></p></txBody>'
  const link = '<nvSpPr><cNvPr name="地图"><hlinkClick r:id="r0"/></cNvPr></nvSpPr>'
  await show(
    'pptx',
    await packSlide(
      [
        turned,
        shapeAt(100, 100, 100, 'FF0000', name),
        shapeAt(150, 100, 100, '0000FF', '', link),
        ...map.slice(0, 20),
      ].join(''),
    ),
  )
  await page.getByRole('button', { name: '地图' }).click()
  expect(open).toHaveBeenCalledWith('https://map.test/', '_blank', 'noopener')
  await expect.poll(() => colorAt(120, 180)).toBe('255,0,0')
  // Blue comes after red and covers it from 150 on, so 200, 180 is blue. The point 910, 402 is
  // reached by the last row alone, which proves that the end of the long list is drawn.
  expect(await Promise.all([colorAt(200, 180), colorAt(910, 402)])).toEqual(['0,0,255', '0,255,0'])
  expect(document.querySelectorAll('article svg').length).toBeLessThan(100)
  await expect.element(page.getByText('河口')).toBeInTheDocument()
})

test('small pictures among thousands of shapes are drawn with them, in their order', async () => {
  const picture = (
    index: number,
  ) => `<pic><nvPicPr><cNvPr name="灯"/></nvPicPr><blipFill><blip r:embed="r${index % 2}"/></blipFill>
    <spPr><xfrm><off x="${(index % 50) * 190500}" y="1905000"/><ext cx="190500" cy="190500"/></xfrm></spPr></pic>`
  // Each green shape follows its picture and covers the lower half of it, from 210 on. There are
  // fifty columns, an even number, so column 0 gets only red pictures and column 1 only blue ones,
  // however often the row is drawn over.
  const shapes = Array.from(
    { length: 1000 },
    (_, index) => picture(index) + shapeAt((index % 50) * 20, 210, 20, '00FF00'),
  )
  const red = new OffscreenCanvas(1, 1)
  const context = red.getContext('2d')!
  context.fillStyle = '#f00'
  context.fillRect(0, 0, 1, 1)
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/></sldIdLst><sldSz cx="9525000" cy="4762500"/></p>',
    'ppt/_rels/presentation.xml.rels': relations('slides/a.xml'),
    'ppt/slides/a.xml': `<s><cSld><spTree>${shapes.join('')}</spTree></cSld></s>`,
    'ppt/slides/_rels/a.xml.rels': relations('../media/a.png', '../media/b.svg'),
    'ppt/media/a.png': await red.convertToBlob(),
    'ppt/media/b.svg': '<svg xmlns="http://www.w3.org/2000/svg"><rect width="9999" height="9999" fill="#00f"/></svg>',
  })
  await show('pptx', address)
  await expect.poll(() => colorAt(5, 205)).toBe('255,0,0')
  // The blue at 25, 205 is the second picture, an SVG. Green at 5, 215 shows that shapes and
  // pictures keep their order; drawing all pictures last would give red.
  expect(await Promise.all([colorAt(25, 205), colorAt(5, 215)])).toEqual(['0,0,255', '0,255,0'])
  expect(document.querySelectorAll('article svg').length).toBeLessThan(100)
  await expect.element(page.getByText('灯').first()).toBeInTheDocument()
})

test.each([
  [
    'text',
    `<sp><spPr><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm></spPr><txBody><p><r><t>${'潮水 '.repeat(100_000)}</t></r></p></txBody></sp>`,
  ],
  [
    'table',
    `<graphicFrame><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm><graphic><graphicData><tbl><tblGrid>${'<gridCol w="476250"/>'.repeat(20)}</tblGrid>
      ${`<tr h="190500">${'<tc><txBody><p><r><t>潮水</t></r></p></txBody></tc>'.repeat(20)}</tr>`.repeat(1000)}</tbl></graphicData></graphic></graphicFrame>`,
  ],
])('of a %s far longer than its slide only what shows is laid out, and it fills the slide', async (_what, shape) => {
  await show('pptx', await packSlide(shape))
  await expect.element(page.getByText('潮水').first()).toBeVisible()
  const slide = page.getByRole('article').element()
  const lowest = () => Math.max(...[...slide.querySelectorAll('p')].map((one) => one.getBoundingClientRect().bottom))
  // The lowest paragraph has to reach below the slide, or the part laid out would leave a gap.
  await expect.poll(lowest).toBeGreaterThan(slide.getBoundingClientRect().bottom)
  // The text has 300,000 signs and the table 20,000 cells of two signs, 40,000 together. Both
  // exceed the limit, so neither can have been laid out whole.
  expect(slide.textContent.length).toBeLessThan(30_000)
})

test('a picture that no browser draws says so in its place', async () => {
  const picture = `<s><cSld><spTree><pic><blipFill><blip r:embed="r0"/></blipFill><spPr><xfrm><off/>
    <ext cx="9525000" cy="952500"/></xfrm></spPr></pic></spTree></cSld></s>`
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/></sldIdLst></p>',
    'ppt/_rels/presentation.xml.rels': relations('slides/a.xml'),
    'ppt/slides/a.xml': picture,
    'ppt/slides/_rels/a.xml.rels': relations('../media/a.wmf'),
    'ppt/media/a.wmf': 'x',
  })
  await show('pptx', address)
  await expect.element(page.getByText('这种图片不能在这里显示')).toBeVisible()
})

// Heads are repeated on each page. If all 90 rows were, no room would be left to go on, so such
// rows have to be treated as ordinary ones.
test.each([
  ['all of whose rows are heads', 90, 1, '<w:trPr><w:tblHeader/></w:trPr>'],
  ['whose rows are longer than a page', 2, 90, ''],
])('a table %s goes on over the pages', async (_what, rows, lines, properties) => {
  const line = (row: number, index: number) => `<w:p><w:r><w:t>line ${row * lines + index}</w:t></w:r></w:p>`
  const cell = (row: number) => `<w:tc>${Array.from({ length: lines }, (_, index) => line(row, index)).join('')}</w:tc>`
  const table = Array.from({ length: rows }, (_, row) => `<w:tr>${properties}${cell(row)}</w:tr>`).join('')
  await show('docx', await pack({ 'word/document.xml': `<w:d><w:body><w:tbl>${table}</w:tbl></w:body></w:d>` }))
  for (const index of [0, rows * lines - 1]) {
    const text = page.getByText(`line ${index}`, { exact: true })
    await expect.element(text).toBeInTheDocument()
    // Exactly one element may have the text, so neither a repeated head nor a split row doubles a
    // line.
    expect(text.elements()).toHaveLength(1)
    const sheet = text.element().closest('article')!.getBoundingClientRect()
    expect(text.element().getBoundingClientRect().bottom).toBeLessThan(sheet.bottom)
  }
})
