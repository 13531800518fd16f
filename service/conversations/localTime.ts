/** "YYYY-MM-DD HH:MM:SS" */
export function asLocalTime(time: number): string {
  const date = new Date(time)
  const two = (value: number) => String(value).padStart(2, '0')
  // Months count from 0, so 1 is added: a date in March gives `03`, not `02`.
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-')
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`
}
