/**
 * How long `npm start` takes to the usable, signed-in desk, against a bare headless Chromium with one local page. Both
 * are started by turns, so that whatever else the machine does slows both.
 */
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { gzipSync } from 'node:zlib'
import { chromium } from 'playwright'
import { WebSocket } from 'ws'
import { build, installChromium, root } from '../scripts/prepare.mjs'
import { during, signIn, startWith, until, withPage } from './application.mjs'
import { buildWithoutFeatures } from './buildWithout.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 7
const MOST_ENTRY = 9_000
const MOST_PROGRAM = 199_000
const QUICK_TOOLS = [
  'installQuickToolRequests',
  'installQuickAsk',
  'installCapture',
  'installImageViewer',
  'installFloatingBall',
  'installUpdate',
]

/** Runs in the page: answers when the text appears. */
const waitForText = (text) => `new Promise((resolve) => {
  const look = () => document.documentElement?.textContent.includes(${JSON.stringify(text)}) && resolve(Date.now())
  new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true })
  look()
})`

/** The time at which a page shows a text. A testing tool would hold up each new page to prepare it. */
const whenShown = (port, fits, text) =>
  until(async () => {
    const pages = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()
    const page = pages.find(({ url }) => fits.test(url))
    if (!page) return undefined
    const socket = new WebSocket(page.webSocketDebuggerUrl)
    try {
      await once(socket, 'open')
      const parameters = { expression: waitForText(text), awaitPromise: true }
      socket.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params: parameters }))
      const gone = once(socket, 'close').then(() => Promise.reject(new Error('The page is gone')))
      const [answer] = await Promise.race([once(socket, 'message'), gone])
      // none when the page was replaced meanwhile
      return JSON.parse(answer).result?.result.value
    } finally {
      socket.close()
    }
  })

/** Compressed, in bytes: what every page begins with, and the program that it waits for. */
function weighProgram() {
  const folder = join(root, 'dist/renderer')
  const page = readFileSync(join(folder, 'index.html'), 'utf8')
  return [/src="([^"]+)"/, /href="([^"]+program[^"]+)"/].map(
    (address) => gzipSync(readFileSync(join(folder, address.exec(page)[1]))).length,
  )
}

export async function measureStart() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-start-'))
  const file = join(folder, 'page.html')
  writeFileSync(file, '<!doctype html><title>page</title><h1>A local page</h1>')
  const executablePath = installChromium()

  const timeBare = async () => {
    const began = Date.now()
    const browser = await chromium.launch({ executablePath })
    const page = await browser.newPage()
    await page.goto(pathToFileURL(file).href)
    await page.getByText('A local page').waitFor()
    const time = Date.now() - began
    await browser.close()
    return time
  }
  const timeApplication = (environment) => {
    const began = Date.now()
    const look = async (port) => (await whenShown(port, /#\/desk/, '全部历史')) - began
    return during(startWith(join(folder, 'data')), look, environment)
  }
  await withPage(startWith(join(folder, 'data')), /#\/desk/, (desk) => signIn(desk, {}))
  const { DIST, remove } = await buildWithoutFeatures('quick-tools', QUICK_TOOLS)
  const times = { bare: [], application: [], without: [] }
  for (let round = 0; round < ROUNDS; round++) {
    times.bare.push(await timeBare())
    times.application.push(await timeApplication())
    times.without.push(await timeApplication({ DIST }))
  }
  remove()
  rmSync(folder, { recursive: true, force: true })
  const [entry, program] = weighProgram()
  const [bare, application, without] = Object.values(times).map(middle)
  return [
    ['Start of a bare browser with one page', `${bare.toFixed(0)} ms`, ''],
    ['Start to the usable desk', `${application.toFixed(0)} ms`, application <= 2 * bare],
    ['The same without launcher, captures, ball, pictures and updates', `${without.toFixed(0)} ms`, ''],
    ['What they add to the start', `${((application / without - 1) * 100).toFixed(0)} %`, application <= 1.1 * without],
    ['Entry of every page, compressed', `${entry} B`, entry <= MOST_ENTRY],
    ['Program of every page, compressed', `${program} B`, program <= MOST_PROGRAM],
  ]
}
