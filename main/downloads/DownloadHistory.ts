import { access } from 'node:fs/promises'
import type { DownloadRecord } from '../../shared/channels/downloads'
import type { JsonStore } from '../store/jsonStore'
import { soundRecords } from '../../shared/soundRecords'

const LIMIT = 1000
const KEY = 'history'
const RUNNING = 'running'

/** `part` is where the beginning of the file lies. */
export type RunningDownload = DownloadRecord & { part: string }

const SOUND = {
  id: 'string',
  filename: 'string',
  savePath: 'string',
  startTime: 'number',
  totalBytes: 'number',
} as const

/** The downloads that have ended, the newest first. Kept between starts. */
export class DownloadHistory {
  constructor(private readonly store: Pick<JsonStore, 'get' | 'set'>) {}

  list(): DownloadRecord[] {
    return soundRecords<DownloadRecord>(this.store.get(KEY), SOUND)
  }

  add(record: DownloadRecord): void {
    this.store.set(KEY, [record, ...this.list()].slice(0, LIMIT))
  }

  /** So that the next start finds those under way, when this one is ended without a word. */
  noteRunning(downloads: RunningDownload[]): void {
    this.store.set(RUNNING, downloads)
  }

  /** Lists as broken off what an earlier start has left under way; answers what of it lies on the disk. */
  takeRest(): string[] {
    const rest = soundRecords<RunningDownload>(this.store.get(RUNNING), { ...SOUND, part: 'string' })
    if (rest.length === 0) return []
    const ended = new Set(this.list().map(({ id }) => id))
    for (const { part: _part, ...record } of rest)
      if (!ended.has(record.id)) this.add({ ...record, state: 'interrupted', finishTime: Date.now() })
    this.noteRunning([])
    return rest.map(({ part }) => part)
  }

  delete(id: string): void {
    this.store.set(
      KEY,
      this.list().filter((record) => record.id !== id),
    )
  }

  clear(): void {
    this.store.set(KEY, [])
  }

  /** Notes which files are gone, or back; answers whether that is news. */
  async checkFiles(ids?: string[]): Promise<boolean> {
    const wanted = this.list().filter(({ id, state }) => state === 'completed' && (!ids || ids.includes(id)))
    const gone = new Map(
      await Promise.all(wanted.map(async ({ id, savePath }) => [id, !(await exists(savePath))] as const)),
    )
    let isNews = false
    const records = this.list().map((record) => {
      const fileDeleted = gone.get(record.id) ?? Boolean(record.fileDeleted)
      if (fileDeleted === Boolean(record.fileDeleted)) return record
      isNews = true
      return { ...record, fileDeleted }
    })
    if (isNews) this.store.set(KEY, records)
    return isNews
  }
}

export const exists = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  )
