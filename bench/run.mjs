// npm run bench: how long the start takes, what a long answer costs the page, while it streams and when it is opened
// again, what a long conversation costs, what the media library does, what uploads and shown files cost, how soon
// the settings show, and what long lists cost.
import { mkdtempSync, rmSync } from 'node:fs'
import { loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import react from '@vitejs/plugin-react'
import { chromium } from 'playwright'
import { build } from 'vite'
import { measureOpening } from './open.mjs'
import { measureStart } from './start.mjs'
import { installChromium } from '../scripts/prepare.mjs'
import { measureAgents } from './agents.mjs'
import { measureFiles } from './files.mjs'
import { measureHistory } from './history.mjs'
import { measureLists } from './lists.mjs'
import { measureMedia } from './media.mjs'
import { tasksOf } from './trace.mjs'
import { measureQuickTools } from './quickTools.mjs'
import { measureSettings } from './settings.mjs'
import { measureSpace } from './space.mjs'
import { measureUploads } from './uploads.mjs'

const STREAM_MS = 10_000
const FRAME_MS = 1000 / 60
const ROUNDS = 15

const start = await measureStart()
const folder = mkdtempSync(join(tmpdir(), 'bench-'))
await build({
  root: 'bench',
  base: './',
  logLevel: 'warn',
  plugins: [react()],
  build: {
    outDir: folder,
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

/** Runs one of the page's measurements in a fresh page. */
async function measure(run) {
  await page.goto(pathToFileURL(join(folder, 'index.html')).href)
  await page.waitForTimeout(500)
  const before = await scriptTime()
  await browser.startTracing(page, { categories: ['toplevel'] })
  const frames = await run()
  const tasks = tasksOf(String(await browser.stopTracing()))
  const script = (await scriptTime()) - before
  return { frames, script, longestTask: Math.max(...tasks), html: await page.evaluate(() => window.bench.html()) }
}

const opened = await measure(() => page.evaluate(() => window.bench.open()))
const streams = {
  streamed: await measure(() => page.evaluate((time) => window.bench.stream(time), STREAM_MS)),
  'streamed by a task': await measure(() => page.evaluate((time) => window.bench.streamTask(time), STREAM_MS)),
  'streamed in the older protocol': await measure(() =>
    page.evaluate((time) => window.bench.streamOlder(time), STREAM_MS),
  ),
}
const report = await measure(() => page.evaluate((time) => window.bench.streamReport(time), STREAM_MS))

/** Middle times of opening two conversations, by turns, so that whatever else the machine does slows both. */
async function openConversations(how, pair) {
  const times = pair.map(() => [])
  for (let round = 0; round < ROUNDS; round++) {
    for (const [index, which] of pair.entries()) {
      await page.evaluate(() => window.bench.openConversation(1))
      await page.waitForTimeout(200)
      times[index].push(await page.evaluate(([name, one]) => window.bench[name](one), [how, which]))
      await page.waitForTimeout(200)
    }
  }
  return times.map((list) => list.toSorted((one, other) => one - other)[Math.floor(ROUNDS / 2)])
}
const [short, long] = await openConversations('openConversation', [10, 1000])
const [plain, rich] = await openConversations('openOlder', ['plain', 'rich'])
await browser.close()
rmSync(folder, { recursive: true })

const opening = await measureOpening()
const windows = await measureSettings()

/** Whether the page could be used meanwhile. */
function smoothRows([how, { frames, longestTask }]) {
  const dropped = frames.reduce((sum, length) => sum + Math.max(0, Math.round(length / FRAME_MS) - 1), 0)
  const share = (dropped / (frames.length + dropped)) * 100
  return [
    [`Longest task, ${how}`, `${longestTask.toFixed(0)} ms`, longestTask <= 50],
    [`Frames dropped, ${how}`, `${dropped} (${share.toFixed(1)} %)`, share < 1],
  ]
}

/** What a streamed answer may cost, against the same one drawn at once. */
function streamRows([how, stream]) {
  const { script, html } = stream
  return [
    [`Script time, ${how}`, `${script.toFixed(0)} ms`, script <= 3 * opened.script],
    ...smoothRows([how, stream]),
    [`Same page in the end, ${how}`, html === opened.html ? 'yes' : 'no', html === opened.html],
  ]
}

const rows = [
  ['Start of a bare browser with one page', `${start.bare.toFixed(0)} ms`, ''],
  ['Start to the usable desk', `${start.application.toFixed(0)} ms`, start.application <= 2 * start.bare],
  ['Script time, drawn at once', `${opened.script.toFixed(0)} ms`, ''],
  ['Longest task, drawn at once', `${opened.longestTask.toFixed(0)} ms`, opened.longestTask <= 50],
  ...Object.entries(streams).flatMap(streamRows),
  ...smoothRows(['report of 40 chapters streamed', report]),
  ['Conversation of 10 turns opened', `${short.toFixed(0)} ms`, ''],
  ['Conversation of 1,000 turns opened', `${long.toFixed(0)} ms`, long <= 1.5 * short],
  ['500 older answers opened, only their texts', `${plain.toFixed(0)} ms`, ''],
  ['500 older answers opened, with all beside them', `${rich.toFixed(0)} ms`, rich <= 1.5 * plain],
  ...['quick', 'slow'].flatMap((press) => {
    const { short, long } = opening[press]
    return [
      [`10 turns opened in the application, ${press} press`, `${short.toFixed(0)} ms`, ''],
      [`1,000 turns opened in the application, ${press} press`, `${long.toFixed(0)} ms`, long <= 1.2 * short],
    ]
  }),
  ['Window with a bare page', `${windows.bare.toFixed(0)} ms`, ''],
  ['Settings window with its section', `${windows.settings.toFixed(0)} ms`, windows.settings <= 1.5 * windows.bare],
  ...(await measureQuickTools()),
  ...(await measureMedia()),
  ...(await measureUploads()),
  ...(await measureFiles()),
  ...(await measureLists()),
  ...(await measureHistory()),
  ...(await measureAgents()),
  ...(await measureSpace()),
]
console.log(`Load of the machine: ${loadavg()[0].toFixed(1)}`)
for (const [name, value, good] of rows) console.log(`${good === '' ? ' ' : good ? '✓' : '✗'} ${name}: ${value}`)
if (rows.some(([, , good]) => good === false)) process.exitCode = 1
