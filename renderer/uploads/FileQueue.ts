import { atom, getDefaultStore } from 'jotai'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { onConversationChange, useNormalChatInfoStore } from '../conversationList'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { popups } from '../shell/popups'
import { trackDesktopEvent } from '../shell/statistics'
import { tellFailure } from '../shell/tellFailure'
import { extensionOf } from '../shell/utilities/fileKinds'
import { compressImage, getImageWh } from './files'
import { fileSizeText } from './fileSizeText'
import type { Judgement } from './fileRules'
import { judgeFiles, judgeSizes, type UploadFacts } from './judgeFiles'
import { uploadFile } from './objectStore'
import { resolutionRefusals } from './pictureRules'
import { whenProcessed } from './processing'
import { type QueuedFile, UploadQueue, type UploadNews } from './UploadQueue'
import { saveFileTaskMap, saveUploadFile, uploadSpaceFile } from './uploadsApi'
import { ENUM_SPACE_FILE } from './uploadTables'
import {
  businessTypeOf,
  isMedia,
  isMediaFile,
  spaceKindOf,
  UPLOAD_RULES,
  type UploadLimitOptions,
  type UploadType,
} from './uploadTypes'
import { dropFromUploadWindow, openUploadWindow, showInUploadWindow } from './uploadWindow'

/** Code of the service's refusal when the user has uploaded enough for today. */
const DAILY_LIMIT = 104003
/** The rest of the bar is the service's work. */
const SENT = 0.9

export interface FileFacts {
  type: UploadType
  limits?: UploadLimitOptions
  /** For branded writing. */
  isWriting?: boolean
  /** Resolves the conversation that it belongs to, as soon as that is ready for it. */
  settle?: () => Promise<Id>
}
/** A file that other windows and the service know, too. */
export type ListedFile = QueuedFile<UploadFileRecord, FileFacts>

const queues = new Set<FileQueue>()
const daysOver = new Set<UploadType>()
onConversationChange(() => daysOver.clear())

/** Files with the `UploadFileRecord`s that the window of uploads, the space, the reader and the history share. */
export class FileQueue extends UploadQueue<UploadFileRecord, FileFacts> {
  /** A view of it. */
  readonly records = atom<readonly UploadFileRecord[]>([])

  constructor(options: { atOnce?: number; outlivesPage?: boolean } = {}) {
    super({ ...options, store: (item, news) => this.store(item, news) })
    queues.add(this)
    this.files.subscribe((files, before) => {
      getDefaultStore().set(this.records, files.map(recordOf))
      const known = new Map(before.map((item) => [item.id, item]))
      for (const item of files) if (known.get(item.id) !== item) mirror(item, known.get(item.id))
    })
  }

  /** Files that the user chose with a button. */
  pick(
    type: UploadType,
    files: readonly File[],
    how: Pick<UploadFacts, 'limits' | 'isWriting' | 'isThesis'> = {},
  ): void {
    onceSizesAreKnown(files, () => this.takePicked(type, files, how))
  }

  private takePicked(type: UploadType, files: readonly File[], how: Parameters<FileQueue['pick']>[2] = {}): void {
    const { isApart } = UPLOAD_RULES[type]
    const listed = this.files
      .getState()
      .filter(({ about }) => (isApart ? about?.type === type : !about || !UPLOAD_RULES[about.type].isApart))
    const facts = { ...how, isWriting: isWriting(how), listed: listed.length, isDayOver: daysOver.has(type) }
    this.beginTaken(judgeFiles(type, files, facts), { type, limits: how.limits, isWriting: facts.isWriting })
  }

  /** Files that were dropped, pasted or sent by another window. */
  receive(type: UploadType, files: readonly File[], how: Pick<UploadFacts, 'isWriting'> = {}): void {
    const facts = { isWriting: isWriting(how) }
    onceSizesAreKnown(files, () => this.beginTaken(judgeSizes(type, files, facts), { type, ...facts }))
  }

  private beginTaken({ taken, refusals }: Judgement<File>, facts: FileFacts): void {
    for (const refusal of refusals) void popups.message.error(refusal)
    if (taken.length > 0) this.begin(taken, facts)
  }

  override remove(id: string): void {
    const item = this.find(id)
    super.remove(id)
    if (item?.file && item.status !== 'ready') dropFromUploadWindow([recordOf(item)])
  }

  removeAll(): void {
    for (const { id } of this.files.getState().toReversed()) this.remove(id)
  }

  protected find(id: string): ListedFile | undefined {
    return this.files.getState().find((item) => item.id === id)
  }

  /** Files that were added together. */
  protected begin(files: readonly File[], about: FileFacts): ListedFile[] {
    const added = this.put(files.map((file) => ({ name: file.name, size: file.size, file, about })))
    if (about.type === 'PersonalSpace' && added.some((item) => isMediaFile(recordOf(item)))) openUploadWindow()
    return added
  }

  private async store(item: ListedFile, news: UploadNews<UploadFileRecord>): Promise<UploadFileRecord> {
    try {
      const chatId = await item.about?.settle?.()
      news.signal.throwIfAborted()
      // what failed after its arrival is sent anew
      const record = item.file ? await upload(item, item.file, chatId, news) : item.stored!
      news.signal.throwIfAborted()
      const status = statusOf(record) ?? FILE_STATUS.SUCCESS
      if (status === FILE_STATUS.SUCCESS) return record
      if (status === FILE_STATUS.FAIL) throw new ClientError(CLIENT_ERROR.business, record.errorMsg)
      news.onStored(record)
      return await whenProcessed(record, news.signal)
    } catch (error) {
      if (!news.signal.aborted) this.judgeFailure(item, error)
      // a lost connection is no reason that a file could have
      const isLost = error instanceof ClientError && error.code === CLIENT_ERROR.transport
      throw isLost ? new Error('The connection was lost', { cause: error }) : error
    }
  }

  private judgeFailure({ id, about }: ListedFile, error: unknown): void {
    if (about?.type === 'OCR') {
      tellFailure(error, '图片太大，请换个试试')
      this.remove(id)
      return
    }
    if (!(error instanceof ClientError) || error.detail?.code !== DAILY_LIMIT || !about) return
    const isForSpace = about.type === 'PersonalSpace'
    const files = this.files.getState()
    const index = files.findIndex((one) => one.id === id)
    // the limit of the space is one for sound and films
    if (isForSpace && !isMediaFile(recordOf(files[index]!))) return
    daysOver.add(about.type)
    tellFailure(error, '请求出错')
    const others = isForSpace ? files.slice(index + 1).filter((one) => isMediaFile(recordOf(one))) : files
    for (const { id: other, status, about: facts } of others)
      if (other !== id && facts?.type === about.type && (status === 'waiting' || status === 'uploading'))
        this.remove(other)
  }
}

const readSize = ({ size }: File): number => size
/** So many sizes are read at once. */
const SIZES = 10

/** The page stands still while the browser asks the disk for a file's size, which it does when that is first read. */
function onceSizesAreKnown(files: readonly File[], goOn: () => void, from = 0): void {
  const end = from + SIZES
  if (end >= files.length) return goOn()
  for (const file of files.slice(from, end)) readSize(file)
  setTimeout(() => onceSizesAreKnown(files, goOn, end))
}

/** Files on their way to the personal space. */
export const spaceUploads = new FileQueue()
export const personalUploadFilesAtom = spaceUploads.records
/** Documents to be opened in the reader. */
export const readingUploads = new FileQueue()
export const readSpaceUploadAtom = readingUploads.records

onConversationChange(({ newSession }) => {
  if (newSession) for (const queue of queues) queue.removeAll()
})

/** The reader shows its own. */
function mirror(item: ListedFile, former?: ListedFile): void {
  // that window asks itself what the service makes of a file
  const isWorkedOn = former?.status === 'uploading' && former.stored !== undefined
  if (item.file && !isWorkedOn && item.about?.type !== 'Reading') showInUploadWindow(recordOf(item))
}

/** Wherever it waits. */
export function removeEverywhere(file: UploadFileRecord): void {
  const keys = new Set(keysOf(file))
  for (const queue of queues)
    for (const item of queue.files.getState())
      if (keysOf(recordOf(item)).some((key) => keys.has(key))) queue.remove(item.id)
}

const keysOf = ({ fileUid, fileBusinessKey, linkId, fileId }: UploadFileRecord): string[] =>
  [fileUid, fileBusinessKey, linkId ?? fileId].flatMap((key) => (key ? String(key) : []))

const statuses = {
  waiting: FILE_STATUS.PEDDING,
  uploading: FILE_STATUS.UPLOAD,
  ready: FILE_STATUS.SUCCESS,
  failed: FILE_STATUS.FAIL,
} as const

export const statusOf = ({ uploadStatus, fileStatus }: Partial<UploadFileRecord>): FILE_STATUS | undefined =>
  uploadStatus ?? fileStatus

const records = new WeakMap<ListedFile, UploadFileRecord>()

/** The same one as long as nothing changes: a hundred are there at once. */
export function recordOf(item: ListedFile): UploadFileRecord {
  const known = records.get(item)
  if (known) return known
  const { status, stored, reason = '' } = item
  const progress = Math.min(item.progress ?? 0, SENT)
  const record =
    status === 'ready' && stored
      ? stored
      : {
          ...(stored ?? describe(item)),
          uploadStatus: statuses[status],
          progress: stored ? SENT : progress,
          errorMsg: reason,
        }
  records.set(item, record)
  return record
}

function describe({ id, name, size = 0, about }: ListedFile): UploadFileRecord {
  const { type = 'AllFiles', limits } = about ?? {}
  return {
    fileUid: id,
    uuid: id,
    fileName: name,
    fileSize: fileSizeText(size),
    progress: 0,
    uploadStatus: FILE_STATUS.PEDDING,
    fileId: null,
    fileUrl: '',
    businessType: businessTypeOf(type, name),
    type: type === 'PersonalSpace' ? spaceKindOf(extensionOf(name)) : undefined,
    errorMsg: '',
    uploadAccept: limits?.acceptFile ?? null,
  }
}

/** For branded writing: by the conversation, or by what its next question is. */
const isWriting = (how: Pick<UploadFacts, 'isWriting'>): boolean =>
  how.isWriting === true || useNormalChatInfoStore.getState().normalChatInfo.specialType === 1

/** Puts the file into the store and binds it to its conversation. */
async function upload(
  item: ListedFile,
  file: File,
  chatId: Id | undefined,
  { signal, onProgress }: UploadNews<UploadFileRecord>,
): Promise<UploadFileRecord> {
  const record = describe(item)
  const { fileUid, businessType } = record
  const { type = 'AllFiles', limits, isWriting: isForWriting } = item.about ?? {}
  const sent = type === 'OCR' ? await preparePicture(file) : file
  void trackDesktopEvent('selected_file')
  const fileUrl = await uploadFile(sent, { uuid: fileUid, signal, onProgress }).catch((error: unknown) => {
    void trackDesktopEvent('file_upload_callback', { status: '0' })
    throw error
  })
  void trackDesktopEvent('file_upload_callback', { status: '1' })
  signal.throwIfAborted()
  signal.addEventListener('abort', () => saveFileTaskMap.get(fileUid)?.abort('The file was removed'))

  const isForSpace = type === 'PersonalSpace'
  const isMediaUpload = type === 'AllFiles' && isMedia(businessType)
  const known = { fileBusinessKey: fileUid, fileName: file.name.replace(/\s/g, ''), fileSize: sent.size, fileUrl }
  const id = isForSpace
    ? await uploadSpaceFile({ ...known, fileType: ENUM_SPACE_FILE[record.type ?? 'OTHER'] }, fileUid)
    : await saveUploadFile(
        {
          ...known,
          chatId: isMediaUpload ? undefined : chatId,
          businessType: limits?.uploadBusinessType ?? businessType,
          specialType: isForWriting ? 1 : undefined,
        },
        fileUid,
      )
  const isLink = isForSpace ? record.type === 'IMAGE' : businessType === CHAT_TYPE.LongVideo
  const isProcessed = isForSpace
    ? isMediaFile(record)
    : isMediaUpload || type === 'ContractFile' || type === 'ContractImg'
  return {
    ...record,
    ...(isLink ? { linkId: id } : { fileId: id ?? null }),
    fileUrl,
    ...(isProcessed
      ? { uploadStatus: FILE_STATUS.UPLOAD, progress: SENT }
      : { uploadStatus: FILE_STATUS.SUCCESS, progress: 1 }),
  }
}

async function preparePicture(file: File): Promise<File> {
  const picture = file.size > 3 * 1024 * 1024 ? await compressImage(file) : file
  const [refusal] = resolutionRefusals(await getImageWh(picture))
  if (refusal) throw new ClientError(CLIENT_ERROR.business, refusal)
  return picture
}
