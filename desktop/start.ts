import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app } from './app/app'
import { commandLine } from './app/commandLine'
import { systemLanguage } from './app/language'
import { browser } from './chromium/browser'
import { findChromium } from './chromium/program'
import { watchTargets } from './contents/targets'
import { WebContents } from './contents/webContents'
import { Obstacle, reportAndExit } from './obstacle'
import { followChromiumDownloads } from './session/downloads'
import { writeProxyExtension } from './session/proxy'
import { Session } from './session/session'
import { openViewer } from './viewer/viewer'
import { makeFolder } from './makeFolder'

/** Chromium would end without a reason that anybody understands. */
function requireFolder(folder: string): void {
  const probe = join(folder, '.write-test')
  try {
    makeFolder(folder)
    writeFileSync(probe, 'test')
  } catch {
    throw new Obstacle(
      `The data folder ${folder} can't be written to. Free some space or give yourself write access, or choose another folder with --user-data-dir=FOLDER.`,
    )
  } finally {
    try {
      rmSync(probe, { force: true })
    } catch {
      // there is no folder
    }
  }
}

/** Lets the host begin while Chromium comes up: whatever it asks of a page waits in line. */
export async function start(): Promise<void> {
  const folder = app.getPath('sessionData')
  requireFolder(folder)
  const chromium = browser.start(
    {
      program: findChromium(),
      folder: join(folder, 'chromium'),
      proxyExtension: writeProxyExtension(join(folder, 'chromium-proxy')),
      userAgent: app.userAgentFallback,
      language: systemLanguage(),
      debuggingPort: debuggingPort(),
      further: commandLine.chromiumFlags,
    },
    () => reportAndExit(new Obstacle('Chromium ended unexpectedly, and the application with it.')),
  )
  const prepared = [
    chromium,
    watchTargets((popup) => {
      const opener = WebContents.getAllWebContents().find(({ page }) => page.targetId === popup.openerId)
      void opener?.answerPopup(popup)
      return opener !== undefined
    }),
    followChromiumDownloads(Session.defaultSession, downloadFolder()),
  ]
  app.becomeReady()
  await Promise.all(prepared)
  if (process.env.DESKTOP_VIEWER !== 'off') console.log(`The window is shown at ${await openViewer()}`)
}

function debuggingPort(): number | undefined {
  if (!commandLine.hasSwitch('remote-debugging-port')) return undefined
  const value = commandLine.getSwitchValue('remote-debugging-port')
  const port = Number(value)
  if (value && Number.isInteger(port) && port >= 0 && port < 65536) return port
  throw new Obstacle(`--remote-debugging-port needs a number from 0 to 65535, not "${value}".`)
}

function downloadFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'shell-downloads-'))
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  return folder
}
