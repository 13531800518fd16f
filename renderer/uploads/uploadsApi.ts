import type { BodyOf, Id } from '../../shared/service/endpoint'
import { files, type NewFile } from '../../shared/service/files'
import { space } from '../../shared/service/space'
import { call } from '../shell/api/call'

const TIME_LIMIT_MS = 600_000

/** Gives up a pending `saveUploadFile`, by the file's uid. */
export const saveFileTaskMap = new Map<string, AbortController>()

/** Binds a stored file to its conversation and resolves the service's id of it. */
export async function saveUploadFile(body: NewFile, uid: string): Promise<Id | undefined> {
  const controller = new AbortController()
  saveFileTaskMap.set(uid, controller)
  const saved = await call(files.save, { body, timeLimit: TIME_LIMIT_MS, signal: controller.signal })
  // the service answers the id alone or a record with it
  return saved instanceof Object ? (saved.fileId ?? saved.linkId) : saved
}

/** Registers a stored file with the personal space and resolves the service's id of it. */
export async function uploadSpaceFile(body: BodyOf<typeof space.upload>, uid: string): Promise<Id | undefined> {
  const controller = new AbortController()
  saveFileTaskMap.set(uid, controller)
  return call(space.upload, { body, timeLimit: TIME_LIMIT_MS, signal: controller.signal })
}

export const batchBindFile = (body: BodyOf<typeof files.bind>) => call(files.bind, { body, timeLimit: TIME_LIMIT_MS })

/** For the reading page. */
export const readBatchBindFile = (body: Omit<BodyOf<typeof files.bindForReading>, 'businessType'>) =>
  call(files.bindForReading, { body: { ...body, businessType: 0 }, timeLimit: TIME_LIMIT_MS })

/** Stops the processing of a file that is still uploading. */
export const cancelFile = (body: BodyOf<typeof files.cancel>) => call(files.cancel, { body })

/** Takes a processed file out of its conversation. */
export const deleteUploadFile = (body: BodyOf<typeof files.unbind>) => call(files.unbind, { body })

/** Deletes files for good. */
export const deleteHistoryFile = (body: BodyOf<typeof files.remove>) => call(files.remove, { body })

/** `FILE_STATUS` numbers by `linkId`, else `fileId`. */
export const getAvProgress = (body: BodyOf<typeof files.progress>) => call(files.progress, { body })

/** As `getAvProgress`, with the reason of a failure. */
export const getAvProgressV2 = (body: BodyOf<typeof files.progressWithReasons>) =>
  call(files.progressWithReasons, { body })

/** The address of the file's PDF rendition. */
export const getPdfFile = (fileId: Id) => call(files.pdf, { query: { fileId } })

/** The user's files that are still being processed. */
export const getHistoryFileListProcessing = (keyWord = '') => call(files.processing, { query: { keyWord } })
