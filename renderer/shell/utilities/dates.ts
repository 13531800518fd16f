type Time = string | number | Date
interface Dated {
  updateTime?: Time
}

const twoDigits = (value: number): string => String(value).padStart(2, '0')

function partsOf(time: Time = '') {
  const date = new Date(time)
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()]
  return {
    year: String(year),
    month: twoDigits(month),
    day: twoDigits(day),
    dateKey: year * 10_000 + month * 100 + day,
  }
}

/** A history entry's date; the year is shown where a list comes to it first. */
export function formatDateForDisplay(time: Time, index: number, list: readonly Dated[]) {
  const parts = partsOf(time)
  // from behind: in a list by time the neighbour is mostly of the same year
  const last = list.findLastIndex(({ updateTime }, at) => at < index && partsOf(updateTime).year === parts.year)
  return { ...parts, showYear: last < 0 }
}

/** Whether a list entry begins a new day. */
export const shouldShowDate = (index: number, item: Dated, list: readonly Dated[]): boolean =>
  index === 0 || partsOf(item.updateTime).dateKey !== partsOf(list[index - 1]?.updateTime).dateKey

export function isoTimeFormate(time: Time): string {
  const { year, month, day } = partsOf(time)
  return `${year}年${month}月${day}日`
}

export function formatMilliseconds(milliseconds: number | string): { min: number; sec: number } {
  const seconds = Math.floor(Math.abs(Math.trunc(Number(milliseconds)) || 0) / 1000)
  return { min: Math.floor(seconds / 60), sec: seconds % 60 }
}
