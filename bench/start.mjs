/**
 * How long `npm start` takes to the usable, signed-in desk, against a bare headless Chromium with one local page. Both
 * are started by turns, so that whatever else the machine does slows both.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium } from 'playwright'
import { build, installChromium, root } from '../scripts/prepare.mjs'

const ROUNDS = 7

const middle = (list) => list.toSorted((one, other) => one - other)[Math.floor(list.length / 2)]

async function findFreePort() {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address()
  server.close()
  return port
}

/** Connects as soon as somebody answers at the port. */
async function connect(port) {
  for (;;) {
    const answer = await fetch(`http://127.0.0.1:${port}/json/version`).catch(() => undefined)
    if (answer?.ok) return chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    await new Promise((resolve) => setTimeout(resolve, 5))
  }
}

/** The page whose address fits, as soon as there is one. */
async function findPage(browser, fits) {
  const [context] = browser.contexts()
  for (;;) {
    const page = context.pages().find((page) => fits.test(page.url()))
    if (page) return page
    await new Promise((resolve) => setTimeout(resolve, 2))
  }
}

/** Runs a command that opens Chromium at the port, for as long as `look` needs its page; answers what `look` answers. */
export async function withPage(command, fits, look) {
  const port = await findFreePort()
  const [program, ...args] = command(port)
  const child = spawn(program, args, { cwd: root, stdio: 'ignore', detached: true })
  const ended = once(child, 'exit')
  try {
    const browser = await connect(port)
    return await look(await findPage(browser, fits))
  } finally {
    process.kill(-Number(child.pid), 'SIGINT') // as Ctrl+C does
    await ended
  }
}

export const startWith = (folder) => (port) => [
  'npm',
  'start',
  '--',
  `--user-data-dir=${folder}`,
  `--remote-debugging-port=${port}`,
]

async function signIn(folder) {
  await withPage(startWith(folder), /#\/desk/, async (desk) => {
    const request = await desk.waitForRequest(/^http/)
    const origin = new URL(request.url()).origin
    const body = JSON.stringify({ account: '13800138000' })
    const headers = { 'Content-Type': 'application/json' }
    const answer = await (await fetch(`${origin}/control/sessions`, { method: 'POST', headers, body })).json()
    await desk.waitForLoadState()
    await desk.evaluate((identity) => {
      window.pageChannel.send('session:signed-in', identity)
      window.pageChannel.send('session:reload-pages')
    }, answer.data)
    await desk.getByText('全部历史').waitFor()
  })
}

/** Answers both middle times in milliseconds. */
export async function measureStart() {
  build()
  const folder = mkdtempSync(join(tmpdir(), 'bench-start-'))
  const file = join(folder, 'page.html')
  writeFileSync(file, '<!doctype html><title>page</title><h1>A local page</h1>')
  const bare = (port) => [
    installChromium(),
    '--headless=new',
    '--no-first-run',
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    `--user-data-dir=${join(folder, 'bare')}`,
    `--remote-debugging-port=${port}`,
    pathToFileURL(file).href,
  ]
  const time = async (command, fits, text) => {
    const began = performance.now()
    return withPage(command, fits, async (page) => {
      await page.getByText(text).waitFor()
      return performance.now() - began
    })
  }
  const data = join(folder, 'data')
  await signIn(data)
  await time(bare, /page\.html/, 'A local page') // its profile is new only once
  const times = { bare: [], application: [] }
  for (let round = 0; round < ROUNDS; round++) {
    times.bare.push(await time(bare, /page\.html/, 'A local page'))
    times.application.push(await time(startWith(data), /#\/desk/, '全部历史'))
  }
  rmSync(folder, { recursive: true, force: true })
  return { bare: middle(times.bare), application: middle(times.application) }
}
