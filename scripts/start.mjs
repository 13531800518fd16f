/**
 * npm start: prepares what is missing and opens the application, on the real desktop shell where its program can be had,
 * else on the stand-in. Switches after "--" go to the application.
 */
import { spawn, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { build, dist, installChromium, installPackages, Obstacle, root, runCommand } from './prepare.mjs'

const running = new Set()

function start(command, args, options) {
  const child = spawn(command, args, { cwd: root, ...options })
  running.add(child)
  child.on('exit', () => running.delete(child))
  return child
}

function endAll() {
  for (const child of running) child.kill('SIGTERM')
}

/** Starts the local service on a free port and answers its address. */
function startService() {
  const service = start(process.execPath, [join(dist, 'service/index.mjs'), '--port', '0'], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  return new Promise((resolve, reject) => {
    service.on('exit', () => reject(new Obstacle('The local service ended before it was ready.')))
    service.stdout.on('data', (text) => {
      const [address] = /http:\/\/[\w.:]+/.exec(String(text)) ?? []
      if (address) resolve(address)
    })
  })
}

/** The real shell's program, fetched on first use; undefined where there is no screen or it can't be had. */
function findShell() {
  if (process.env.DESKTOP_SHELL === 'stand-in') return undefined
  if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) return undefined
  const require = createRequire(import.meta.url)
  const folder = dirname(require.resolve('electron/package.json'))
  if (!existsSync(join(folder, 'path.txt'))) {
    console.log('• Fetching the desktop shell …')
    spawnSync(process.execPath, [join(folder, 'install.js')], { stdio: 'ignore' })
  }
  return existsSync(join(folder, 'path.txt')) ? require('electron') : undefined
}

await runCommand(async () => {
  installPackages()
  build()
  const shell = findShell()
  const environment = { ...process.env }
  if (!shell) {
    console.log('• The desktop shell’s own program is not available here: the window opens in a browser instead.')
    environment.CHROMIUM = installChromium()
  }
  // The client types that the service knows are those of Windows and macOS.
  if (process.platform === 'linux') environment.ONDREL_PLATFORM ??= 'win32'
  if (!environment.ONDREL_SERVICE && environment.ONDREL_ENVIRONMENT !== 'production')
    environment.ONDREL_SERVICE = await startService()

  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, endAll)
  process.on('exit', endAll)
  const [command, ...host] = shell
    ? [shell, root] // by the folder, where it finds the application's name and version
    : [process.execPath, '--require', join(dist, 'desktop/hook.cjs'), join(dist, 'main/index.cjs')]
  const application = start(command, [...host, ...process.argv.slice(2)], {
    stdio: 'inherit',
    env: environment,
  })
  application.on('exit', (code) => process.exit(code ?? 0))
})
