import { linkSync, readFileSync, renameSync, rmSync, watch, writeFileSync, type FSWatcher } from 'node:fs'
import { join } from 'node:path'
import { makeFolder } from '../makeFolder'

export interface SecondStart {
  arguments: string[]
  workingDirectory: string
  additionalData: unknown
}

const MESSAGE = /^second-start-\d+\.json$/

/**
 * One running application a data folder. The lock is a file with the owner's process number. A second start leaves its
 * arguments beside it, where the owner finds them.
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
    if (!this.create() && !this.replaceDeadOwner()) {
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
    rmSync(this.file, { force: true })
  }

  private create(): boolean {
    // linked when it is complete, so that nobody reads half a lock
    const draft = `${this.file}.${process.pid}`
    try {
      writeFileSync(draft, identityOf(process.pid))
      linkSync(draft, this.file)
      return true
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
      throw error
    } finally {
      rmSync(draft, { force: true })
    }
  }

  private replaceDeadOwner(): boolean {
    const owner = readFileSync(this.file, 'utf8')
    if (owner !== '' && identityOf(Number.parseInt(owner)) === owner) return false
    rmSync(this.file, { force: true })
    return this.create()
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

/**
 * The process number and, where the system tells it, the time of its start: after a hard end the number may belong to
 * somebody else. Empty when there is no such process.
 */
function identityOf(processId: number): string {
  try {
    process.kill(processId, 0)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return ''
  }
  try {
    const status = readFileSync(`/proc/${processId}/stat`, 'utf8')
    return `${processId} ${status.slice(status.lastIndexOf(')')).split(' ')[20]}`
  } catch {
    return String(processId)
  }
}
