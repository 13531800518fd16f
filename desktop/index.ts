/** Begins the stand-in: `hook.cjs` loads this when the host first asks for `electron`. */
import { dirname } from 'node:path'
import { app } from './app/app'
import { describeProcess } from './app/processFacts'
import { followTheme } from './contents/followTheme'
import * as members from './electron'
import { reportAndExit } from './obstacle'
import { guarded } from './shellObject'
import { start } from './start'
import { installMenuRoles } from './system/menuRoles'
import { answerTests } from './testChannel'
import { showUncaughtErrors } from './uncaughtErrors'
import { openAllowedWindows } from './windows/browserWindow'
import { keepWindowsOnScreen } from './windows/fitToScreen'
import { followHtmlFullScreen } from './windows/htmlFullScreen'

const MILLISECONDS_TO_QUIT = 4000

export const electron = guarded('electron', members)

describeProcess(dirname(__dirname))
showUncaughtErrors()
installMenuRoles()
openAllowedWindows()
keepWindowsOnScreen()
followHtmlFullScreen()
followTheme()

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
  process.on(signal, () => {
    // as on the real shell, whoever listens decides what becomes of it
    if (process.listenerCount(signal) > 1) return
    app.quit()
    // the host may refuse to quit, but not for good
    setTimeout(() => app.exit(0), MILLISECONDS_TO_QUIT).unref()
  })

// later, so that the host's first lines can still choose folders and switches
const started = new Promise<void>((resolve) => void setImmediate(() => resolve(start())))
started.catch(reportAndExit)
answerTests(electron, started, () => app.exit(0))
