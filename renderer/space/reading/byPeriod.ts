import type { ReadingRecord } from '../../../shared/service/space'

const DAY = 24 * 60 * 60 * 1000
/** Days before today's midnight: today, the last week, the last month, older. */
const PERIODS = [0, 7, 30, Infinity]

/** The newest period first; within one the service's order stays. */
export function byPeriod(records: readonly ReadingRecord[], now = new Date()): ReadingRecord[] {
  const midnight = new Date(now).setHours(0, 0, 0, 0)
  const periodOf = ({ updateTime }: ReadingRecord): number => {
    const age = midnight - new Date(updateTime).getTime()
    const period = PERIODS.findIndex((days) => age <= days * DAY)
    return period < 0 ? PERIODS.length : period
  }
  return records.toSorted((one, other) => periodOf(one) - periodOf(other))
}
