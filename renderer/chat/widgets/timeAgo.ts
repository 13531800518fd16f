/**
 * Words a time by its distance from now: hours within a day, days within a week, then the date.
 */
const HOUR = 60 * 60_000
const DAYS_OF_WEEK = 7

const monthAndDay = new Intl.DateTimeFormat('zh-CN', { month: 'short', day: 'numeric' })

/** @param now milliseconds since 1970. Empty for what is no time. */
export function timeAgo(time: string, now: number): string {
  const then = new Date(time).getTime()
  if (Number.isNaN(then)) return ''
  const hours = Math.floor((now - then) / HOUR)
  const days = Math.floor(hours / 24)
  // A time after now gives negative hours and ends here too.
  if (hours < 1) return '刚刚'
  if (hours < 24) return `${hours}小时前`
  // Only whole days count: 73 hours are 3 days, while exactly 7 days already give the date.
  return days < DAYS_OF_WEEK ? `${days}天前` : monthAndDay.format(then)
}
