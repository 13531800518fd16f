import { appendFileSync, readdirSync, statSync, unlinkSync } from 'node:fs'
import { join } from 'node:path'
import { makeFolder } from '../store/makeFolder'

const largestSize = 20 * 1024 * 1024
const keptMilliseconds = 14 * 24 * 60 * 60 * 1000
const day = 24 * 60 * 60 * 1000

/** "2026-01": the year and the week in it, weeks beginning on Monday. */
export function weekOf(date: Date): string {
  // a week belongs to the year in which its Thursday lies
  const thursday = new Date(date.getFullYear(), date.getMonth(), date.getDate() + 4 - (date.getDay() || 7))
  const firstOfYear = new Date(thursday.getFullYear(), 0, 1)
  const week = 1 + Math.floor(Math.round((thursday.getTime() - firstOfYear.getTime()) / day) / 7)
  return `${thursday.getFullYear()}-${String(week).padStart(2, '0')}`
}

/**
 * A log that begins a new file each week and whenever one is full. Lines are written at once, so that the last ones
 * before a crash are there.
 */
export class LogFile {
  private week = ''
  private file = ''
  private size = 0

  constructor(
    private readonly folder: string,
    private readonly name: string,
  ) {}

  /** Never throws: a line that can't be written is lost. */
  write(line: string): void {
    try {
      const week = weekOf(new Date())
      if (week !== this.week || this.size >= largestSize) this.open(week)
      appendFileSync(this.file, line)
      this.size += Buffer.byteLength(line)
    } catch {
      // there is no better place to report this to
    }
  }

  /** Continues this week's last file, or begins the next one when that is full. */
  private open(week: string): void {
    makeFolder(this.folder)
    this.removeOld()
    for (let part = 0; ; part++) {
      const file = join(this.folder, `${this.name}-${week}${part === 0 ? '' : `.${part}`}.log`)
      const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0
      if (size >= largestSize) continue
      this.week = week
      this.file = file
      this.size = size
      return
    }
  }

  private removeOld(): void {
    const own = new RegExp(`^${this.name}-\\d{4}-\\d\\d(\\.\\d+)?\\.log$`)
    for (const entry of readdirSync(this.folder).filter((found) => own.test(found))) {
      const file = join(this.folder, entry)
      try {
        if (Date.now() - statSync(file).mtimeMs > keptMilliseconds) unlinkSync(file)
      } catch {
        // somebody reads it: the next start tries again
      }
    }
  }
}
