/*
 * Turns upload times into Chinese labels and groups versions under them, by calendar day in local
 * time.
 */
import dayjs from 'dayjs'
import type { ServiceTime, VersionItem } from '../../records'

export function formatVersionDayLabel(time: ServiceTime, now = dayjs()): string {
  const day = dayjs(time)
  if (day.isSame(now, 'day')) return '今天'
  if (day.isSame(now.subtract(1, 'day'), 'day')) return '昨天'
  return day.format(day.isSame(now, 'year') ? 'M月D日' : 'YYYY年M月D日')
}

export const formatVersionTime = (time: ServiceTime): string => dayjs(time).format('M月D日 HH:mm')

/**
 * A `Map` keeps the order of insertion, so days and their items follow the order of `versions`;
 * nothing is sorted here.
 */
export function groupVersionsByDay(versions: readonly VersionItem[]): Map<string, VersionItem[]> {
  const days = new Map<string, VersionItem[]>()
  for (const version of versions) {
    const label = formatVersionDayLabel(version.uploadTime)
    days.set(label, [...(days.get(label) ?? []), version])
  }
  return days
}
