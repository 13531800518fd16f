import JSZip from 'jszip'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { endShow, showForTest } from '../../shell/showForTest'
import { FileView } from '../FileView'

afterEach(endShow)

const sample = (name: string): string => `${location.origin}/service/files/samples/${name}`
const text = (content: string): string => URL.createObjectURL(new Blob([content]))

async function show(ext: string, address: string): Promise<void> {
  await page.viewport(700, 800)
  showForTest(
    <div style={{ height: 760 }}>
      <FileView file={{ name: `a.${ext}`, ext, downloadUrl: address }} />
    </div>,
  )
}

/** Texts in the page and in the frames that it may look into. */
function visibleText(inside: Document = document): string {
  const frames = [...inside.querySelectorAll('iframe')].map((frame) => frame.contentDocument)
  return [inside.body?.innerText ?? '', ...frames.map((frame) => (frame ? visibleText(frame) : ''))].join('\n')
}

const ATTACK = `for (const one of [parent, top]) { try { one.reached = 1 } catch {} try { one.location = 'about:blank' } catch {} }`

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
  await expect.poll(() => visibleText(), { timeout: 10_000 }).toContain(shown)
  await expect.element(page.getByRole('status', { name: '正在打开文件' })).not.toBeInTheDocument()
  for (const inside of [document, document.querySelector('iframe')?.contentDocument])
    for (const link of inside?.querySelectorAll('a') ?? []) link.click()
  // what a file begins, it begins as soon as it shows
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect([window, window.parent, window.top].some((one) => one && 'reached' in one)).toBe(false)
})

test('a web page works in its frame', async () => {
  const said = new Promise((resolve) =>
    window.addEventListener('message', ({ data, source, ports }) => {
      if (source !== window && ports.length === 0) resolve(data)
    }),
  )
  await show('html', text('<!doctype html><script>parent.postMessage(document.compatMode + origin, "*")</script>'))
  expect(await said).toBe('CSS1Compatnull')
})

test('a web page opens addresses only by a press in it, whatever was pressed before', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  const getOpened = () => open.mock.calls.map(([address]) => address)
  showForTest(<button type="button">打开文件</button>)
  await page.getByRole('button').click()
  await show(
    'html',
    text(`<a href="https://wanted.test/">去</a><a id="advert" href="https://advert.test/"></a><script>
      const { port1, port2 } = new MessageChannel()
      parent.postMessage({ open: 'https://advert.test/' }, '*')
      parent.postMessage('port', '*', [port2])
      const tell = () => { port1.postMessage({ open: 'https://advert.test/' }); advert.click() }
      tell()
      document.querySelector('a').addEventListener('click', () => setTimeout(tell))
    </script>`),
  )
  const link = page.frameLocator(page.getByTitle('a.html')).getByText('去')
  await expect
    .poll(async () => {
      await link.click()
      return getOpened()[0]
    })
    .toBe('https://wanted.test/')
  expect(new Set(getOpened())).toEqual(new Set(['https://wanted.test/']))
})

const half = async (name: string): Promise<string> => {
  const whole = await (await fetch(sample(name))).blob()
  return URL.createObjectURL(whole.slice(0, whole.size / 2))
}
const container = URL.createObjectURL(new Blob([new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1])]))
const damaged = '文件已损坏，或不是它名字所说的类型'

test.each<[string, string | Promise<string>, string]>([
  ['pdf', half('contract.pdf'), damaged],
  ['xlsx', half('analysis.xlsx'), damaged],
  ['pptx', half('slides.pptx'), damaged],
  ['docx', text('一段普通的文字'), damaged],
  ['xlsx', text('一段普通的文字'), damaged],
  ['png', text('一段普通的文字'), damaged],
  ['docx', container, '文件有密码'],
  ['xlsx', container, '文件有密码'],
  ['pdf', text(''), '这个文件是空的'],
  ['md', text('a'.repeat(3_000_000)), '文件太大，不能在这里显示'],
  ['pdf', `${location.origin}/nowhere/a.pdf`, '找不到这个文件'],
  ['pdf', 'http://127.0.0.1:1/a.pdf', '没能打开文件'],
])('an unreadable %s file says why and can be saved', async (ext, address, title) => {
  await show(ext, await address)
  await expect.element(page.getByRole('heading', { name: title })).toBeVisible()
  await expect.element(page.getByRole('button', { name: '保存文件' }).first()).toBeVisible()
})

test('texts in the older Chinese encoding can be read', async () => {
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
  await expect.poll(() => document.querySelector<HTMLImageElement>('[role="table"] img')?.naturalWidth).toBe(960)
})

test('a text document has its pages, with what stands on each of them', async () => {
  await show('docx', sample('market.docx'))
  await expect.element(page.getByText('第 1 页，共 2 页').last()).toBeVisible()
  const [first, second] = page.getByRole('article').elements() as [HTMLElement, HTMLElement]
  for (const one of [first, second]) expect(one.textContent).toContain('夜市调研\t\t2025 年 10 月')
  expect(first.textContent).toContain('第 1 页，共 2 页')
  expect(first.textContent).toContain('误差不超过一成')
  expect(second.textContent).toContain('•把电箱移到街口')
  expect(second.querySelector('svg[role="img"]')?.ariaLabel).toBe('各季度销售')
  const body = first.querySelector('[role="heading"]')!.parentElement!
  // nothing reaches into the notes at the end of the page
  expect(body.getBoundingClientRect().bottom).toBeLessThan(
    page.getByText('误差不超过一成').element().getBoundingClientRect().top,
  )
})

/** An office file of these parts. */
async function pack(parts: Record<string, string>): Promise<string> {
  const archive = new JSZip()
  for (const [path, content] of Object.entries(parts)) archive.file(path, content)
  return URL.createObjectURL(await archive.generateAsync({ type: 'blob' }))
}

test('a slide that is missing leaves the others and the page as they are', async () => {
  const relations = ['a%', 'b'].map((name, index) => `<Relationship Id="r${index}" Target="slides/${name}.xml"/>`)
  const address = await pack({
    'ppt/presentation.xml': '<p><sldIdLst><sldId r:id="r0"/><sldId r:id="r1"/></sldIdLst></p>',
    'ppt/_rels/presentation.xml.rels': `<Relationships>${relations.join('')}</Relationships>`,
    'ppt/slides/a%.xml': `<s><cSld><spTree><sp><spPr><xfrm><off/><ext cx="9525000" cy="952500"/></xfrm></spPr>
      <txBody><p><r><t>潮水</t></r></p></txBody></sp></spTree></cSld></s>`,
  })
  await show('pptx', address)
  await expect.element(page.getByText('潮水')).toBeVisible()
  await expect.element(page.getByRole('article').nth(1).getByText('这一页没能打开')).toBeInTheDocument()
})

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
    expect(text.elements()).toHaveLength(1)
    const sheet = text.element().closest('article')!.getBoundingClientRect()
    expect(text.element().getBoundingClientRect().bottom).toBeLessThan(sheet.bottom)
  }
})
