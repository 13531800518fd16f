/**
 * npm start: prepares what is missing and opens the application, on the real desktop shell where its program can be had,
 * else on the stand-in. Switches after "--" go to the application.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { dataFolder } from './dataFolder.mjs'
import { explainFailure, findShell, hasFailedToStart, runShell } from './desktopShell.mjs'
import { build, dist, installChineseFont, installChromium, installPackages, runCommand } from './prepare.mjs'

/** The one that it had last, since much that is kept names it; another where that is taken. */
async function openPort(folder) {
  const file = join(folder, 'port')
  const wanted = existsSync(file) ? Number(readFileSync(file, 'utf8')) : 0
  try {
    return await listen(wanted)
  } catch {
    return listen(0)
  }
}

async function listen(number) {
  const port = createServer().listen(number, '127.0.0.1')
  await once(port, 'listening')
  return port
}

/**
 * Starts the local service and answers its address. The service takes over a port that is open already, so that nobody
 * has to wait for it; it ends with this process.
 */
async function startService() {
  const folder = join(dataFolder(process.argv), 'local-service')
  const port = await openPort(folder)
  const address = `http://127.0.0.1:${port.address().port}`
  const service = fork(join(dist, 'service/index.cjs'), [`--folder=${folder}`], {
    execArgv: [],
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  })
  // closed here before anybody calls, or this process would take the call
  await new Promise((resolve) => service.send('port', port, () => port.close(resolve)))
  service.on('exit', (code, signal) => {
    // with 0 it was ended from outside, as the application is then, too
    if (code !== 0) console.error(`The local service has ended (${signal ?? code}): please start again.`)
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

/** After a new build, or for the real shell: what began is not what is wanted. */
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
  installChineseFont()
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
    process.env.ONDREL_SERVICE = await startService()

  if (shell) {
    const end = await runShell(shell, process.argv.slice(2))
    if (!hasFailedToStart(end)) process.exit(end.code ?? (end.isWanted ? 0 : 1))
    console.log(explainFailure(shell, end.reason))
    beginStandIn()
  }
  runOnStandIn()
})
