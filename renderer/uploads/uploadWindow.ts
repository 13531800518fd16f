/** The small window in which all uploads are listed, those of other pages, too. */
import type { UploadFileRecord } from '../../shared/files'
import { tell } from '../shell/host'

/** By their keys: what hasn't been told yet, and only the latest of each. */
const untold = new Map<string, UploadFileRecord>()
/** A hundred files may be added at once, and each message takes its time. */
const AT_ONCE = 5

export function showInUploadWindow(file: UploadFileRecord): void {
  if (untold.size === 0) setTimeout(tellChanges)
  untold.set(file.fileUid, file)
}

function tellChanges(): void {
  for (const [key, file] of [...untold].slice(0, AT_ONCE)) {
    untold.delete(key)
    tell('uploads:changed', file)
  }
  if (untold.size > 0) setTimeout(tellChanges)
}

export function dropFromUploadWindow(files: readonly UploadFileRecord[]): void {
  for (const { fileUid } of files) untold.delete(fileUid)
  tell('uploads:removed', [...files])
}

export const listInUploadWindow = (files: readonly UploadFileRecord[]): void => tell('uploads:replaced', [...files])
export const openUploadWindow = (): void => tell('uploads:show-panel')
