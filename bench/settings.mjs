/**
 * How long the settings window takes to show its section, against the same window with the bare page that tells of a
 * lost connection. Both open by turns, so that whatever else the machine does slows both.
 */
import { withHost } from './host.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 12
const PAGES = {
  settings: { route: 'settings', text: '链接打开方式' },
  bare: { route: 'offline', text: '重新连接' },
}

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
    const look = () => document.documentElement?.textContent.includes(${JSON.stringify(text)}) && resolve(Date.now())
    new MutationObserver(look).observe(document, { subtree: true, childList: true, characterData: true })
    look()
  })`)
  window.destroy()
  return shown - began
}

export async function measureSettings() {
  const times = { settings: [], bare: [] }
  await withHost(async (inHost) => {
    for (let round = 0; round <= ROUNDS; round++) {
      for (const [name, page] of Object.entries(PAGES)) {
        const time = await inHost(open, page)
        if (round > 0) times[name].push(time) // the first one fills caches
      }
    }
  })
  const [settings, bare] = [middle(times.settings), middle(times.bare)]
  return [
    ['Window with a bare page', `${bare.toFixed(0)} ms`, ''],
    ['Settings window with its section', `${settings.toFixed(0)} ms`, settings <= 1.5 * bare],
  ]
}
