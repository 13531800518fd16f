/*
 * Words the time, size and name of a reading for its row; times are read and shown in the local
 * time zone.
 */
import type { ReadingRecord } from '../../../shared/service/space'
import { sizeInWords } from '../../shell/utilities/fileSize'

const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** "今天09:05", on other days "03月08日 09:05". What is no time stays as it is. */
export function formatReaderDate(time: string): string {
  const date = new Date(time)
  // An unreadable time gives an invalid Date instead of an exception, so it has to be asked for.
  if (Number.isNaN(date.getTime())) {
    console.warn('日期格式转换错误:', time)
    return time
  }
  // Compares calendar days, not 24 hours: at 00:10, a reading of 23:50 already gets its date.
  const isToday = date.toDateString() === new Date().toDateString()
  const day = isToday ? '今天' : `${twoDigits(date.getMonth() + 1)}月${twoDigits(date.getDate())}日 `
  return `${day}${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
}

/** "12.50KB" and "3.20MB". */
export const formatReaderFileSize = (bytes: number): string =>
  sizeInWords(bytes, { digits: 2, gap: '', least: 'KB', most: 'MB' })

/**
 * Without file names this is an empty string.
 */
export const readingName = ({ fileNames }: ReadingRecord): string => fileNames.join('、')
