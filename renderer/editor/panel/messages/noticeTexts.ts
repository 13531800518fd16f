/*
 * Turns the raw values of a notice into words: its age, the names of its metadata and their
 * values. Known names come from a table, others are made readable from the key itself.
 */
import { sizeInWords } from '../../../shell/utilities/fileSize'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

export function formatRelativeTime(time: Date, now = Date.now()): string {
  const passed = now - time.getTime()
  // Times slightly ahead of this clock give a negative difference and land here too.
  if (passed < MINUTE) return '刚刚'
  if (passed < HOUR) return `${Math.floor(passed / MINUTE)}分钟前`
  const clock = { hour: '2-digit', minute: '2-digit' } as const
  // Within 24 hours the clock time stands alone, even across midnight; older ones get the date as
  // well.
  return passed < 24 * HOUR
    ? time.toLocaleTimeString('zh-CN', clock)
    : time.toLocaleString('zh-CN', { month: 'short', day: 'numeric', ...clock })
}

const LABELS: Record<string, string> = {
  user_id: '用户ID',
  session_id: '会话ID',
  chat_id: '对话ID',
  duration: '持续时间',
  bytes_transferred: '传输字节',
  error_code: '错误代码',
  ip_address: 'IP地址',
  user_agent: '浏览器',
  version: '版本',
  build: '构建版本',
}

/** "last_seen" gives "Last Seen". */
export const formatMetadataLabel = (key: string): string =>
  LABELS[key] ?? key.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase())

/** Large numbers are sizes. */
export function formatMetadataValue(value: unknown): string {
  if (typeof value === 'boolean') return value ? '是' : '否'
  // 1024 itself stays a number, while 1536 becomes "1.5 KB".
  if (typeof value === 'number' && value > 1_024) return sizeInWords(value, { most: 'GB' })
  if (value instanceof Date) return value.toLocaleString('zh-CN')
  return typeof value === 'string' ? value : JSON.stringify(value)
}
