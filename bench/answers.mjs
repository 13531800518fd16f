/** What answers cost the page: drawn at once, streamed in every way there is, and in long conversations. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import react from '@vitejs/plugin-react'
import { chromium } from 'playwright'
import { build } from 'vite'
import { installChromium } from '../scripts/prepare.mjs'
import { middle } from './middle.mjs'
import { tasksOf } from './trace.mjs'

const STREAM_MS = 10_000
const FRAME_MS = 1000 / 60
const ROUNDS = 15

/** Opens a page of measurements. `look` gets it, and a function that runs one of them in a fresh page. */
export async function withPage(look, file = 'index.html') {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  await build({
    root: 'bench',
    base: './',
    logLevel: 'warn',
    plugins: [react()],
    build: {
      outDir: folder,
      rolldownOptions: { input: join('bench', file) },
      emptyOutDir: true,
      target: 'chrome140',
      modulePreload: { polyfill: false },
      chunkSizeWarningLimit: 1500,
    },
  })
  const browser = await chromium.launch({
    executablePath: installChromium(),
    args: ['--allow-file-access-from-files'],
  })
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  page.on('pageerror', (error) => console.error(error))
  const session = await page.context().newCDPSession(page)
  // the time that the page itself takes, whatever else the machine does
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })

  async function scriptTime() {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ScriptDuration').value * 1000
  }
  async function measure(name) {
    await page.goto(pathToFileURL(join(folder, file)).href)
    await page.waitForTimeout(500)
    const before = await scriptTime()
    await browser.startTracing(page, { categories: ['toplevel'] })
    const frames = await page.evaluate(([how, time]) => window.bench[how](time), [name, STREAM_MS])
    const tasks = tasksOf(String(await browser.stopTracing()))
    const script = (await scriptTime()) - before
    return { frames, script, longestTask: Math.max(...tasks), html: await page.evaluate(() => window.bench.html()) }
  }
  try {
    await page.goto(pathToFileURL(join(folder, file)).href)
    return await look(measure, page)
  } finally {
    await browser.close()
    rmSync(folder, { recursive: true })
  }
}

/** Whether the page could be used meanwhile. */
export function smoothRows(how, { frames, longestTask }) {
  const dropped = frames.reduce((sum, length) => sum + Math.max(0, Math.round(length / FRAME_MS) - 1), 0)
  const share = (dropped / (frames.length + dropped)) * 100
  return [
    [`Longest task, ${how}`, `${longestTask.toFixed(0)} ms`, longestTask <= 50],
    [`Frames dropped, ${how}`, `${dropped} (${share.toFixed(1)} %)`, share < 1],
  ]
}

/** What a streamed answer may cost, against the same one drawn at once. */
const measureStream = (how, name) =>
  withPage(async (measure) => {
    const opened = await measure('open')
    const stream = await measure(name)
    const same = stream.html === opened.html
    return [
      ['Script time, drawn at once', `${opened.script.toFixed(0)} ms`, ''],
      ['Longest task, drawn at once', `${opened.longestTask.toFixed(0)} ms`, opened.longestTask <= 50],
      [`Script time, ${how}`, `${stream.script.toFixed(0)} ms`, stream.script <= 3 * opened.script],
      ...smoothRows(how, stream),
      [`Same page in the end, ${how}`, same ? 'yes' : 'no', same],
    ]
  })
export const measureAnswer = () => measureStream('streamed', 'stream')
export const measureTask = () => measureStream('streamed by a task', 'streamTask')
export const measureOlder = () => measureStream('streamed in the older protocol', 'streamOlder')

export const measureReport = () =>
  withPage(async (measure) => {
    await measure('open') // as with the others: the application's browser has loaded its fonts long before
    return smoothRows('report of 40 chapters streamed', await measure('streamReport'))
  })

/** Middle times of opening two conversations, by turns, so that whatever else the machine does slows both. */
async function openByTurns(page, how, pair) {
  const times = pair.map(() => [])
  for (let round = 0; round < ROUNDS; round++) {
    for (const [index, which] of pair.entries()) {
      await page.evaluate(() => window.bench.openConversation(1))
      await page.waitForTimeout(200)
      times[index].push(await page.evaluate(([name, one]) => window.bench[name](one), [how, which]))
      await page.waitForTimeout(200)
    }
  }
  return times.map(middle)
}

export const measureConversations = () =>
  withPage(async (_, page) => {
    const [short, long] = await openByTurns(page, 'openConversation', [10, 1000])
    const [plain, rich] = await openByTurns(page, 'openOlder', ['plain', 'rich'])
    return [
      ['Conversation of 10 turns opened', `${short.toFixed(0)} ms`, ''],
      ['Conversation of 1,000 turns opened', `${long.toFixed(0)} ms`, long <= 1.5 * short],
      ['500 older answers opened, only their texts', `${plain.toFixed(0)} ms`, ''],
      ['500 older answers opened, with all beside them', `${rich.toFixed(0)} ms`, rich <= 1.5 * plain],
    ]
  })
