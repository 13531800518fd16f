import { readFileSync, renameSync, rmSync, watch, writeFileSync, type FSWatcher } from 'node:fs'
import { join } from 'node:path'
import { makeFolder } from '../makeFolder'
import { releaseLock, takeLock } from './ownerLock'

export interface SecondStart {
  arguments: string[]
  workingDirectory: string
  additionalData: unknown
}

const MESSAGE = /^second-start-\d+\.json$/

/**
 * One running application a data folder. A second start leaves its arguments beside the lock, where the owner finds them.
 */
export class InstanceLock {
  private watcher: FSWatcher | undefined

  constructor(
    private readonly folder: string,
    private readonly onSecondStart: (start: SecondStart) => void,
  ) {}

  private get file(): string {
    return join(this.folder, 'instance.lock')
  }

  get held(): boolean {
    return this.watcher !== undefined
  }

  /** Answers at once whether this process is the first. */
  take(additionalData: unknown): boolean {
    if (this.held) return true
    try {
      return this.takeOrTell(additionalData)
    } catch {
      return false // as in the real shell, where nobody can tell a folder that takes nothing from one in use
    }
  }

  private takeOrTell(additionalData: unknown): boolean {
    makeFolder(this.folder)
    if (!takeLock(this.file)) {
      this.tellOwner({ arguments: process.argv, workingDirectory: process.cwd(), additionalData })
      return false
    }
    this.watcher = watch(this.folder, (_change, name) => {
      if (name && MESSAGE.test(name)) this.read(join(this.folder, name))
    }).unref()
    return true
  }

  release(): void {
    if (!this.watcher) return
    this.watcher.close()
    this.watcher = undefined
    releaseLock(this.file)
  }

  private tellOwner(start: SecondStart): void {
    const file = join(this.folder, `second-start-${process.pid}.json`)
    writeFileSync(`${file}.part`, JSON.stringify(start))
    renameSync(`${file}.part`, file)
  }

  private read(file: string): void {
    let text: string
    try {
      text = readFileSync(file, 'utf8')
      rmSync(file)
    } catch {
      return // the folder reports a file more than once
    }
    this.onSecondStart(JSON.parse(text) as SecondStart)
  }
}
