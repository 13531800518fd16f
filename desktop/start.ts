/*
 * Brings up Chromium and what depends on it, in an order that lets the host work early. The data
 * folder is checked first, then Chromium, the watch for new targets and the downloads are set
 * going, and the app is declared ready before any of them is awaited. The viewer opens only when
 * all have succeeded.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app } from './app/app'
import { browser } from './chromium/browser'
import { chromiumOptions } from './chromium/options'
import { watchTargets } from './contents/targets'
import { WebContents } from './contents/webContents'
import { Obstacle, reportAndExit } from './obstacle'
import { followChromiumDownloads } from './session/downloads'
import { Session } from './session/session'
import { hasViewer, tellAddress } from './viewer/place'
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
      // `force` passes over a missing file, but other errors still throw, and one thrown in
      // `finally` would replace the Obstacle.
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
  const chromium = browser.start(chromiumOptions(folder, app.userAgentFallback), () =>
    reportAndExit(new Obstacle('Chromium ended unexpectedly, and the application with it.')),
  )
  // All three run side by side from here; a failure of any rejects `start` at the `Promise.all`.
  const prepared = [
    chromium,
    watchTargets((popup) => {
      // The result says whether an opener was found; its answer to the popup isn't waited for.
      const opener = WebContents.getAllWebContents().find(({ page }) => page.targetId === popup.openerId)
      void opener?.answerPopup(popup)
      return opener !== undefined
    }),
    followChromiumDownloads(Session.defaultSession, downloadFolder()),
  ]
  app.becomeReady()
  await Promise.all(prepared)
  if (hasViewer()) tellAddress(await openViewer())
}

function downloadFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'shell-downloads-'))
  // Handlers of "exit" can't wait for promises, hence the synchronous removal.
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  return folder
}
