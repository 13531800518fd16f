/**
 * The host's log. It never throws and never ends the process; before `startLogging`, and without a writable folder,
 * nothing reaches a file.
 */
import { join } from 'node:path'
import { inspect } from 'node:util'
import { LogFile } from './logFile'
import { withoutSecrets } from './withoutSecrets'

type Level = 'info' | 'warn' | 'error'
type Logger = Record<Level, (message: string, ...details: unknown[]) => void>

/** Each file takes its own level and the graver ones. */
let files: Record<Level, LogFile> | undefined
let authFile: LogFile | undefined
let echo = true

function timestamp(date: Date): string {
  const month = date.toLocaleString('en-US', { month: 'short' })
  const [day, ...time] = [date.getDate(), date.getHours(), date.getMinutes(), date.getSeconds()].map((part) =>
    String(part).padStart(2, '0'),
  )
  return `${month}-${day}-${date.getFullYear()} ${time.join(':')}`
}

function formatLine(level: Level, date: Date, message: string, details: unknown[]): string {
  const words = [message, ...details.map((detail) => (typeof detail === 'string' ? detail : inspect(detail)))]
  return `${level}: ${timestamp(date)}: \t${withoutSecrets(words.join(' '))}\n`
}

function write(level: Level, message: string, details: unknown[]): void {
  const line = formatLine(level, new Date(), message, details)
  files?.info.write(line)
  if (level !== 'info') files?.warn.write(line)
  if (level === 'error') files?.error.write(line)
  if (echo && (level === 'error' || (level === 'warn' && !files))) console.error(line.trimEnd())
}

export const logger: Logger = {
  info: (message, ...details) => write('info', message, details),
  warn: (message, ...details) => write('warn', message, details),
  error: (message, ...details) => write('error', message, details),
}

/** Opens the files and takes what nobody caught. `echoed`: errors also appear on the terminal, and warnings when there is no file. */
export function startLogging(directory: string | undefined, echoed: boolean): void {
  echo = echoed
  if (directory) {
    const open = (name: string): LogFile => new LogFile(join(directory, 'logs'), name)
    files = { info: open('info'), warn: open('warn'), error: open('error') }
    authFile = open('authLog')
  }
  // the terminal may close before the application does; reporting that to it would go on for ever
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
  const takeFailure = (kind: string) => (failure: unknown) => {
    logger.error(kind, failure)
    authFile?.write(formatLine('error', new Date(), kind, [failure]))
  }
  process.on('uncaughtException', takeFailure('[进程] 未捕获的异常:'))
  process.on('unhandledRejection', takeFailure('[进程] 未处理的 Promise 拒绝:'))
}
