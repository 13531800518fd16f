import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from 'playwright'
import { build, type Rolldown } from 'vite'
import { ADDRESS_BAR_PAGES } from '../../desktop/chromium/addressBar'
import { MediaServer } from '../../service/media/MediaServer'
import { takeCensus } from './census'

const FLAGS = [
  '--use-fake-device-for-media-stream',
  '--auto-accept-this-tab-capture',
  // machines without a network have no other way between two pages
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
  `--disable-features=${ADDRESS_BAR_PAGES.join()}`,
]

async function bundle() {
  const lib = { entry: 'page.ts', formats: ['iife' as const], name: 'page' }
  const output = await build({
    configFile: false,
    root: fileURLToPath(new URL('.', import.meta.url)),
    logLevel: 'warn',
    build: { write: false, target: 'chrome140', lib },
  })
  return (output as Rolldown.RolldownOutput[])[0]!.output[0].code
}

/** Serves an empty page from this machine: only such pages get a camera without TLS. */
async function servePage() {
  const server = createServer(({ url }, response) => {
    const policy = new URL(url ?? '', 'http://page').searchParams.get('policy')
    if (policy) response.setHeader('Content-Security-Policy', policy)
    response.setHeader('Content-Type', 'text/html').end('<!doctype html><title>Journey</title><body>')
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, close: () => server.close() }
}

/** A media server and a browser whose pages know the library, for one file of tests. */
export async function openStage(tls?: { key: string; cert: string }) {
  const server = new MediaServer({ tls })
  const [script, browser, host] = await Promise.all([
    bundle(),
    chromium.launch({ executablePath: process.env.CHROMIUM || '/usr/bin/chromium', args: FLAGS }),
    servePage(),
    server.listen(),
  ])
  const context = await browser.newContext({ ignoreHTTPSErrors: true })
  await context.addInitScript(takeCensus)
  return {
    server,
    /** Until then browsers hide which there are. */
    allowDevices: () => context.grantPermissions(['camera', 'microphone']),
    /** `policy` is the page's security policy. */
    async openPage(policy = ''): Promise<Page> {
      const page = await context.newPage()
      await page.goto(`${host.address}?${new URLSearchParams({ policy })}`)
      await page.addScriptTag({ content: script })
      return page
    },
    /** Pages that nobody closes go on sending. */
    closePages: () => Promise.all(context.pages().map((page) => page.close())),
    async close() {
      await browser.close()
      host.close()
      await server.close()
    },
  }
}

export type Stage = Awaited<ReturnType<typeof openStage>>

/** Waits until a page shows new frames of somebody. */
export const sees = (page: Page, userId: string) => page.evaluate((id) => tools.sees(id), userId)

export const hears = (page: Page, userId: string) => page.evaluate((id) => tools.hears(id), userId)
