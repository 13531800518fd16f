/** The real desktop shell: whether it can run here, its program, and how it ended. */
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { alone, root } from './prepare.mjs'

const require = createRequire(import.meta.url)

/** An end within this time after the start, in milliseconds, is a failure of the start. */
const START = 5000

/** Why there is no use in trying; undefined where the shell should run. */
export function obstacleToShell({ platform, isRoot, environment }) {
  if (environment.DESKTOP_SHELL === 'stand-in') return 'DESKTOP_SHELL asks for the stand-in'
  if (platform !== 'linux') return undefined
  if (!environment.DISPLAY && !environment.WAYLAND_DISPLAY) return 'There is no screen here'
  // it would only run without its sandbox, and it shows outside sites
  return isRoot ? "The desktop shell doesn't run as root" : undefined
}

/** The shell's program, fetched on first use; undefined, with a word why, where it can't be had. */
export function findShell() {
  const isRoot = process.getuid?.() === 0
  const obstacle = obstacleToShell({ platform: process.platform, isRoot, environment: process.env })
  if (obstacle) {
    console.log(`• ${obstacle}: the window opens in a browser instead.`)
    return undefined
  }
  const folder = dirname(require.resolve('electron/package.json'))
  const installed = () => (existsSync(join(folder, 'path.txt')) ? require('electron') : undefined)
  return installed() ?? alone(() => installed() ?? fetchShell(folder))
}

function fetchShell(folder) {
  console.log('• Fetching the desktop shell, once: over 100 MB …')
  const installer = ['--require', join(root, 'scripts/downloadProgress.cjs'), join(folder, 'install.js')]
  const { status, stderr } = spawnSync(process.execPath, installer, {
    stdio: ['ignore', 'inherit', 'pipe'],
    encoding: 'utf8',
  })
  if (status === 0) return require('electron')
  const [, reason = stderr.trim()] = /^\w*Error: (.*)/m.exec(stderr) ?? []
  console.log(
    `• It could not be fetched: ${reason}.\n  The window opens in a browser instead; the next start tries again.`,
  )
  return undefined
}

/** Wayland lets no program place its windows or raise them: where X11 is there, too, the small windows work by that. */
export const systemSwitches = ({ platform, env }) =>
  platform === 'linux' && env.DISPLAY && (env.WAYLAND_DISPLAY || env.XDG_SESSION_TYPE === 'wayland')
    ? ['--ozone-platform=x11']
    : []

/** Runs the application on the shell until its end. */
export function runShell(program, switches) {
  const began = Date.now()
  // by the folder, where it finds the application's name and version
  const shell = spawn(program, [root, ...systemSwitches(process), ...switches], { cwd: root, stdio: 'inherit' })
  let isWanted = false
  const end = () => {
    isWanted = true
    shell.kill('SIGTERM')
  }
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP']
  for (const signal of signals) process.on(signal, end)
  return new Promise((resolve) => {
    const finish = (code, reason) => {
      for (const signal of signals) process.off(signal, end)
      resolve({ code, reason, isWanted, lasted: Date.now() - began })
    }
    shell.on('error', (error) => finish(null, error.message))
    shell.on('exit', (code, signal) => finish(code, signal ?? `status ${code}`))
  })
}

/** An end by a signal has no code. */
export const hasFailedToStart = ({ code, isWanted = false, lasted }) => !isWanted && code !== 0 && lasted < START

/** What to tell about a failed start. */
export function explainFailure(program, reason) {
  const lines = [`• The desktop shell ended right after its start (${reason}): the window opens in a browser instead.`]
  const sandbox = join(dirname(program), 'chrome-sandbox')
  if (existsSync(sandbox) && !isSandboxReady(statSync(sandbox)))
    lines.push(
      '  This system keeps its sandbox from working. Where you may use sudo, this mends it:',
      `    sudo chown root '${sandbox}' && sudo chmod 4755 '${sandbox}'`,
    )
  return lines.join('\n')
}

/** Its program must belong to root and run with root's rights, whoever starts it. */
export const isSandboxReady = ({ uid, mode }) => uid === 0 && (mode & 0o7777) === 0o4755
