/*
 * Packs small office files, or takes a sample PDF and a plain text, shows them in a real browser,
 * selects in them and checks what a copy carries as plain text and as HTML. Each test first shows
 * a file and waits until it is drawn, then sets the page's selection, then calls `copy`. This
 * sends a made-up event to the `copyWords` listener on the window and reads back what was put into
 * it. The selection belongs to the whole page, so every check must set its own first.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { copyWords } from '../../shell/copies'
import { endShow } from '../../shell/showForTest'
import { pack, relations, sample, show } from './showFile'

afterEach(endShow)

// as every page does
window.addEventListener('copy', copyWords)

/** What is copied of the selection. The clipboard itself is shared with the tests of other files. */
function copy(): { text: string; html: string } {
  const clipboardData = new DataTransfer()
  // The listener sits on the window, so an event sent to the document must bubble to reach it.
  // Dispatching is synchronous: the data is complete on the next line.
  document.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
  return { text: clipboardData.getData('text/plain'), html: clipboardData.getData('text/html') }
}

/**
 * Works only for documents that contain `FORMULA`, since it polls until that root appears as
 * source.
 */
async function copyAll(): Promise<{ text: string; html: string }> {
  // The focusable ancestor holds all the articles, so the selection runs across pages or slides.
  const place = document.querySelector('article')!.closest('[tabindex]')!
  getSelection()!.selectAllChildren(place)
  // what reads formulas comes once something is selected
  await expect.poll(() => copy().text).toContain('\\sqrt{12}')
  return copy()
}

/**
 * `text` and `look` go into the XML unescaped: a `<` or `&` in the words would break the part.
 */
const words = (text: string, look = ''): string => `<w:r><w:rPr>${look}</w:rPr><w:t>${text}</w:t></w:r>`
const paragraph = (...runs: string[]): string => `<w:p>${runs.join('')}</w:p>`
/**
 * An empty text gives a cell with a bare paragraph and no run, as in the second column of the long
 * table.
 */
const cells = (...texts: string[]): string =>
  texts.map((text) => `<w:tc>${text ? paragraph(words(text)) : '<w:p/>'}</w:tc>`).join('')

const root = (text: string): string => `<m:rad><m:deg/><m:e><m:r><m:t>${text}</m:t></m:r></m:e></m:rad>`
const FORMULA = `<m:oMath>${root('12')}<m:r><m:t>−</m:t></m:r>
  <m:f><m:num>${root('3')}</m:num><m:den><m:r><m:t>2</m:t></m:r></m:den></m:f></m:oMath>`
/**
 * Raw, or `\f` would become a form feed. The minus here is a plain hyphen, while the document
 * holds the sign U+2212.
 */
const SOURCE = String.raw`$\sqrt{12} - \frac{\sqrt{3}}{2}$`

test('a text document is copied as it reads, over the ends of its pages, too', async () => {
  // 3000 letters and 60 rows fill more than two pages, which is checked below before anything is
  // copied.
  const long = '一二三四五六七八九十'.repeat(300)
  const rows = Array.from({ length: 60 }, (_, index) => [`第${index}行`, ''])
  const body = [
    paragraph(words('甲'), '<w:r><w:tab/></w:r>', words('乙', '<w:b/>')),
    '<w:p/>',
    paragraph(words('CO'), words('2', '<w:vertAlign w:val="subscript"/>')),
    paragraph(words('计算 '), FORMULA, words(' 和 10'), words('8', '<w:vertAlign w:val="superscript"/>')),
    paragraph(words(long)),
    `<w:tbl><w:tr><w:trPr><w:tblHeader/></w:trPr>${cells('名称', '数量')}</w:tr>
      ${rows.map((row) => `<w:tr>${cells(...row)}</w:tr>`).join('')}</w:tbl>`,
    `<w:tbl><w:tr><w:tc>${['一日', '二日'].map((day) => paragraph(words(day))).join('')}</w:tc>
      <w:tc>${['集合', '2人一组', '返校'].map((line) => paragraph(words(line))).join('')}</w:tc></w:tr></w:tbl>`,
    paragraph(words('完')),
    '<w:sectPr><w:headerReference w:type="default" r:id="r0"/></w:sectPr>',
  ]
  const address = await pack({
    'word/document.xml': `<w:d><w:body>${body.join('')}</w:body></w:d>`,
    'word/_rels/document.xml.rels': relations('head.xml'),
    'word/head.xml': `<w:hdr>${paragraph(words('页眉'))}</w:hdr>`,
  })
  await show('docx', address)
  await expect.element(page.getByText('完', { exact: true })).toBeInTheDocument()
  expect(document.querySelectorAll('article').length).toBeGreaterThan(2)
  // The header must be seen on the page, or its absence from the copied text would prove nothing.
  expect(document.querySelector('article')!.textContent).toContain('页眉')

  const { text, html } = await copyAll()
  const table = [['名称', '数量'], ...rows].map((row) => row.join('\t'))
  // The long paragraph stays one line over its page ends. An empty second cell leaves a tab at the
  // end of its row. Paragraphs of a cell are joined by a space, but those of the last cell keep
  // their lines.
  expect(text.split('\n')).toEqual([
    '甲\t乙',
    '',
    'CO₂',
    `计算 ${SOURCE} 和 10^8`,
    long,
    ...table,
    '一日 二日\t集合',
    '2人一组',
    '返校',
    '完',
  ])
  const pasted = new DOMParser().parseFromString(html, 'text/html')
  expect(
    [...pasted.querySelectorAll<HTMLElement>('[style*="font-weight: 700"]')].map((bold) => bold.textContent),
  ).toEqual(['乙'])
})

test('slides are copied with the marks of their points', async () => {
  const point = (text: string): string =>
    `<p><pPr marL="342900" indent="-342900"><buAutoNum type="arabicPeriod"/></pPr><r><t>${text}</t></r></p>`
  // 9525 units make a pixel, so the slide is 1000 by 500.
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/></sldIdLst><sldSz cx="9525000" cy="4762500"/></p>',
    'ppt/_rels/presentation.xml.rels': relations('slides/a.xml'),
    'ppt/slides/a.xml': `<s><cSld><spTree><sp><spPr><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm></spPr>
      <txBody>${point('2人一组')}${point('30%')}<p/><p><m>${FORMULA}</m></p></txBody></sp></spTree></cSld></s>`,
  })
  await show('pptx', address)
  await expect.poll(() => document.querySelector('article math')).toBeTruthy()
  // The empty paragraph between the points and the formula takes no number, but stays as a blank
  // line.
  expect((await copyAll()).text).toBe(`1.\t2人一组\n2.\t30%\n\n${SOURCE}`)
})

test('words of a PDF file are copied without the look that hides them over its page', async () => {
  await show('pdf', sample('contract.pdf'))
  const [begin, end] = [page.getByText('第三条'), page.getByText('第四条')]
  await begin.click()
  // From the start of one heading to behind the third letter of the next: `第四条` is copied, and
  // nothing after it.
  getSelection()!.setBaseAndExtent(begin.element().firstChild!, 0, end.element().firstChild!, 3)
  const { text, html } = copy()
  expect(text.split('\n')).toEqual([
    '第三条 维修',
    '房屋结构、管道和固定设备由出租人维修；因使用不当造成的损坏由承租人承担。',
    '第四条',
  ])
  expect(html).toBe(text.replaceAll('\n', '<br>'))
})

test('light words of a slide can be read where they are pasted', async () => {
  const title = (text: string): string =>
    `<p><r><rPr><solidFill><srgbClr val="FFFFFF"/></solidFill></rPr><t>${text}</t></r></p>`
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/></sldIdLst><sldSz cx="9525000" cy="4762500"/></p>',
    'ppt/_rels/presentation.xml.rels': relations('slides/a.xml'),
    'ppt/slides/a.xml': `<s><cSld><bg><bgPr><solidFill><srgbClr val="102040"/></solidFill></bgPr></bg><spTree><sp>
      <spPr><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm></spPr>
      <txBody>${title('秋季运动会')}${title('报名须知')}</txBody></sp></spTree></cSld></s>`,
  })
  await show('pptx', address)
  const words = page.getByText('秋季运动会')
  // Proves that the words are white on the slide, so that a missing colour in the copy means it
  // was dropped.
  await expect.element(words).toHaveStyle({ color: 'rgb(255, 255, 255)' })
  // Once within a single element, once over the whole slide.
  for (const [element, text] of [
    [words.element(), '秋季运动会'],
    [document.querySelector('article')!, '秋季运动会\n报名须知'],
  ] as const) {
    getSelection()!.selectAllChildren(element)
    const copied = copy()
    expect(copied.text).toBe(text)
    expect(copied.html).not.toContain('color')
  }
  const slides = document.querySelector('article')!.parentElement!
  // Now the selection reaches beyond the slides into other content, and the white must still not
  // come along.
  slides.insertAdjacentHTML('beforeend', '<p class="result-inner">这张幻灯片讲报名。</p>')
  getSelection()!.selectAllChildren(slides)
  expect(copy().html).toMatch(/秋季运动会.*讲报名/)
  expect(copy().html).not.toContain('color')
})

test('indented lines of a text file keep their room, and columns travel as text, of which offices make cells', async () => {
  await show('txt', URL.createObjectURL(new Blob(['    甲  乙\n丙\t丁\n戊'])))
  await expect.element(page.getByText('戊')).toBeInTheDocument()
  const text = document.querySelector('pre')!.firstChild!
  // Ten letters: four spaces, 甲, two spaces, 乙, the line end and 丙. It ends before the tab, so
  // HTML is still expected.
  getSelection()!.setBaseAndExtent(text, 0, text, 10)
  // It has to be in the page: `innerText` heeds line breaks and spaces as drawn only for rendered
  // elements.
  const letter = document.body.appendChild(document.createElement('div'))
  letter.innerHTML = copy().html
  expect(letter.innerText).toBe('    甲  乙\n丙')
  letter.remove()
  getSelection()!.selectAllChildren(text.parentElement!)
  // With the tab selected, the HTML stays empty and only the text is offered.
  expect(copy()).toEqual({ text: '    甲  乙\n丙\t丁\n戊', html: '' })
})
