import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { startService } from '../scripts/localService.mjs'
import { controlOf } from '../service/control/client'

/** The built application; DIST names another folder than `dist`. */
export const dist = join(fileURLToPath(new URL('..', import.meta.url)), process.env.DIST || 'dist')

export interface LocalService {
  origin: string
  control: ReturnType<typeof controlOf>
  /** Resolves when it has ended. */
  stop: (signal?: NodeJS.Signals) => Promise<void>
}

/** Starts the built local service. It ends with this process at the latest; a folder keeps what it remembers. */
export async function startLocalService(folder?: string): Promise<LocalService> {
  const { address: origin, service } = await startService(folder, 'ignore')
  const ended = new Promise<void>((resolve) => service.once('exit', () => resolve()))
  const stop = (signal?: NodeJS.Signals): Promise<void> => {
    service.kill(signal)
    return ended
  }
  return { origin, control: controlOf(origin), stop }
}
