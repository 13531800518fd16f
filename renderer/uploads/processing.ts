/** What the service makes of sound, films and contracts once it has got them. It tells only when asked. */
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { getAvProgress, getAvProgressV2 } from './uploadsApi'

const INTERVAL = 3500

interface Waiting {
  file: UploadFileRecord
  resolve: (file: UploadFileRecord) => void
  reject: (error: Error) => void
}

/**
 * Shared by all callers of whenProcessed, so that one timer and one round of requests serve the
 * files together.
 */
const waiting = new Set<Waiting>()
let timer: ReturnType<typeof setInterval> | undefined

/** Resolves the file as it is when the service is done with it; rejects with the service's reason. */
export function whenProcessed(file: UploadFileRecord, signal: AbortSignal): Promise<UploadFileRecord> {
  return new Promise<UploadFileRecord>((resolve, reject) => {
    const entry = { file, resolve, reject }
    const end = (): void => {
      waiting.delete(entry)
      reject(signal.reason as Error)
    }
    // A signal that is already aborted fires no further event, so the listener alone would leave
    // the promise pending.
    if (signal.aborted) return end()
    signal.addEventListener('abort', end)
    waiting.add(entry)
    // the next turn asks again
    timer ??= setInterval(() => {
      askForProgress().catch((error: unknown) => console.warn('The progress of files is unknown', error))
    }, INTERVAL)
  })
}

async function askForProgress(): Promise<void> {
  // The interval ends on the first turn that finds nobody waiting. Resetting the variable matters
  // too: with the old handle in it, `??=` would start no new interval.
  if (waiting.size === 0) {
    clearInterval(timer)
    timer = undefined
    return
  }
  // A copy, since files may join or leave during the request. Those that join wait for the next
  // turn; settling an entry that was aborted meanwhile has no effect.
  const asked = [...waiting]
  const update = await progressOf(asked.map(({ file }) => file))
  for (const entry of asked) {
    const file = update(entry.file)
    if (file.uploadStatus === FILE_STATUS.SUCCESS) entry.resolve(file)
    else if (file.uploadStatus >= FILE_STATUS.FAIL) entry.reject(new ClientError(CLIENT_ERROR.business, file.errorMsg))
    else continue
    waiting.delete(entry)
  }
}

/** Resolves what the records of these files become by what the service says now. */
export async function progressOf(
  files: readonly UploadFileRecord[],
): Promise<(file: UploadFileRecord) => UploadFileRecord> {
  const contracts = files.filter(({ businessType }) => businessType === CHAT_TYPE.Contract)
  const media = files.filter((file) => !contracts.includes(file))
  // A group without files costs no request and yields false, which is read below as no news.
  const [states, reasons] = await Promise.all([
    contracts.length > 0 && getAvProgress({ businessType: CHAT_TYPE.Contract, ...idsOf(contracts) }),
    media.length > 0 && getAvProgressV2(idsOf(media)),
  ])
  // Contracts come as a bare status per id and are brought into the shape of the media answers.
  const statuses = Object.entries(states || {}).map(([id, fileStatus]) => [id, { fileStatus, errorMsg: '' }] as const)
  const news = new Map([...statuses, ...Object.entries(reasons || {})])
  return (file) => {
    // The keys from Object.entries are strings, so a numeric id has to become one to match.
    const known = news.get(String(file.linkId ?? file.fileId))
    if (!known) return file
    const status = known.fileStatus as FILE_STATUS
    // Short of success a file keeps its progress, or shows 0.9 when that is 0 or missing.
    return {
      ...file,
      uploadStatus: status,
      fileStatus: status,
      progress: status === FILE_STATUS.SUCCESS ? 1 : file.progress || 0.9,
      errorMsg: status === FILE_STATUS.FAIL ? (known.errorMsg ?? '') : '',
    }
  }
}

/**
 * Each file goes into one list, and linkId wins: linkId 7 with fileId 3 adds '7' to linkIds alone.
 */
export function idsOf(files: readonly UploadFileRecord[]): { fileIds: Id[]; linkIds: Id[] } {
  return {
    fileIds: files.flatMap(({ linkId, fileId }) => (linkId ? [] : String(fileId))),
    linkIds: files.flatMap(({ linkId }) => (linkId ? String(linkId) : [])),
  }
}
