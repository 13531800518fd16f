import { appendFileSync, readdirSync, statSync, unlinkSync } from 'node:fs'
import { join } from 'node:path'
import { makeFolder } from '../store/makeFolder'

const largestSize = 20 * 1024 * 1024
/** Files of one log: what a site can make the application write must not fill the disk. */
const mostParts = 4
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

interface LogPart {
  file: string
  week: string
  number: number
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
    const last = this.removeOld().findLast((part) => part.week === week)
    const size = last ? statSync(join(this.folder, last.file)).size : 0
    const isFull = size >= largestSize
    const number = (last?.number ?? 0) + (isFull ? 1 : 0)
    this.week = week
    this.file = join(this.folder, `${this.name}-${week}${number === 0 ? '' : `.${number}`}.log`)
    this.size = isFull ? 0 : size
  }

  /** Answers what stays, the oldest first. */
  private removeOld(): LogPart[] {
    const own = new RegExp(`^${this.name}-(\\d{4}-\\d\\d)(?:\\.(\\d+))?\\.log$`)
    const parts = readdirSync(this.folder)
      .flatMap((file) => {
        const [, week, number = 0] = own.exec(file) ?? []
        return week ? { file, week, number: Number(number) } : []
      })
      .sort((one, other) => one.week.localeCompare(other.week) || one.number - other.number)
    return parts.filter(({ file }, index) => {
      const path = join(this.folder, file)
      try {
        const isOld = parts.length - index >= mostParts || Date.now() - statSync(path).mtimeMs > keptMilliseconds
        if (isOld) unlinkSync(path)
        return !isOld
      } catch {
        return true // somebody reads it: the next start tries again
      }
    })
  }
}
