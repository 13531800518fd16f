/*
 * Polls the service while attached files are being processed and writes what it answers into their
 * records. The hook runs a timer for as long as one such file is attached; each turn picks those
 * files from the store, asks for their states and changes each record by its key. progressOf
 * touches no store itself but resolves an updater for single records. Once a record's status is no
 * longer UPLOAD, it drops out of the next question, and the timer stops with the last one.
 */
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { attachedFilesAtom, changeFile, keyOf } from './attachedFiles'
import { getAvProgress, getAvProgressV2 } from './uploadsApi'
import { isMedia } from './uploadTypes'

/**
 * In milliseconds. setInterval waits first, so the first question goes out 3.5 seconds after the
 * waiting began.
 */
const INTERVAL = 3500

/** The service works on it, and tells only when asked. */
const isProcessed = (file: UploadFileRecord): boolean =>
  (file.uploadStatus ?? file.fileStatus) === FILE_STATUS.UPLOAD &&
  Boolean(file.linkId || file.fileId) &&
  (isMedia(file.businessType) || file.businessType === CHAT_TYPE.Contract)

/**
 * A plain boolean, so that changes to the list restart the timer just when waiting begins or ends,
 * not with every new progress value.
 */
const isWaitingAtom = atom((get) => get(attachedFilesAtom).some(isProcessed))

/** Follows what the service makes of sound, films and contracts. */
export function useProcessing(): void {
  const isWaiting = useAtomValue(isWaitingAtom)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setInterval(() => {
      // the next turn asks again
      askForProgress().catch((error: unknown) => console.warn('The progress of files is unknown', error))
    }, INTERVAL)
    return () => clearInterval(timer)
  }, [isWaiting])
}

async function askForProgress(): Promise<void> {
  // Read from the store at each turn: the effect doesn't run again when files are added during the
  // waiting.
  const files = getDefaultStore().get(attachedFilesAtom).filter(isProcessed)
  const update = await progressOf(files)
  // The updater gets the record as it is after the answer, so that changes made during the request
  // aren't overwritten by the older copies in files.
  for (const file of files) changeFile(keyOf(file), update)
}

/** Resolves what the records of these files become by what the service says now. */
export async function progressOf(
  files: readonly UploadFileRecord[],
): Promise<(file: UploadFileRecord) => UploadFileRecord> {
  const contracts = files.filter(({ businessType }) => businessType === CHAT_TYPE.Contract)
  const media = files.filter((file) => !contracts.includes(file))
  // An empty group isn't asked about and yields false, which becomes an empty object below. If
  // either request fails, the whole turn fails.
  const [states, reasons] = await Promise.all([
    contracts.length > 0 && getAvProgress({ businessType: CHAT_TYPE.Contract, ...idsOf(contracts) }),
    media.length > 0 && getAvProgressV2(idsOf(media)),
  ])
  const statuses = Object.entries(states || {}).map(([id, fileStatus]) => [id, { fileStatus, errorMsg: '' }] as const)
  const news = new Map([...statuses, ...Object.entries(reasons || {})])
  return (file) => {
    // Object keys are strings, so the id is made one too. linkId goes before fileId, as in idsOf.
    const known = news.get(String(file.linkId ?? file.fileId))
    if (!known) return file
    const status = known.fileStatus as FILE_STATUS
    // Success sets the progress to 1. Otherwise 0.4 stays 0.4, while 0 or a missing value becomes
    // 0.9.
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
 * Each file lands in one list: with a linkId of 7 and a fileId of 3, just '7' is sent, among the
 * linkIds.
 */
export function idsOf(files: readonly UploadFileRecord[]): { fileIds: Id[]; linkIds: Id[] } {
  return {
    fileIds: files.flatMap(({ linkId, fileId }) => (linkId ? [] : String(fileId))),
    linkIds: files.flatMap(({ linkId }) => (linkId ? String(linkId) : [])),
  }
}
