/*
 * Carries one download from its start to its "done" event, in one of two ways: receive() pulls the
 * pieces of a source into a file, and takeFile() moves a file that is already written. The state
 * leaves "progressing" once and never returns to it, so a cancel outlasts whatever reading or
 * moving would report later. Pausing, resuming and cancelling only set fields and wake the reading
 * loop, which looks at them before each read. A path has to be chosen before writing begins, or
 * the default is taken.
 */
import { copyFileSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { SaveDialogOptions } from 'electron'
import { shellEvent, ShellObject } from '../shellObject'

type State = 'progressing' | 'completed' | 'cancelled' | 'interrupted'

export interface DownloadDetails {
  /** The addresses through which it came, its own the last. */
  chain: string[]
  filename: string
  mimeType: string
  /** Zero when the server didn't say. */
  totalBytes: number
  lastModified: string
  etag: string
  contentDisposition: string
}

export interface DownloadSource {
  /** The next piece, or null at the end. Not reading holds the server back. */
  read: () => Promise<Buffer | null>
  close: () => Promise<void>
}

const MILLISECONDS_BETWEEN_UPDATES = 100

export class DownloadItem extends ShellObject {
  savePath = ''
  private state: State = 'progressing'
  private received = 0
  private paused = false
  /**
   * Ends the wait in whilePaused(). Calling it once more afterwards does nothing, since a promise
   * resolves only once.
   */
  private continueReading: (() => void) | undefined
  private readonly startTime = Date.now() / 1000
  private endTime = 0
  private saveDialogOptions: SaveDialogOptions = {}

  constructor(
    private readonly details: DownloadDetails,
    private readonly defaultPath: string,
    private readonly initiatorOrigin: string,
  ) {
    super()
  }

  getURL = (): string => this.details.chain.at(-1)!
  getURLChain = (): string[] => [...this.details.chain]
  getInitiatorOrigin = (): string => this.initiatorOrigin
  getFilename = (): string => this.details.filename
  getMimeType = (): string => this.details.mimeType
  getTotalBytes = (): number => this.details.totalBytes
  getLastModifiedTime = (): string => this.details.lastModified
  getETag = (): string => this.details.etag
  getContentDisposition = (): string => this.details.contentDisposition
  getReceivedBytes = (): number => this.received
  /**
   * 50 of 200 bytes give 25; an unknown size gives -1.
   */
  getPercentComplete = (): number =>
    this.details.totalBytes ? Math.floor((this.received / this.details.totalBytes) * 100) : -1
  /**
   * The average since the start, not the speed of the moment. "|| 1" avoids a division by zero
   * when no time has passed yet.
   */
  getCurrentBytesPerSecond = (): number => Math.round(this.received / (Date.now() / 1000 - this.startTime || 1))
  getStartTime = (): number => this.startTime
  getEndTime = (): number => this.endTime
  getState = (): State => this.state
  getSavePath = (): string => this.savePath
  getSaveDialogOptions = (): SaveDialogOptions => this.saveDialogOptions
  hasUserGesture = (): boolean => true
  isPaused = (): boolean => this.paused
  canResume = (): boolean => this.paused && this.state === 'progressing'

  setSavePath(path: string): void {
    this.savePath = path
  }

  setSaveDialogOptions(options: SaveDialogOptions): void {
    this.saveDialogOptions = options
  }

  pause(): void {
    this.paused = true
  }

  resume(): void {
    this.paused = false
    this.continueReading?.()
  }

  /**
   * Deletes nothing itself: a paused loop wakes, its next read gives null, and receive() removes
   * the partial file once that is closed.
   */
  cancel(): void {
    if (this.state !== 'progressing') return
    this.state = 'cancelled'
    this.continueReading?.()
  }

  /** Writes what the source gives, until its end. */
  async receive(source: DownloadSource): Promise<void> {
    // A listener may have cancelled before the first read. Then no file is opened, but the source
    // is still closed and "done" still comes.
    if (this.state === 'progressing') await this.write(source)
    await source.close()
    if (this.state === 'cancelled' && this.savePath) rmSync(this.savePath, { force: true })
    this.finish()
  }

  /** Takes the file of a download that Chromium wrote itself. As in the real shell, no pause holds back what has arrived. */
  takeFile(file: string, totalBytes: number, complete: boolean): void {
    this.details.totalBytes = totalBytes
    this.received = totalBytes
    // A cancel made while Chromium was writing stands, and the file is thrown away even if it is
    // complete.
    if (this.state === 'progressing') this.state = complete ? 'completed' : 'interrupted'
    if (this.state === 'completed') moveFile(file, this.target())
    else rmSync(file, { force: true })
    this.finish()
  }

  /**
   * Failures of the source or the disk end here as "interrupted", so that receive() goes on to
   * close the source. 80 of 100 announced bytes are "interrupted" too, while an unknown size,
   * being zero, ends as "completed".
   */
  private async write(source: DownloadSource): Promise<void> {
    try {
      const file = await open(this.target(), 'w')
      try {
        await this.copy(source, (piece) => file.writeFile(piece))
      } finally {
        await file.close()
      }
      // fewer bytes than announced: the connection was lost
      if (this.state === 'progressing')
        this.state = this.received < this.details.totalBytes ? 'interrupted' : 'completed'
    } catch (error) {
      console.warn(`The download of ${this.getURL()} was interrupted: ${String(error)}`)
      if (this.state === 'progressing') this.state = 'interrupted'
    }
  }

  private async copy(source: DownloadSource, write: (piece: Buffer) => Promise<void>): Promise<void> {
    // Zero lets the first piece report at once; later ones wait until 100 milliseconds have passed
    // since the last report.
    let updated = 0
    for (let piece = await this.next(source); piece; piece = await this.next(source)) {
      await write(piece)
      this.received += piece.length
      if (Date.now() - updated < MILLISECONDS_BETWEEN_UPDATES) continue
      updated = Date.now()
      this.emit('updated', shellEvent(), 'progressing')
    }
  }

  private async next(source: DownloadSource): Promise<Buffer | null> {
    // A pause takes hold between two reads, so a piece already asked for is still written. The
    // state is checked after the wait because a cancel ends it as well.
    await this.whilePaused()
    return this.state === 'progressing' ? source.read() : null
  }

  private async whilePaused(): Promise<void> {
    // A loop, since pause() may be called again after resume() before this code runs on.
    while (this.paused && this.state === 'progressing') {
      this.emit('updated', shellEvent(), 'progressing')
      await new Promise<void>((resolve) => {
        this.continueReading = resolve
      })
    }
  }

  private target(): string {
    // The default is kept in savePath, where receive() later finds what a cancel has to delete.
    this.savePath ||= this.defaultPath
    mkdirSync(dirname(this.savePath), { recursive: true })
    return this.savePath
  }

  private finish(): void {
    this.endTime = Date.now() / 1000
    this.emit('done', shellEvent(), this.state)
  }
}

function moveFile(from: string, to: string): void {
  try {
    renameSync(from, to)
  } catch {
    // another file system
    copyFileSync(from, to)
    rmSync(from, { force: true })
  }
}
