import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Application } from './application'

/** What the application has written into its logs of that name. */
export function readLog({ dataFolder }: Application, name: 'info' | 'warn' | 'error'): string {
  const folder = join(dataFolder, 'logs/logs')
  return readdirSync(folder)
    .filter((file) => file.startsWith(name))
    .map((file) => readFileSync(join(folder, file), 'utf8'))
    .join('')
}
