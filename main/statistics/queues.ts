/** The folders in which the statistics module keeps what it hasn't sent. */
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { StatisticsModule } from './statisticsModule'

const ROOT = 'statistics-v1.1'
const CLIENTS = ['windows-8', 'macos-9', 'macos-10']

/** A folder of its own for each application id and service, so that queues never mix. */
export function queueDirectory(
  userData: string,
  client: string,
  { applicationId, endpoint }: { applicationId: string; endpoint: string },
): string {
  const scope = JSON.stringify([applicationId, new URL(endpoint).href])
  return join(userData, ROOT, client, `scope-${createHash('sha256').update(scope).digest('hex')}`)
}

export function listStatisticsDirectories(userData: string): string[] {
  const isDirectory = (path: string): boolean => statSync(path, { throwIfNoEntry: false })?.isDirectory() === true
  const root = join(userData, ROOT)
  if (!isDirectory(root)) return []
  const clients = CLIENTS.map((client) => join(root, client)).filter(isDirectory)
  const scopes = clients.flatMap((client) =>
    readdirSync(client)
      .filter((name) => /^scope-[0-9a-f]{64}$/.test(name))
      .map((name) => join(client, name)),
  )
  return [root, ...clients, ...scopes.filter(isDirectory)]
}

/** Forgets everything that waits to be sent, also what other clients of this machine left. */
export async function emptyQueues(userData: string, { openQueue }: Pick<StatisticsModule, 'openQueue'>): Promise<void> {
  const files = listStatisticsDirectories(userData).flatMap((folder) =>
    ['formal.sqlite', 'debug.sqlite'].map((name) => join(folder, name)),
  )
  for (const file of files.filter((path) => existsSync(path))) {
    const queue = await openQueue(file)
    try {
      await queue.update((state) => {
        for (const field of Object.keys(state)) delete state[field]
        state.events = []
      })
    } finally {
      await queue.close()
    }
  }
}
