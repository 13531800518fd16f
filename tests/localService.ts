import { fork, type StdioOptions } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { controlOf } from '../service/control/client'

/** The built application; DIST names another folder than `dist`. */
export const dist = join(fileURLToPath(new URL('..', import.meta.url)), process.env.DIST || 'dist')

export interface LocalService {
  origin: string
  control: ReturnType<typeof controlOf>
  /** Resolves when it has ended. */
  stop: (signal?: NodeJS.Signals) => Promise<void>
}

/**
 * Starts the built local service on a free port. It ends with this process at the latest.
 *
 * @param folder keeps what it remembers; without one it begins empty.
 */
export async function startLocalService(folder?: string): Promise<LocalService> {
  const port = createServer().listen(0, '127.0.0.1')
  await once(port, 'listening')
  const origin = `http://127.0.0.1:${(port.address() as AddressInfo).port}`
  const switches = folder ? [`--folder=${folder}`] : []
  const options = { execArgv: [], stdio: ['ignore', 'ignore', 'inherit', 'ipc'] as StdioOptions }
  const service = fork(join(dist, 'service/index.cjs'), switches, options)
  const ended = new Promise<void>((resolve) => service.once('exit', () => resolve()))
  // closed here before anybody calls, or this process would take the call
  await new Promise<void>((resolve) => service.send('port', port, () => port.close(() => resolve())))
  const stop = (signal?: NodeJS.Signals): Promise<void> => {
    service.kill(signal)
    return ended
  }
  return { origin, control: controlOf(origin), stop }
}
