/*
 * Carries attached files from judgement through upload to registration with the service, with one
 * ChatUploads for each UploadType. Both pick and receive end in add, which lists the records and
 * begins their uploads, either at once or behind the queue of that type. Then run waits for the
 * conversation and calls store, which must have the file's URL before it can register the file.
 * Progress and outcome return through change to the list and, except for Reading, to the upload
 * window. Uploads are also kept by fileUid in runningUploads and failedUploads, which the daily
 * limit and retryOf draw on.
 */
import { getDefaultStore } from 'jotai'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { onConversationChange, useNormalChatInfoStore } from '../conversationList'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { popups } from '../shell/popups'
import { trackDesktopEvent } from '../shell/statistics'
import { tellFailure } from '../shell/tellFailure'
import { changeFile } from './attachedFiles'
import { compressImage, getImageWh } from './files'
import { fileSizeText } from './fileSizeText'
import { judgeFiles, judgeSizes, type UploadFacts } from './judgeFiles'
import { uploadFile } from './objectStore'
import { resolutionRefusals } from './pictureRules'
import { extensionOf } from '../shell/utilities/fileKinds'
import { endUpload, failedUploads, runningUploads, type Upload } from './runningUploads'
import { chatTypeAtom } from './state'
import { findUploadConversation } from './uploadConversation'
import { saveUploadFile, uploadSpaceFile } from './uploadsApi'
import { ENUM_SPACE_FILE } from './uploadTables'
import { dropFromUploadWindow, openUploadWindow, showInUploadWindow } from './uploadWindow'
import {
  businessTypeOf,
  isMedia,
  isMediaFile,
  spaceKindOf,
  UPLOAD_RULES,
  type UploadLimitOptions,
  type UploadType,
} from './uploadTypes'

/** Code of the service's refusal when the user has uploaded enough for today. */
const DAILY_LIMIT = 104003
/** The rest of the bar is the service's work. */
const SENT = 0.9

const { get, set } = getDefaultStore()

/** Takes files of one type on their way, however they are attached. */
class ChatUploads {
  /** Settled when the last file of the queue is. */
  private queue = Promise.resolve()
  /**
   * Set by fail at the daily limit and handed to judgeFiles by pick. A change of conversation
   * clears it.
   */
  private isDayOver = false

  constructor(private readonly type: UploadType) {
    onConversationChange(() => (this.isDayOver = false))
  }

  /** Files that the user chose with a button. */
  pick(files: readonly File[], how: Pick<UploadFacts, 'limits' | 'isWriting' | 'isThesis'> = {}): void {
    const listed = get(UPLOAD_RULES[this.type].list)
    const accept = how.limits?.acceptFile ?? null
    // For customDocument only files picked under the same acceptFile count as listed. Without
    // limits both sides are null, because describeFile stores the same fallback.
    const same = this.type === 'customDocument' ? listed.filter(({ uploadAccept }) => uploadAccept === accept) : listed
    const facts = { ...how, isWriting: isWriting(how), listed: same.length, isDayOver: this.isDayOver }
    this.add(judgeFiles(this.type, files, facts), facts)
  }

  /** Files that were dropped, pasted or sent by another window. */
  receive(files: readonly File[], how: Pick<UploadFacts, 'isWriting'> = {}): void {
    // Unlike pick, this passes on neither a count of listed files nor isDayOver, and without
    // limits the records get uploadAccept null.
    const facts = { isWriting: isWriting(how) }
    this.add(judgeSizes(this.type, files, facts), facts)
  }

  private add(
    { taken, refusals }: { taken: File[]; refusals: string[] },
    { limits, isWriting: isForWriting }: Pick<UploadFacts, 'limits' | 'isWriting'>,
  ): void {
    for (const refusal of refusals) void popups.message.error(refusal)
    if (taken.length === 0) return
    const { list, isAlone } = UPLOAD_RULES[this.type]
    // Asked for once per batch, so its files share one promise and land in the same conversation.
    const conversation = isAlone ? undefined : findUploadConversation()
    const uploads = taken.map((file): Upload => {
      const record = describeFile(this.type, file, limits)
      return { file, type: this.type, record, limits, isWriting: isForWriting, end: new AbortController() }
    })
    set(list, (listed) => [...listed, ...uploads.map(({ record }) => record)])
    if (!isAlone) {
      // The first file with a businessType decides the chat type for the whole batch; if none has
      // one, the chat type stays as it is.
      const kind = uploads.map(({ record }) => record.businessType).find((type) => type !== undefined)
      if (kind !== undefined) set(chatTypeAtom, ({ initType }) => ({ initType, type: kind }))
    }
    if (this.type === 'PersonalSpace' && uploads.some(({ record }) => isMediaFile(record))) openUploadWindow()
    for (const upload of uploads) this.begin(upload, conversation)
  }

  retry(upload: Upload): void {
    const { fileUid } = upload.record
    failedUploads.delete(fileUid)
    // An AbortController can't be reset, so the new attempt gets its own. The fileUid stays, and
    // with it the file's place in the list.
    const again = { ...upload, end: new AbortController() }
    change(again, { uploadStatus: FILE_STATUS.PEDDING, progress: 0, errorMsg: '' })
    this.begin(again, UPLOAD_RULES[this.type].isAlone ? undefined : findUploadConversation())
  }

  private begin(upload: Upload, conversation: Promise<Id> | undefined): void {
    runningUploads.set(upload.record.fileUid, upload)
    mirror(upload)
    // Wrapped in a function so that a queued file starts only when the one before it has settled.
    // Calling run here directly would send them all at once.
    const run = (): Promise<void> => this.run(upload, conversation)
    if (UPLOAD_RULES[this.type].isParallel) void run()
    else this.queue = this.queue.then(run)
  }

  /** Settles in any case: the queue goes on. */
  private async run(upload: Upload, conversation?: Promise<Id>): Promise<void> {
    const { record, end } = upload
    try {
      // Awaited inside the try, so a conversation that can't be found marks the file as failed
      // instead of breaking the queue.
      upload.chatId = await conversation
      // A queued file that was ended still gets its turn, but leaves here before anything is sent.
      if (end.signal.aborted) return
      change(upload, { uploadStatus: FILE_STATUS.UPLOAD })
      const stored = await store(upload)
      if (!end.signal.aborted) change(upload, stored)
    } catch (error) {
      if (!end.signal.aborted) this.fail(upload, error)
    } finally {
      // Comes after fail, which still needs to find this upload among the running ones.
      runningUploads.delete(record.fileUid)
    }
  }

  private fail(upload: Upload, error: unknown): void {
    // A failed OCR picture leaves the list and the window altogether, so it isn't kept for a
    // retry.
    if (this.type === 'OCR') {
      tellFailure(error, '图片太大，请换个试试')
      changeFile(upload.record.fileUid, () => undefined)
      dropFromUploadWindow([upload.record])
      return
    }
    // a lost connection is no reason that a file could have
    const isRefused = error instanceof ClientError && error.code !== CLIENT_ERROR.transport
    // Keeps the File itself, without which retryOf would have nothing to send.
    failedUploads.set(upload.record.fileUid, upload)
    change(upload, { uploadStatus: FILE_STATUS.FAIL, progress: 0, errorMsg: isRefused ? error.msg : '' })
    if (!isRefused || error.detail?.code !== DAILY_LIMIT) return
    const isForSpace = this.type === 'PersonalSpace'
    // the limit of the space is one for sound and films
    if (isForSpace && !isMediaFile(upload.record)) return
    this.isDayOver = true
    tellFailure(error, '请求出错')
    const running = [...runningUploads.values()]
    // For the space only media begun after this one are ended: if the second of three hits the
    // limit, the third goes and the first carries on. The slice relies on the Map's insertion
    // order and on upload being the same object that begin stored. Other types end all their
    // running files.
    const others = isForSpace
      ? running.slice(running.indexOf(upload) + 1).filter(({ record }) => isMediaFile(record))
      : running
    for (const { type, record } of others) {
      if (type !== this.type || record.fileUid === upload.record.fileUid) continue
      endUpload(record.fileUid)
      changeFile(record.fileUid, () => undefined)
    }
  }
}

const known = new Map<UploadType, ChatUploads>()

/** Everybody who attaches files of a type shares one queue. */
export function chatUploads(type: UploadType): ChatUploads {
  // Creating an instance also subscribes to conversation changes, so it is kept and reused rather
  // than built per call.
  const uploads = known.get(type) ?? new ChatUploads(type)
  known.set(type, uploads)
  return uploads
}

/** Sends a failed file once more. Undefined when its bytes are gone, as after a reload. */
export function retryOf({ fileUid }: Pick<UploadFileRecord, 'fileUid'>): (() => void) | undefined {
  const upload = failedUploads.get(fileUid)
  return upload && (() => chatUploads(upload.type).retry(upload))
}

/** For branded writing: by the conversation, or by what its next question is. */
const isWriting = (how: Pick<UploadFacts, 'isWriting'>): boolean =>
  how.isWriting === true || useNormalChatInfoStore.getState().normalChatInfo.specialType === 1

function describeFile(type: UploadType, file: File, limits?: UploadLimitOptions): UploadFileRecord {
  // A fresh id for each attachment, so the same file attached twice gives two independent records.
  // It is also the key under which the service learns of the file.
  const fileUid = crypto.randomUUID()
  return {
    fileUid,
    uuid: fileUid,
    fileName: file.name,
    fileSize: fileSizeText(file.size),
    progress: 0,
    uploadStatus: FILE_STATUS.PEDDING,
    fileId: null,
    fileUrl: '',
    businessType: businessTypeOf(type, file.name),
    type: type === 'PersonalSpace' ? spaceKindOf(extensionOf(file.name)) : undefined,
    errorMsg: '',
    uploadAccept: limits?.acceptFile ?? null,
  }
}

function change(upload: Upload, fields: Partial<UploadFileRecord>): void {
  // The record is replaced, not altered, while the Upload stays the same object. This must come
  // first, since the list and the window both take the new record from it.
  upload.record = { ...upload.record, ...fields }
  changeFile(upload.record.fileUid, () => upload.record)
  mirror(upload)
}

/** The reader shows its own. */
function mirror({ type, record }: Upload): void {
  if (type !== 'Reading') showInUploadWindow(record)
}

/** Puts the file into the store and binds it to its conversation. Resolves what its record becomes. */
async function store(upload: Upload): Promise<Partial<UploadFileRecord>> {
  const { type, file, record, limits, chatId, end } = upload
  const { fileUid, businessType } = record
  const sent = type === 'OCR' ? await preparePicture(file) : file
  void trackDesktopEvent('selected_file')
  const fileUrl = await uploadFile(sent, {
    uuid: fileUid,
    signal: end.signal,
    // The bytes alone fill the bar to 0.9 at most: a share of 0.5 shows as 0.5, one of 0.97 as
    // 0.9.
    onProgress: (share) => change(upload, { progress: Math.min(share, SENT) }),
  }).catch((error: unknown) => {
    void trackDesktopEvent('file_upload_callback', { status: '0' })
    throw error
  })
  void trackDesktopEvent('file_upload_callback', { status: '1' })
  // A file removed while its bytes were travelling is not registered. The throw ends in run, which
  // ignores errors of an aborted upload.
  end.signal.throwIfAborted()

  if (type === 'PersonalSpace') return keepInSpace(file, record, fileUrl)

  const isMediaUpload = type === 'AllFiles' && isMedia(businessType)
  // The size is that of what was sent, so a compressed picture reports its smaller one. Whitespace
  // is taken out of the name: "my plan.pdf" becomes "myplan.pdf".
  const body = {
    chatId: isMediaUpload ? undefined : chatId,
    fileName: file.name.replace(/\s/g, ''),
    fileSize: sent.size,
    fileUrl,
    businessType: limits?.uploadBusinessType ?? businessType,
    fileBusinessKey: fileUid,
    specialType: upload.isWriting ? 1 : undefined,
  }
  const id = await saveUploadFile(body, fileUid)
  // These keep the UPLOAD status that run gave them and stand at 0.9, as the service still has
  // work to do; the others are finished once saved.
  const isProcessed = isMediaUpload || type === 'ContractFile' || type === 'ContractImg'
  return {
    ...(businessType === CHAT_TYPE.LongVideo ? { linkId: id } : { fileId: id ?? null }),
    fileUrl,
    ...(isProcessed ? { progress: SENT } : { uploadStatus: FILE_STATUS.SUCCESS, progress: 1 }),
  }
}

/**
 * The counterpart of saveUploadFile for the personal space: no conversation is sent, and a record
 * without a type goes as OTHER. An IMAGE gets its id as linkId, anything else as fileId.
 */
async function keepInSpace(file: File, record: UploadFileRecord, fileUrl: string): Promise<Partial<UploadFileRecord>> {
  const { fileUid, type } = record
  const body = {
    fileBusinessKey: fileUid,
    fileName: file.name.replace(/\s/g, ''),
    fileSize: file.size,
    fileType: ENUM_SPACE_FILE[type ?? 'OTHER'],
    fileUrl,
  }
  const id = await uploadSpaceFile(body, fileUid)
  return {
    ...(type === 'IMAGE' ? { linkId: id } : { fileId: id ?? null }),
    fileUrl,
    ...(isMediaFile(record) ? { progress: SENT } : { uploadStatus: FILE_STATUS.SUCCESS, progress: 1 }),
  }
}

async function preparePicture(file: File): Promise<File> {
  // Only above 3 MiB (3,145,728 bytes) is a picture compressed; one of exactly that size goes as
  // it is. The resolution is judged afterwards, on the picture that will be sent, and the first
  // refusal becomes the error that fail shows.
  const picture = file.size > 3 * 1024 * 1024 ? await compressImage(file) : file
  const [refusal] = resolutionRefusals(await getImageWh(picture))
  if (refusal) throw new ClientError(CLIENT_ERROR.business, refusal)
  return picture
}
