import { fork } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { dist } from './prepare.mjs'

/**
 * Starts the built local service; answers its address and its process, which ends with this one. The service takes over a
 * port that is open already, so that nobody has to wait for it.
 */
export async function startService(folder, output = 'inherit') {
  const port = await openPort(folder)
  const address = `http://127.0.0.1:${port.address().port}`
  const service = fork(join(dist, 'service/index.cjs'), folder ? [`--folder=${folder}`] : [], {
    execArgv: [],
    stdio: ['ignore', output, 'inherit', 'ipc'],
  })
  // closed here before anybody calls, or this process would take the call
  await new Promise((resolve) => service.send('port', port, () => port.close(resolve)))
  return { address, service }
}

/** The port that the folder's service had last, since much that is kept names it; another where that is taken. */
async function openPort(folder = '') {
  const file = join(folder, 'port')
  const last = folder && existsSync(file) ? Number(readFileSync(file, 'utf8')) : 0
  try {
    return await listen(last)
  } catch {
    return listen(0)
  }
}

async function listen(number) {
  const port = createServer().listen(number, '127.0.0.1')
  await once(port, 'listening')
  return port
}
