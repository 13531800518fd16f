/** Starts the built host with a service of its own, for measurements inside it. */
import { fork, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, dist, installChromium } from '../scripts/prepare.mjs'

async function startService() {
  const service = spawn(process.execPath, [join(dist, 'service/index.cjs'), '--port', '0'])
  const [greeting] = await once(service.stdout, 'data')
  return { service, origin: /http:\S+/.exec(String(greeting))[0] }
}

/** `measure` gets a function that runs another one in the host, as text; by then the start is over. */
export async function withHost(measure) {
  build()
  const { service, origin } = await startService()
  const folder = mkdtempSync(join(tmpdir(), 'bench-host-'))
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
  try {
    await inHost(async ({ webContents }) => {
      const isThere = () => webContents.getAllWebContents().some((page) => page.getURL().includes('#/desk'))
      while (!isThere()) await new Promise((resolve) => setTimeout(resolve, 100))
      await new Promise((resolve) => setTimeout(resolve, 5000)) // what the start puts off
    })
    return await measure(inHost, origin)
  } finally {
    host.kill('SIGINT')
    service.kill()
    await once(host, 'exit')
    rmSync(folder, { recursive: true, force: true })
  }
}
