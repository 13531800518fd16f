// The part of npm run bench that shows files.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { utils, write } from '@e965/xlsx'
import JSZip from 'jszip'
import react from '@vitejs/plugin-react'
import { chromium } from 'playwright'
import { build } from 'vite'
import { installChromium } from '../scripts/prepare.mjs'
import { chart, writeSlides } from './heavySlides.mjs'
import { tasksOf } from './trace.mjs'
import { openUnwatched } from './unwatched.mjs'
import { weigh } from './weigh.mjs'

const ROWS = 4000
const COLUMNS = 100

/** A PDF file with a full page of text on each page. */
function writePdf(count) {
  const line = (page, index) => `(Page ${page}, line ${index}: the quick brown fox jumps over the lazy dog) Tj T*`
  // An object's number is its index plus one: catalog 1, page tree 2, font 3. The page tree stays
  // an empty slot until the loop has collected the pages, so that its number is fixed for the
  // pages that point back to it.
  const objects = ['<< /Type /Catalog /Pages 2 0 R >>', '', '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>']
  const kids = []
  for (let page = 1; page <= count; page++) {
    const text = Array.from({ length: 50 }, (_, index) => line(page, index)).join('\n')
    // The first line stands at height 780 and T* goes down by the 14 that TL sets, so the last of
    // 50 lines lands at 780 - 49 * 14 = 94, still on the page.
    const content = `BT /F1 11 Tf 14 TL 60 780 Td\n${text}\nET`
    // The text is plain ASCII, so its length in characters is also the length in bytes that a PDF
    // stream must declare.
    objects.push(`<< /Length ${content.length} >>\nstream\n${content}\nendstream`)
    const place = `/MediaBox [0 0 595 842] /Resources << /Font << /F1 3 0 R >> >>`
    // Read before the push, the length of the list is the number of the content just added; read
    // after it, the number of the page itself. Page 1 gets content 4 and page object 5, page 2
    // gets 6 and 7.
    objects.push(`<< /Type /Page /Parent 2 0 R ${place} /Contents ${objects.length} 0 R >>`)
    kids.push(`${objects.length} 0 R`)
  }
  objects[1] = `<< /Type /Pages /Kids [${kids.join(' ')}] /Count ${count} >>`
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    // The byte offset of the object, right only as long as the file holds nothing but ASCII. The
    // first one starts at 9, after the header line. Its entry in the table must be exactly 20
    // bytes long, hence the padding and the space before the line break.
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  // Entry 0 is the head of the free objects, which the format asks for, so five objects make a
  // table of six.
  const table = `xref\n0 ${places.length + 1}\n0000000000 65535 f \n${places.join('')}`
  return `${file}${table}trailer\n<< /Size ${places.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF`
}

function writeTable() {
  const rows = Array.from({ length: ROWS }, (_, row) =>
    Array.from({ length: COLUMNS }, (_, column) => (column % 5 ? row * column : `Row ${row}`)),
  )
  const sheet = utils.aoa_to_sheet(rows)
  return write({ SheetNames: ['Figures'], Sheets: { Figures: sheet } }, { type: 'buffer', compression: true })
}

/** A square one, in the format that has no compression. */
function writePicture(side) {
  const head = Buffer.alloc(54)
  head.write('BM')
  head.writeUInt32LE(54 + side * side * 3, 2)
  // Place 10 says where the pixels begin, 14 how long the second header is, 18 and 22 the width
  // and height. Object keys are strings, so the plus makes them numbers again.
  for (const [place, value] of Object.entries({ 10: 54, 14: 40, 18: side, 22: side })) head.writeUInt32LE(value, +place)
  head.writeUInt16LE(1, 26)
  head.writeUInt16LE(24, 28)
  // BMP rows must fill a multiple of four bytes. No padding is added here, so side has to be
  // divisible by four, as 4096 is.
  return Buffer.concat([head, Buffer.alloc(side * side * 3, 0x99)])
}

/** 200 lines with three formulas each. */
function writeFormulas() {
  const line = (_, n) =>
    String.raw`由 $x_{${n}}=\frac{-b\pm\sqrt{b^2-${n}ac}}{2a}$ 和 $\frac{x^2}{\sqrt{1+${n}x}}$ 得到 $\sum_{i=1}^{${n}} x_i^2$。`
  // The blank lines make each line a paragraph of its own. Three formulas in each of 200 lines are
  // the 600 that measureFiles waits for.
  return Array.from({ length: 200 }, line).join('\n\n')
}

/** A text document with a chart of 50,000 points, and a cell whose paragraph has 300,000 letters. */
function writeBook() {
  const text = 'the quick brown fox '.repeat(15_000)
  const cell = `<w:tc><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`
  const graphic = '<a:graphic><a:graphicData><c:chart r:id="r0"/></a:graphicData></a:graphic>'
  const drawing = `<w:drawing><wp:inline><wp:extent cx="5000000" cy="3000000"/>${graphic}</wp:inline></w:drawing>`
  const body = `<w:p><w:r>${drawing}</w:r></w:p><w:tbl><w:tr>${cell}</w:tr></w:tbl>`
  return new JSZip()
    .file('word/document.xml', `<w:document><w:body>${body}</w:body></w:document>`)
    .file(
      'word/_rels/document.xml.rels',
      '<Relationships><Relationship Id="r0" Target="charts/chart.xml"/></Relationships>',
    )
    .file('word/charts/chart.xml', chart)
    .generateAsync({ type: 'nodebuffer', compression: 'DEFLATE' })
}

/**
 * Gives rows of label, value and verdict, where an empty verdict means that nothing is judged. The
 * order of the steps matters: the viewers loaded early are listed before a file opens, and the
 * memory is first weighed before the unwatched page exists.
 */
export async function measureFiles() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-files-'))
  const files = { short: 'short.pdf', long: 'long.pdf', table: 'table.xlsx' }
  writeFileSync(join(folder, files.short), writePdf(1))
  writeFileSync(join(folder, files.long), writePdf(300))
  writeFileSync(join(folder, files.table), writeTable())
  // 20 MB, and all of it behind a quotation mark that nobody closes
  writeFileSync(join(folder, 'list.csv'), `名字,"人数\n${'桥南的灯会,4200\n'.repeat(950_000)}`)
  writeFileSync(join(folder, 'text.txt'), '夜市的灯亮了，人们从桥南走来。\n'.repeat(200_000))
  writeFileSync(
    join(folder, 'page.html'),
    `<!doctype html>${'<p>夜市的灯亮了，人们从桥南走来。</p>\n'.repeat(180_000)}`,
  )
  // 50 MB of one colour
  writeFileSync(join(folder, 'picture.bmp'), writePicture(4096))
  writeFileSync(join(folder, 'book.docx'), await writeBook())
  writeFileSync(join(folder, 'heavy.pptx'), await writeSlides())
  writeFileSync(join(folder, 'formulas.md'), writeFormulas())
  writeFileSync(join(folder, 'register.pdf'), writePdf(5000))
  // beside the files: from a file, the page program loads only those
  await build({
    root: 'bench/files',
    base: './',
    logLevel: 'warn',
    plugins: [react()],
    build: {
      outDir: folder,
      emptyOutDir: false,
      target: 'chrome140',
      modulePreload: { polyfill: false },
      chunkSizeWarningLimit: 2000,
    },
  })
  // Chromium treats files as foreign to each other, so without this flag the page could not fetch
  // the documents beside it.
  const browser = await chromium.launch({
    executablePath: installChromium(),
    args: ['--allow-file-access-from-files'],
  })
  const page = await browser.newPage()
  page.on('pageerror', (error) => console.error(error))
  const address = pathToFileURL(join(folder, 'index.html')).href
  await page.goto(address)
  const loaded = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const early = loaded.filter((name) => /View-|worker/.test(name))
  const addressOf = (file) => pathToFileURL(join(folder, file)).href
  const open = (file) => page.evaluate((address) => window.bench.open(address), addressOf(file))
  const close = () => page.evaluate(() => window.bench.close())

  const times = { short: [], long: [] }
  for (let round = 0; round < 8; round++) {
    for (const length of ['short', 'long']) {
      times[length].push(await open(files[length]))
      await close()
    }
  }
  const session = await browser.newBrowserCDPSession()
  const own = await page.context().newCDPSession(page)
  const weighNow = async () => {
    // what nobody uses any more goes back to the system late, unless that is short of memory
    for (let round = 0; round < 2; round++) {
      await page.waitForTimeout(1_500)
      await own.send('HeapProfiler.collectGarbage')
      await own.send('Memory.simulatePressureNotification', { level: 'critical' })
    }
    // NaN passes through the subtractions and Math.max and Math.min below, so both memory rows
    // show unknown on other systems.
    return process.platform === 'linux' ? weigh(session) : Number.NaN
  }
  // Weighed after 16 openings of PDF files, so what their viewer leaves loaded for good belongs to
  // the baseline and does not look like a leak.
  const before = await weighNow()

  const unwatched = await openUnwatched(browser, address)
  // An evaluation that fails while the page still loads counts as not ready.
  while (!(await unwatched.evaluate('"bench" in window').catch(() => false))) await page.waitForTimeout(50)
  const openThere = (file) => unwatched.evaluate(`bench.open(${JSON.stringify(addressOf(file))})`)
  // the first one brings the panel
  await openThere(files.short)
  // Takes the longest task of each of three openings, and of those the least: 61, 44 and 48 ms
  // give 44. isReady is an expression for the page that keeps the trace running after open has
  // returned, for documents that go on drawing.
  const longestTask = async (file, isReady = 'true') => {
    const longest = []
    for (let round = 0; round < 3; round++) {
      // Closed before the trace starts, so that clearing away the previous file is not measured.
      await unwatched.evaluate('bench.close()')
      // The second category carries the mark that open sets in the page; its text must stay the
      // same as the name given to tasksOf.
      await browser.startTracing(undefined, { categories: ['toplevel', 'blink.user_timing'] })
      await openThere(file)
      while (!(await unwatched.evaluate(isReady))) await page.waitForTimeout(100)
      longest.push(Math.max(...tasksOf(String(await browser.stopTracing()), 'opens a file')))
    }
    return Math.min(...longest)
  }
  // Unlike longestTask, this opens the file and waits before it starts the trace, so that the work
  // of opening stays out of the result.
  const longestOfUse = async (file, isReady, use) => {
    const longest = []
    for (let round = 0; round < 3; round++) {
      await unwatched.evaluate('bench.close()')
      await openThere(file)
      while (!(await unwatched.evaluate(isReady))) await page.waitForTimeout(100)
      await browser.startTracing(undefined, { categories: ['toplevel'] })
      await unwatched.evaluate(use)
      longest.push(Math.max(...tasksOf(String(await browser.stopTracing()))))
    }
    return Math.min(...longest)
  }
  const table = await longestTask(files.table)
  const list = await longestTask('list.csv')
  const text = await longestTask('text.txt')
  // open may return at the first paragraph; the trace goes on until 50 articles and ten paths
  // stand there, so that the chart is measured too.
  const book = await longestTask(
    'book.docx',
    'document.querySelectorAll("article").length >= 50 && document.querySelectorAll("article path").length >= 10',
  )
  const slides = await longestTask(
    'heavy.pptx',
    'document.querySelector("article [aria-busy=false]") && document.querySelectorAll("article path").length > 10',
  )
  const register = await longestTask('register.pdf')
  const wider = await longestOfUse('register.pdf', 'true', 'bench.widen()')
  const areDrawn = 'document.querySelectorAll(".katex").length === 600'
  const formulas = await longestOfUse('formulas.md', areDrawn, 'bench.scroll()')
  const webPage = await longestTask('page.html')
  const picture = await longestTask('picture.bmp')
  // The baseline was weighed without this page, so it has to go before the next weighing.
  await unwatched.close()

  const rounds = []
  // a thread that has just ended may keep its last pages until the next one; what leaks grows with every round
  for (let round = 0; round < 3; round++) {
    for (const file of Object.values(files)) await open(file)
    const held = (await weighNow()) - before
    await close()
    // the browser gives the memory of ended workers back some seconds later
    let left = Infinity
    // Up to four weighings, the least of them kept, ending early once a fifth of held is reached:
    // with held at 300 MB, readings of 90 and 55 stop after the second. NaN fails the comparison
    // and ends the loop after one turn.
    for (let turn = 0; turn < 4 && left > held / 5; turn++) left = Math.min(left, (await weighNow()) - before)
    rounds.push({ held, left })
  }
  const held = Math.max(...rounds.map((round) => round.held))
  const left = Math.min(...rounds.map((round) => round.left))
  await browser.close()
  rmSync(folder, { recursive: true, force: true })

  // the least, since whatever else the machine does only adds to it
  const [short, long] = [Math.min(...times.short), Math.min(...times.long)]
  return [
    ['Viewers loaded before the first file', `${early.length}`, early.length === 0],
    ['First page of a PDF file with 1 page', `${short.toFixed(0)} ms`, ''],
    ['First page of a PDF file with 300 pages', `${long.toFixed(0)} ms`, long <= 1.5 * short],
    ['Longest task while a table of 400,000 cells opens', `${table.toFixed(0)} ms`, table <= 50],
    ['Longest task while a list of 20 MB opens', `${list.toFixed(0)} ms`, list <= 50],
    ['Longest task while a text of 9 MB opens', `${text.toFixed(0)} ms`, text <= 50],
    [
      'Longest task while a chart of 50,000 points and a cell of 300,000 letters open',
      `${book.toFixed(0)} ms`,
      book <= 50,
    ],
    ['Longest task while slides with 8,000 shapes and the like open', `${slides.toFixed(0)} ms`, slides <= 50],
    ['Longest task while a PDF file of 5,000 pages opens', `${register.toFixed(0)} ms`, register <= 50],
    ['Longest task while the panel around it changes its width', `${wider.toFixed(0)} ms`, wider <= 50],
    ['Longest task while 600 formulas are scrolled fast', `${formulas.toFixed(0)} ms`, formulas <= 50],
    ['Longest task while a web page of 9 MB opens', `${webPage.toFixed(0)} ms`, webPage <= 50],
    ['Longest task while a picture of 50 MB opens', `${picture.toFixed(0)} ms`, picture <= 50],
    ['Memory that three open files take', Number.isNaN(held) ? 'unknown' : `${held.toFixed(0)} MB`, ''],
    [
      'Memory that they still keep some seconds after they were closed',
      Number.isNaN(left) ? 'unknown' : `${left.toFixed(0)} MB`,
      Number.isNaN(left) ? '' : left <= held / 5,
    ],
  ]
}
