/**
 * npm start: prepares what is missing and opens the application, on the real desktop shell where its program can be had,
 * else on the stand-in. Switches after "--" go to the application.
 */
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { dataFolder } from './dataFolder.mjs'
import { explainFailure, findShell, hasFailedToStart, runShell } from './desktopShell.mjs'
import { startService } from './localService.mjs'
import { build, dist, installChromium, installFonts, installPackages, runCommand } from './prepare.mjs'

/** Answers its address. */
async function startLocalService() {
  const { address, service } = await startService(join(dataFolder(process.argv), 'local-service'))
  service.on('exit', (code, signal) => {
    // ended from outside, as the application is then, too
    const isWanted = code === 0 || ['SIGINT', 'SIGTERM', 'SIGHUP'].includes(signal)
    if (!isWanted) console.error(`The local service has ended (${signal ?? code}): please start again.`)
  })
  return address
}

const require = createRequire(import.meta.url)
const early = join(dist, 'desktop/early.cjs')
/** Tells `start.cjs` which Chromium to begin with next time. */
const note = join(dist, '.chromium')

/** Chromium comes up while the rest is prepared. The very first start has nothing to begin it with. */
function beginStandIn() {
  process.env.CHROMIUM = installChromium()
  process.argv[1] = join(dist, 'main/index.cjs')
  if (existsSync(early)) require(early).startEarly()
}

/** After a new build, with new fonts, or for the real shell: what began is not what is wanted. */
function forgetEarlyStart() {
  require.cache[early]?.exports.endEarly()
  delete require.cache[early]
}

/** This process becomes the host: one more would cost the start a tenth of a second. */
function runOnStandIn() {
  writeFileSync(note, process.env.CHROMIUM)
  require(join(dist, 'desktop/hook.cjs'))
  require(process.argv[1])
}

await runCommand(async () => {
  installPackages()
  if (installFonts()) forgetEarlyStart()
  // set in terminals inside some editors; the shell would be plain Node.js
  delete process.env.ELECTRON_RUN_AS_NODE
  const shell = findShell()
  if (shell) {
    rmSync(note, { force: true })
    forgetEarlyStart()
  } else beginStandIn()
  if (build()) forgetEarlyStart()
  // The client types that the service knows are those of Windows and macOS.
  if (process.platform === 'linux') process.env.ONDREL_PLATFORM ??= 'win32'
  if (!process.env.ONDREL_SERVICE && !['production', 'pre'].includes(process.env.ONDREL_ENVIRONMENT))
    process.env.ONDREL_SERVICE = await startLocalService()

  if (shell) {
    const end = await runShell(shell, process.argv.slice(2))
    if (!hasFailedToStart(end)) process.exit(end.code ?? (end.isWanted ? 0 : 1))
    console.log(explainFailure(shell, end.reason))
    beginStandIn()
  }
  runOnStandIn()
})
