import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { isWritableDirectory } from '../store/makeFolder'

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
