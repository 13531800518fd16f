import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { controlOf } from '../service/control/client'

export interface LocalService {
  origin: string
  control: ReturnType<typeof controlOf>
  stop: () => void
}

/** Builds the local service and starts it on a free port, for tests that need no application. */
export async function startLocalService(): Promise<LocalService> {
  const dist = mkdtempSync(join(tmpdir(), 'service-'))
  execFileSync(process.execPath, ['scripts/build.mjs', 'service'], { env: { ...process.env, DIST: dist } })
  const service = spawn(process.execPath, [join(dist, 'service/index.cjs'), '--port', '0'])
  const [greeting] = (await once(service.stdout, 'data')) as [Buffer]
  const origin = /http:\S+/.exec(String(greeting))?.[0]
  if (!origin) throw new Error(`The local service said: ${String(greeting)}`)
  return {
    origin,
    control: controlOf(origin),
    stop() {
      service.kill()
      rmSync(dist, { recursive: true })
    },
  }
}
