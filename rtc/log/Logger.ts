import type { AppConfigAnswer, LogUploadBatch } from '../types/protocol'
import { errorText } from '../errors'
import { BURIED_EVENT_CODES } from './eventCodes'

const LogLevel = { TRACE: 0, DEBUG: 1, INFO: 2, WARN: 3, ERROR: 4, NONE: 5 } as const
const CONSOLE = { 1: 'debug', 2: 'info', 3: 'warn', 4: 'error' } as const
type Level = keyof typeof CONSOLE

const BATCH_SIZE = 10
const UPLOAD_PERIOD = 10_000
/** Failed uploads, in all, after which waiting entries are given up. */
const MAX_FAILURES = 30

/** Entries that nobody takes: the oldest ones go. */
const MAX_WAITING = 1_000

function keep<Entry>(list: Entry[], entry: Entry) {
  list.push(entry)
  if (list.length > MAX_WAITING) list.shift()
}

export interface LogEntry {
  /** Local time in milliseconds; the times of events are the server's. */
  t: number
  lv: number
  mdu: 'TELVO'
  msg: string
}

export interface BuriedEvent {
  /** One of `BURIED_EVENT_CODES`. */
  c: number
  v?: string | number
  t?: number
}

export interface RtcAppConfig extends AppConfigAnswer {
  /** Local clock minus server clock, in milliseconds. */
  timeDiff: number
  enableLog: boolean
  enableEvent: boolean
}

/** Where collected entries go; the request's address and headers are the uploader's matter. */
export interface LogUploader {
  appKey?: string
  upload(batch: LogUploadBatch): Promise<unknown>
}

const asText = (value: unknown) => (value instanceof Error ? errorText(value) : String(value))

/**
 * The library's one diagnostic channel: writes to the console, and collects lines, counted events and media statistics
 * for the log server. Whoever calls it keeps signatures and private keys out of what it says.
 */
export class Logger {
  readonly LogLevel = LogLevel
  private level: number = LogLevel.INFO
  private uploadLog = true
  private logList: LogEntry[] = []
  private eventLists: { point: BuriedEvent[]; media: object[] } = { point: [], media: [] }
  private logTimer = 0
  private eventTimer = 0
  private roomId?: string
  private roomUniqueId?: string
  private userId?: string
  private serverUrl = ''
  private appConfig: RtcAppConfig | null = null
  private logFailures = 0
  private eventFailures = 0

  /** Of the client that was made last. */
  uploader?: LogUploader

  constructor() {
    this.enableUploadLog()
    globalThis.addEventListener?.('beforeunload', () => this.beforeUnload())
  }

  setLogLevel(level: number) {
    this.level = level
    const name = Object.entries(LogLevel).find(([, value]) => value === level)?.[0]
    this.buriedLog({ c: BURIED_EVENT_CODES.SET_LOG_LEVEL, v: name })
  }

  getLogLevel() {
    return this.level
  }

  setUserId(userId: string) {
    this.userId = userId
  }

  setRoomId(roomId: string) {
    this.roomId = roomId
  }

  setRoomUniqueId(roomUniqueId: string) {
    this.roomUniqueId = roomUniqueId
  }

  /** An empty address ends the uploads, after what was collected has gone out. */
  setServerUrl(serverUrl: string | null) {
    if (!serverUrl) this.upload(this.takeLines())
    this.serverUrl = serverUrl ?? ''
  }

  setAppConfig(config: RtcAppConfig | null) {
    this.appConfig = config
    if (config?.enableLog) this.enableUploadLog()
    else this.disableUploadLog()
    if (config?.enableEvent) this.enableUploadBuriedLogs()
    else this.disableUploadBuriedLogs()
  }

  debug(message: string, ...details: unknown[]) {
    if (this.level <= LogLevel.DEBUG) this.write(LogLevel.DEBUG, message, details)
  }

  info(message: string, ...details: unknown[]) {
    this.write(LogLevel.INFO, message, details)
  }

  warn(message: string, ...details: unknown[]) {
    this.write(LogLevel.WARN, message, details)
  }

  error(message: string, ...details: unknown[]) {
    this.write(LogLevel.ERROR, message, details)
  }

  private write(level: Level, message: string, details: unknown[]) {
    this.collect(level, message, ...details)
    if (this.level > level) return
    const method = CONSOLE[level]
    const name = method[0]!.toUpperCase() + method.slice(1)
    console[method](`TELVO <${name}> ${this.userMark()}`, message, ...details)
  }

  private userMark() {
    return this.userId ? `[${this.userId}]` : ''
  }

  collect(level: number, message: string, ...details: unknown[]) {
    if (!this.uploadLog) return
    const msg = `TELVO ${this.userMark()} ${message} ${details.map(asText).join(' ')}\r\n`
    keep(this.logList, { t: Date.now(), lv: level, mdu: 'TELVO', msg })
    if (this.roomId && this.logList.length >= BATCH_SIZE) this.upload(this.takeLines())
  }

  private takeLines() {
    return this.logList.splice(0)
  }

  upload(list: LogEntry[]) {
    if (!this.serverUrl || !this.uploader || list.length === 0) return
    this.uploader.upload({ ...this.batch('normal', list), rid: this.roomId }).catch(() => {
      this.logFailures += 1
      if (this.logFailures <= MAX_FAILURES) {
        this.logList.unshift(...list)
        return
      }
      this.logList = []
      this.logFailures = 0
      this.info(`SDK has tried reupload log ${MAX_FAILURES} times, but all failed, and old log cleared`)
    })
  }

  private batch(type: LogUploadBatch['type'], list: unknown[]): LogUploadBatch {
    return { type, app: this.uploader?.appKey, uid: this.userId, pf: 'web', list }
  }

  enableUploadLog() {
    if (this.logTimer) return
    this.uploadLog = true
    this.logTimer = Number(
      setInterval(() => {
        if (this.roomId) this.upload(this.takeLines())
      }, UPLOAD_PERIOD),
    )
    this.buriedLog({ c: BURIED_EVENT_CODES.ENABLE_UPLOAD_LOG })
  }

  disableUploadLog() {
    this.uploadLog = false
    clearInterval(this.logTimer)
    this.logTimer = 0
    this.buriedLog({ c: BURIED_EVENT_CODES.DISABLE_UPLOAD_LOG })
  }

  /** Counts a use or a failure; `force` sends it at once where uploading is possible. */
  buriedLog(event: BuriedEvent, force = false) {
    if (this.appConfig?.enableEvent === false) return
    if (event.c === BURIED_EVENT_CODES.JOIN_SUCCESS)
      // they were recorded before the server's clock was known
      for (const earlier of this.eventLists.point) earlier.t = this.adjustServerTime(earlier.t ?? Date.now())
    this.record('point', event, force)
  }

  mediaLog(entry: object, force = false) {
    if (this.appConfig?.enableEvent === false) return
    this.record('media', entry, force)
  }

  private record(type: 'point' | 'media', entry: object, force: boolean) {
    const list: object[] = this.eventLists[type]
    keep(list, { ...entry, t: this.adjustServerTime(Date.now()) })
    if (this.appConfig?.enableEvent && this.roomUniqueId && (force || list.length >= BATCH_SIZE))
      this.uploadBuriedLogs(list.splice(0), type)
  }

  uploadBuriedLogs(list: object[], type: 'point' | 'media') {
    if (!this.serverUrl || !this.uploader || this.appConfig?.enableEvent === false || list.length === 0) return
    this.uploader.upload({ ...this.batch(type, list), ruid: this.roomUniqueId }).catch(() => {
      const waiting: object[] = this.eventLists[type]
      this.eventFailures += 1
      if (this.eventFailures <= MAX_FAILURES) {
        waiting.unshift(...list)
        return
      }
      waiting.length = 0
      this.eventFailures = 0
      this.info(`SDK has tried reupload buried log ${MAX_FAILURES} times, but all failed, and old log cleared`)
    })
  }

  private flushEvents() {
    this.uploadBuriedLogs(this.eventLists.point.splice(0), 'point')
    this.uploadBuriedLogs(this.eventLists.media.splice(0), 'media')
  }

  enableUploadBuriedLogs() {
    if (!this.eventTimer) this.eventTimer = Number(setInterval(() => this.flushEvents(), UPLOAD_PERIOD))
  }

  disableUploadBuriedLogs() {
    clearInterval(this.eventTimer)
    this.eventTimer = 0
  }

  beforeUnload() {
    this.upload(this.takeLines())
    this.flushEvents()
    this.disableUploadLog()
    this.disableUploadBuriedLogs()
  }

  adjustServerTime(time: number) {
    return time - (this.appConfig?.timeDiff ?? 0)
  }

  /** Reports a failure: counted in any case, written when there is a text. */
  onError(event: BuriedEvent, message?: string, force = false) {
    this.buriedLog(event, force)
    if (message) this.error(message)
  }
}

/** Reports a failure by its error code, as nearly every one is. */
export const reportError = (logger: Logger, code: number, message?: string, force = false) =>
  logger.onError({ c: BURIED_EVENT_CODES.TOP_ERROR, v: code }, message, force)
