// The media library's part of npm run bench, between real pages and the local media server.
import { chromium } from 'playwright'
import { createServer } from 'vite'
import { installChromium, root } from '../scripts/prepare.mjs'
import { middle } from './middle.mjs'

/**
 * Round 0 is run but not kept, so the loop makes ten rounds and leaves nine times for each way.
 * With an odd count the middle one has as many times below it as above.
 */
const ROUNDS = 9
const WATCHED_MS = 5_000
/** The library waits so long before it tells who is in the room. */
const NOTICE_MS = 300

export async function measureMedia() {
  // The pages lie in bench/media but import from rtc and service, so the whole repository must be
  // allowed to Vite, not only its root. Without a config file no other Vite settings reach the
  // measurement.
  const pages = await createServer({
    configFile: false,
    root: `${root}/bench/media`,
    cacheDir: `${root}/node_modules/.vite-bench`,
    logLevel: 'warn',
    server: { host: '127.0.0.1', fs: { allow: [root] } },
  })
  // The media server is written in TypeScript, so Vite has to compile it for Node. That is why the
  // page server is created first, though both begin to listen together.
  const { MediaServer } = await pages.ssrLoadModule(`${root}/service/media/MediaServer.ts`)
  const media = new MediaServer()
  await Promise.all([media.listen(), pages.listen()])
  const browser = await chromium.launch({
    executablePath: installChromium(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--allow-loopback-in-peer-connection',
    ],
  })
  const openPage = async () => {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
    page.on('pageerror', (error) => console.error(error))
    await page.goto(`http://127.0.0.1:${pages.httpServer.address().port}/`)
    await page.waitForFunction('window.bench')
    return page
  }
  // Only plain data can cross into the page, so the method goes by its name. The media server's
  // address is put in front, as each bench method takes it first.
  const call = (page, name, ...args) =>
    page.evaluate(([method, given]) => window.bench[method](...given), [name, [media.address, ...args]])

  const [sender, watcher] = [await openPage(), await openPage()]
  // The sender has to be in the room before the watcher comes: the bare way takes the room's first
  // stream without waiting for one.
  await call(sender, 'send', 'entry', false)
  const times = { enterBarely: [], enterByLibrary: [] }
  // by turns, so that whatever else the machine does slows both; the first round only warms up
  for (let round = 0; round <= ROUNDS; round++)
    for (const way of Object.keys(times)) {
      const time = await call(watcher, way, 'entry')
      if (round > 0) times[way].push(time)
    }

  await call(sender, 'send', 'cut', true)
  if (!(await call(watcher, 'cutOut', 'cut'))) throw new Error('The picture came without its mask')
  const session = await watcher.context().newCDPSession(watcher)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  // TaskDuration is a running total in seconds, so two readings are subtracted. In the threadTicks
  // domain it counts the thread's processor time, not the time it was waiting.
  const busy = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration').value * 1000
  }
  const before = await busy()
  await watcher.waitForTimeout(WATCHED_MS)
  // 100 ms of work within the 5,000 ms watched gives 0.02, which is shown as 2.0 % and is just
  // within the limit.
  const share = ((await busy()) - before) / WATCHED_MS

  await browser.close()
  await Promise.all([media.close(), pages.close()])
  const [bare, library] = [middle(times.enterBarely), middle(times.enterByLibrary)]
  return [
    ['Into a room to the first frame, bare', `${bare.toFixed(0)} ms`, ''],
    ['The same by the media library', `${library.toFixed(0)} ms`, library <= 1.3 * bare + NOTICE_MS],
    ['Main thread while a cut-out person plays', `${(share * 100).toFixed(1)} %`, share <= 0.02],
  ]
}
