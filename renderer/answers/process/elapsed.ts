/** How long a task has taken, from what its status message knows. Milliseconds throughout. */
import { asFields } from '../../conversation'

const ELAPSED_NAMES = ['elapsedMs', 'elapsed_ms', 'durationMs', 'duration_ms', 'totalElapsedMs', 'total_elapsed_ms']

/** A time, also when it came as text; nothing for anything else. */
function timeOf(value: unknown): number | undefined {
  const isGiven = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '')
  const time = isGiven ? Number(value) : Number.NaN
  return Number.isFinite(time) && time >= 0 ? time : undefined
}

function timesOf(metadata: unknown) {
  const fields = asFields(metadata) ?? {}
  const start = timeOf(fields.startAtMs)
  const first = timeOf(fields.firstFrameAtMs)
  const last = timeOf(fields.lastFrameAtMs)
  const elapsed = ELAPSED_NAMES.map((name) => timeOf(fields[name])).find((time) => time !== undefined)
  const between = (from = Number.NaN, to = Number.NaN) => (Number.isNaN(to - from) ? undefined : Math.max(0, to - from))
  return { start, elapsed, whole: between(start, last), frames: between(first, last) }
}

/** As shown beside a task. */
export function timelineElapsedMs(metadata: unknown, active = false, now = Date.now()): number | undefined {
  const { start, elapsed, whole, frames } = timesOf(metadata)
  if (active && start !== undefined) return Math.max(0, now - start)
  return whole || (elapsed ?? frames)
}

/** As kept when a task ends. */
export function turnElapsedMs(metadata: unknown, now = Date.now(), floor = 0): number | undefined {
  const { start, elapsed, whole, frames } = timesOf(metadata)
  const sinceStart = start === undefined ? undefined : Math.max(0, now - start)
  const time = whole ?? (elapsed || (sinceStart ?? frames ?? elapsed))
  return time === undefined ? undefined : Math.max(floor, time)
}

/** "已用时 1 m 6 s", begun seconds counted whole; empty when the time is unknown. */
export function formatElapsed(milliseconds: unknown, active: boolean): string {
  const time = timeOf(milliseconds)
  if (time === undefined) return ''
  const seconds = Math.ceil(time / 1000)
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)]
  const parts = [hours > 0 && `${hours} h`, minutes > 0 && `${minutes} m`, `${seconds % 60} s`]
  return [active ? '已用时' : '共用时', ...parts.filter(Boolean)].join(' ')
}

const UNITS: Record<string, string> = { h: '小时', m: '分', s: '秒' }

export const formatElapsedChinese = (milliseconds: unknown): string =>
  formatElapsed(milliseconds, false).replaceAll(/\b[hms]\b/g, (unit) => UNITS[unit] ?? unit) || '共用时未知'
