const twoDigits = (value: number): string => String(value).padStart(2, '0')

export function isoTimeFormate(time: string | number | Date): string {
  const date = new Date(time)
  return `${date.getFullYear()}年${twoDigits(date.getMonth() + 1)}月${twoDigits(date.getDate())}日`
}
