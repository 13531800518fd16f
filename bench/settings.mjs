/**
 * How long the settings window takes to show its section, against the same window with the bare page that tells of a
 * lost connection. Both open by turns, so that whatever else the machine does slows both.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, dist, installChromium } from '../scripts/prepare.mjs'
import { startService } from './uploads.mjs'

const ROUNDS = 12
const PAGES = {
  settings: { route: 'settings', text: '链接打开方式' },
  bare: { route: 'offline', text: '重新连接' },
}

const middle = (list) => list.toSorted((one, other) => one - other)[Math.floor(list.length / 2)]

/** Runs in the host: from the wish until the window's page holds the text. */
async function open({ BrowserWindow, webContents }, { route, text }) {
  const { loadURL } = BrowserWindow.prototype
  // the host makes the window as ever; only the route differs
  const opened = new Promise((resolve) => {
    BrowserWindow.prototype.loadURL = function load(address) {
      BrowserWindow.prototype.loadURL = loadURL
      this.webContents.once('dom-ready', () => resolve(this))
      return loadURL.call(this, address.replace('#/settings', `#/${route}`))
    }
  })
  const desk = webContents.getAllWebContents().find((page) => page.getURL().includes('#/desk'))
  const began = Date.now()
  void desk.executeJavaScript(`pageChannel.invoke('feature-window:open', 'settings')`)
  const window = await opened
  const shown = await window.webContents.executeJavaScript(`new Promise((resolve) => {
    const look = () => document.documentElement.textContent.includes(${JSON.stringify(text)}) && resolve(Date.now())
    new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true })
    look()
  })`)
  window.destroy()
  return shown - began
}

/** Answers both middle times in milliseconds. */
export async function measureSettings() {
  build()
  const { service, origin } = await startService()
  const folder = mkdtempSync(join(tmpdir(), 'bench-settings-'))
  const host = fork(join(dist, 'main/index.cjs'), [`--user-data-dir=${folder}`], {
    execArgv: ['--require', join(dist, 'desktop/hook.cjs')],
    env: { ...process.env, DESKTOP_VIEWER: 'off', ONDREL_SERVICE: origin, CHROMIUM: installChromium() },
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
  })
  const inHost = async (run, value) => {
    host.send({ type: 'evaluate', id: 1, source: String(run), value })
    const [{ value: answer, error }] = await once(host, 'message')
    if (error !== undefined) throw new Error(error)
    return answer
  }
  const times = { settings: [], bare: [] }
  try {
    await inHost(async ({ webContents }) => {
      const isThere = () => webContents.getAllWebContents().some((page) => page.getURL().includes('#/desk'))
      while (!isThere()) await new Promise((resolve) => setTimeout(resolve, 100))
      await new Promise((resolve) => setTimeout(resolve, 5000)) // what the start puts off
    })
    for (let round = 0; round <= ROUNDS; round++) {
      for (const [name, page] of Object.entries(PAGES)) {
        const time = await inHost(open, page)
        if (round > 0) times[name].push(time) // the first one fills caches
      }
    }
  } finally {
    host.kill('SIGINT')
    service.kill()
    await once(host, 'exit')
    rmSync(folder, { recursive: true, force: true })
  }
  return { settings: middle(times.settings), bare: middle(times.bare) }
}
