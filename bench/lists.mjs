/**
 * What long lists cost in the running application: how long the list of downloads and the history search take to show
 * with few and with many entries, and what a keystroke costs in the search.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from '../scripts/prepare.mjs'
import { signIn, startWith, until, withPage } from './application.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 9
const FEW = { downloads: 10, conversations: 10 }
const MANY = { downloads: 1000, conversations: 5000 }

const READY = '输入关键字进行检索'

function recordOf(_, index) {
  const time = Date.now() - index * 3_600_000
  return {
    id: `${time}_${index}`,
    filename: `文件 ${index}.pdf`,
    url: 'https://site.test/file',
    savePath: process.execPath, // a file that is there
    startTime: time,
    finishTime: time,
    totalBytes: 1_000_000,
    receivedBytes: 1_000_000,
    state: 'completed',
    mime: 'application/pdf',
  }
}

/** Milliseconds from the beginning of a load until the page shows the text. */
export async function showTime(page, text) {
  await page.reload({ waitUntil: 'commit' })
  return page.evaluate(async (wanted) => {
    // a page that nobody looks at gets no animation frames
    const { port1, port2 } = new MessageChannel()
    while (!document.body?.innerText.includes(wanted)) {
      await new Promise((resolve) => {
        port1.onmessage = resolve
        port2.postMessage(null)
      })
    }
    return performance.now()
  }, text)
}

/** Milliseconds of the slowest of some keystrokes, its drawing included. */
export const slowestKey = (page) =>
  page.evaluate(async () => {
    const input = document.querySelector('[role=searchbox]') ?? document.querySelector('input')
    let slowest = 0
    for (const text of ['1', '10', '100', '10', '1', '', '。', '1']) {
      const began = performance.now()
      Reflect.set(HTMLInputElement.prototype, 'value', text, input) // React would overlook a plain assignment
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      await Promise.resolve()
      document.body.getBoundingClientRect()
      slowest = Math.max(slowest, performance.now() - began)
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    return slowest
  })

/** Starts the application with lists of these lengths and hands over their pages. */
async function withLists({ downloads, conversations }, look) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-lists-'))
  writeFileSync(
    join(folder, 'downloads.json'),
    JSON.stringify({ history: Array.from({ length: downloads }, recordOf) }),
  )
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    await signIn(desk, { conversations })
    const findPage = (route) =>
      until(async () =>
        desk
          .context()
          .pages()
          .find((page) => page.url().includes(route)),
      )
    await desk.evaluate(() => window.pageChannel.send('workbench:search-history'))
    const search = await findPage('task-search')
    await search.getByText(READY).waitFor()
    await look({
      search: () => showTime(search, READY),
      key: () => slowestKey(search),
      showDownloads: () => desk.evaluate(() => window.tabAPI.createTabHash('downloadHistory')),
      downloads: async () => showTime(await findPage('downloadHistory'), '文件 9.pdf'),
    })
  })
  rmSync(folder, { recursive: true, force: true })
}

/** Rows of the report. Both applications run side by side and by turns, so that whatever else the machine does slows both. */
export async function measureLists() {
  build()
  const times = { search: { few: [], many: [] }, downloads: { few: [], many: [] } }
  const keys = []
  await withLists(FEW, (few) =>
    withLists(MANY, async (many) => {
      const takeTurns = async (what) => {
        for (let round = 0; round < ROUNDS; round++) {
          times[what].few.push(await few[what]())
          times[what].many.push(await many[what]())
        }
      }
      await takeTurns('search')
      for (let round = 0; round < 3; round++) keys.push(await many.key())
      for (const one of [few, many]) await one.showDownloads()
      await takeTurns('downloads')
    }),
  )
  const row = (name, what, size) => {
    const [few, many] = [middle(times[what].few), middle(times[what].many)]
    return size === 'few' ? [name, `${few.toFixed(0)} ms`, ''] : [name, `${many.toFixed(0)} ms`, many <= 1.5 * few]
  }
  const key = middle(keys)
  return [
    row('10 downloads shown', 'downloads', 'few'),
    row('1,000 downloads shown', 'downloads', 'many'),
    row('Search among 10 conversations ready', 'search', 'few'),
    row('Search among 5,000 conversations ready', 'search', 'many'),
    ['Slowest keystroke in that search', `${key.toFixed(0)} ms`, key <= 50],
  ]
}
