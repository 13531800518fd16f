/** The small window in which all uploads are listed, those of other pages, too. */
import type { UploadFileRecord } from '../../shared/files'
import { tell } from '../shell/host'

export const showInUploadWindow = (file: UploadFileRecord): void => tell('uploads:changed', file)
export const dropFromUploadWindow = (files: readonly UploadFileRecord[]): void => tell('uploads:removed', [...files])
export const listInUploadWindow = (files: readonly UploadFileRecord[]): void => tell('uploads:replaced', [...files])
export const openUploadWindow = (): void => tell('uploads:show-panel')
