/*
 * Reads a file's versions, and its article at one of them, through the inherited `call`. Both
 * methods check their arguments first, and as they are async, a bad one rejects with a plain
 * `Error` and sends nothing.
 */
import { editor } from '../../../shared/service/editor'
import type { VersionService } from '../records'
import { BaseApiService } from './BaseApiService'

/** Ids become part of the address. */
export const isFileId = (fileId: string): boolean => /^[\da-f]{24}$/i.test(fileId)

export class VersionApiService extends BaseApiService implements VersionService {
  async getVersionHistory(fileId: string) {
    requireFileId(fileId)
    return this.call(editor.versions, { path: { fileId } })
  }

  /** @param version the current one if absent */
  async getArticleByVersion(fileId: string, version?: number) {
    requireFileId(fileId)
    // Versions count from 1: 0 and 1.5 are refused, an absent one passes.
    if (version !== undefined && (!Number.isInteger(version) || version < 1))
      throw new Error(`Invalid version number: ${version}. Must be a positive integer.`)
    return this.call(editor.article, { path: { fileId }, query: { version } })
  }
}

function requireFileId(fileId: string): void {
  if (!isFileId(fileId)) throw new Error(`Invalid fileId format: ${fileId}. Expected 24-character hex string.`)
}
