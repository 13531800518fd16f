import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'

export function isWritableDirectory(directory: string): boolean {
  try {
    mkdirSync(directory, { recursive: true })
    const probe = join(directory, '.write-test')
    writeFileSync(probe, '权限测试')
    rmSync(probe)
    return true
  } catch {
    return false
  }
}

/** The first writable folder for the logs, if any. Where `dataFolder` is given, only it is asked. */
export function resolveLogDirectory(system: string, dataFolder?: string): string | undefined {
  const home = system === 'darwin' ? 'Library/Application Support' : 'AppData/Roaming'
  try {
    const candidates = dataFolder
      ? [join(dataFolder, 'logs')]
      : [
          join(homedir(), home, 'brantic_ondrel_client/daily_logs'),
          join(tmpdir(), 'brantic_ondrel_client/daily_logs'),
          join(process.cwd(), 'daily_logs'),
        ]
    return candidates.find(isWritableDirectory)
  } catch {
    return undefined // the working folder is gone
  }
}
