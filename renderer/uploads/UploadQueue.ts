import { createStore } from 'zustand/vanilla'
import { failureText } from '../shell/api'
import { popups } from '../shell/popups'
import type { FileTileState } from '../shell/ui/things/FileTile'
import { type FileRules, judge } from './fileRules'
import { dropKeptFile, findKeptFile, keepFile } from './keptFiles'
import { uploadTexts } from './texts'

export interface QueuedFile<Stored = string, About = unknown> {
  readonly id: string
  readonly name: string
  /** Bytes. */
  readonly size?: number
  /** Absent when it doesn't come from this machine. */
  readonly file?: File
  readonly status: 'waiting' | 'uploading' | 'ready' | 'failed'
  /** 0 to 1 where it is known. */
  readonly progress?: number
  /** What is kept of it. There while it is still "uploading": it has arrived, and the service works on it. */
  readonly stored?: Stored
  /** Why it failed, for the user. */
  readonly reason?: string
  /** What the owner of the list has to know of it. */
  readonly about?: About
}

/** A file to be put into a list. */
export type NewFile<Stored, About = unknown> = Pick<QueuedFile, 'name'> & Partial<QueuedFile<Stored, About>>

export interface UploadNews<Stored> {
  /** Aborted when the file leaves the list. */
  signal: AbortSignal
  /** @param share 0 to 1 */
  onProgress: (share: number) => void
  /** It has arrived, and the service works on it. */
  onStored: (stored: Stored) => void
}

interface UploadQueueOptions<Stored, About> {
  rules?: FileRules
  /** Resolves what is kept of the file. What it rejects with is shown as the reason: `ClientError` for own words. */
  store: (item: QueuedFile<Stored, About>, news: UploadNews<Stored>) => Promise<Stored>
  /** Files on their way at the same time; what has arrived and is worked on doesn't count. */
  atOnce?: number
  /** The list outlives its page, by `unarrived` and `bringBack`: failed files can be tried again there. */
  outlivesPage?: boolean
}

/** A file that has not arrived, as it outlives its page. */
export type Unarrived<About = unknown> = Pick<QueuedFile<never, About>, 'id' | 'name' | 'size' | 'reason' | 'about'>

/** A list of files on their way to the service, for whoever shows one: a composer, a dialog, a document. */
export class UploadQueue<Stored = string, About = unknown> {
  readonly files = createStore<readonly QueuedFile<Stored, About>[]>()(() => [])
  private readonly running = new Map<string, AbortController>()

  constructor(private readonly options: UploadQueueOptions<Stored, About>) {
    if (options.outlivesPage) this.files.subscribe(keepFailed)
  }

  /** Takes what the rules allow, and tells the user why the rest isn't. Returns what was taken. */
  add(files: readonly File[], rules: FileRules = this.options.rules ?? {}): QueuedFile<Stored, About>[] {
    return this.put(take(files, rules, this.list.length).map(newFileOf))
  }

  /** For lists of one: the new files take the place of the old, unless none of them is allowed. */
  replace(files: readonly File[], rules: FileRules = this.options.rules ?? {}): QueuedFile<Stored, About>[] {
    const taken = take(files, rules, 0)
    if (taken.length > 0) this.clear()
    return this.put(taken.map(newFileOf))
  }

  /** Adds files without judging them: what the service has already is "ready", what `store` must see to "waiting". */
  put(files: readonly NewFile<Stored, About>[]): QueuedFile<Stored, About>[] {
    const added = files.map((file) => ({ id: crypto.randomUUID(), status: 'waiting' as const, ...file }))
    this.list = [...this.list, ...added]
    this.goOn()
    return added
  }

  retry(id: string): void {
    this.change(id, (item) => (item.status === 'failed' ? { ...item, status: 'waiting', reason: undefined } : item))
    this.goOn()
  }

  /** Its upload ends. */
  remove(id: string): void {
    this.list = this.list.filter((item) => item.id !== id)
    this.end(id)
    this.goOn()
  }

  clear(): void {
    this.list = []
    for (const id of this.running.keys()) this.end(id)
  }

  /** Empties the list for a question that goes. Given back, the files stand before those that came meanwhile. */
  take(): { files: readonly QueuedFile<Stored, About>[]; giveBack: () => void } {
    const files = this.list
    this.clear()
    const giveBack = (): void => {
      const back = files.map((item) => (item.status === 'uploading' ? { ...item, status: 'waiting' as const } : item))
      this.list = [...back, ...this.list]
      this.goOn()
    }
    return { files, giveBack }
  }

  get unarrived(): Unarrived<About>[] {
    return this.list
      .filter(({ status, stored }) => status !== 'ready' && stored === undefined)
      .map(({ id, name, size, reason, about }) => ({ id, name, size, reason, about }))
  }

  /** What had not arrived when the page before this one ended. It goes again when the user wants it. */
  bringBack(files: readonly Unarrived<About>[]): void {
    for (const { id } of this.put(files.map((file) => ({ ...file, status: 'failed' as const })))) {
      void findKeptFile(id)
        .catch((error: unknown) => console.warn('The files of the former page can’t be read', error))
        .then((file) =>
          this.change(id, (item) => ({ ...item, ...(file ? { file } : { reason: uploadTexts.fileGone }) })),
        )
    }
  }

  /** For what the service tells later of a file. */
  change(id: string, change: (item: QueuedFile<Stored, About>) => QueuedFile<Stored, About>): void {
    if (this.has(id)) this.list = this.list.map((item) => (item.id === id ? change(item) : item))
  }

  get isUploading(): boolean {
    return this.list.some(({ status }) => status === 'waiting' || status === 'uploading')
  }

  /** Resolves as soon as nothing is on its way. */
  whenArrived(): Promise<void> {
    return new Promise((resolve) => {
      const judge = (): void => {
        if (this.isUploading) return
        end()
        resolve()
      }
      const end = this.files.subscribe(judge)
      judge()
    })
  }

  get stored(): Stored[] {
    return this.list.flatMap(({ status, stored }) => (status === 'ready' && stored !== undefined ? [stored] : []))
  }

  /** Why what the files belong to can't be sent yet; empty when it can. */
  refusal(): string {
    if (this.isUploading) return uploadTexts.chatFileUploading
    return this.list.some(({ status }) => status === 'failed') ? uploadTexts.chatFileFail : ''
  }

  private get list(): readonly QueuedFile<Stored, About>[] {
    return this.files.getState()
  }
  private set list(files: readonly QueuedFile<Stored, About>[]) {
    this.files.setState(files, true)
  }
  private has(id: string): boolean {
    return this.list.some((item) => item.id === id)
  }

  private end(id: string): void {
    this.running.get(id)?.abort('The file was removed')
    this.running.delete(id)
  }

  private goOn(): void {
    for (const item of this.list) {
      if (item.status !== 'waiting' || this.running.has(item.id)) continue
      const isFree = item.stored !== undefined || this.onWay < (this.options.atOnce ?? 4)
      if (isFree) void this.run(item)
    }
  }

  private get onWay(): number {
    return this.list.filter(({ id, stored }) => stored === undefined && this.running.has(id)).length
  }

  private async run(item: QueuedFile<Stored, About>): Promise<void> {
    const { id } = item
    const end = new AbortController()
    this.running.set(id, end)
    // a file that was taken out and given back has a newer run
    const tell = (news: Partial<QueuedFile<Stored, About>>): void => {
      if (!end.signal.aborted) this.change(id, (now) => ({ ...now, ...news }))
    }
    tell({ status: 'uploading', progress: undefined })
    try {
      const stored = await this.options.store(item, {
        signal: end.signal,
        onProgress: (progress) => tell({ progress }),
        onStored: (known) => {
          tell({ stored: known })
          this.goOn()
        },
      })
      tell({ status: 'ready', progress: 1, stored })
    } catch (error) {
      if (end.signal.aborted) return
      console.warn('The file was not uploaded', error)
      tell({ status: 'failed', reason: failureText(error, '') ?? '' })
    }
    if (end.signal.aborted) return
    this.running.delete(id)
    this.goOn()
  }
}

function take(files: readonly File[], rules: FileRules, listed: number): File[] {
  const { taken, refusals } = judge(files, rules, listed)
  for (const refusal of refusals) void popups.message.error(refusal)
  return taken
}

const newFileOf = (file: File) => ({ name: file.name, size: file.size, file })

function keepFailed(files: readonly QueuedFile<unknown>[], before: readonly QueuedFile<unknown>[]): void {
  const warn = (error: unknown): void => console.warn('A failed file can’t be tried again after a reload', error)
  const now = new Map(files.map((item) => [item.id, item]))
  const former = new Map(before.map((item) => [item.id, item]))
  for (const { id, status, file } of files)
    if (file && status === 'failed' && former.get(id)?.status !== 'failed') keepFile(id, file).catch(warn)
  for (const { id, status, file } of before)
    if (file && status !== 'ready' && (now.get(id)?.status ?? 'ready') === 'ready') dropKeptFile(id).catch(warn)
}

/** Without its bytes, or a place where the service has them, there is nothing to try again. */
export const canRetry = ({ file, stored }: QueuedFile<unknown>): boolean => file !== undefined || stored !== undefined

/** For `FileTile` and `AttachmentChip`. */
export function tileStateOf({ status, progress, stored, reason }: QueuedFile<unknown>): FileTileState | undefined {
  if (status === 'ready') return undefined
  if (status === 'waiting') return { kind: 'waiting' }
  if (status === 'failed') return { kind: 'failed', reason }
  return stored === undefined ? { kind: 'uploading', percent: progress && progress * 100 } : { kind: 'processing' }
}
