/*
 * Deletes files at the service first and then takes them out of the list by their keys. useRemoval
 * decides whether to ask the user beforehand; remove does the work and tells of a failure itself,
 * so its callers needn't catch one.
 */
import { useCallback } from 'react'
import type { UploadFileRecord } from '../../../shared/files'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { listInUploadWindow, removeFromSpace } from '../../uploads'
import { getSpaceHistoryFiles } from '../spaceApi'
import { fileKey, toRecord } from './fileList'
import type { FileList } from './useSpaceFiles'

const NEWEST = 5

type Files = readonly UploadFileRecord[]

async function remove(gone: Files, list: FileList): Promise<void> {
  // The list changes only after the service has agreed. If that fails, the rows stay.
  try {
    await removeFromSpace(gone)
    const keys = new Set(gone.map(fileKey))
    list.change((file) => (keys.has(fileKey(file)) ? undefined : file))
  } catch (error) {
    return tellFailure(error, '删除失败，请重试')
  }
  // Runs after the deletion of two or more files. The files are gone by then, so a failure here is
  // only logged.
  if (gone.length > 1) await listNewest().catch((error: unknown) => console.warn('The newest files are unknown', error))
}

/** The upload window lists what is left. */
async function listNewest(): Promise<void> {
  const newest = await getSpaceHistoryFiles({ pageNum: 1, pageSize: NEWEST, businessTypes: [], keyWord: '' })
  const files = newest.records.map(toRecord)
  listInUploadWindow(files.map((file) => ({ ...file, fileUid: file.fileBusinessKey || `history_${fileKey(file)}` })))
}

/** Deletes files after the user's word. An upload that is given up needs none. */
export const useRemoval = (list: FileList): ((gone: Files) => void) =>
  useCallback(
    (gone) => {
      const [first] = gone
      if (!first) return
      // Without an id from the service there is nothing stored to confirm. The first file speaks
      // for all of them.
      if (!first.fileId && !first.linkId) return void remove(gone, list)
      popups.modal.confirm({
        title: gone.length === 1 ? `删除“${first.fileName}”？` : `删除 ${gone.length} 个文件？`,
        content: '删除后不能恢复。',
        okText: '删除',
        okButtonProps: { danger: true },
        cancelText: '取消',
        focusable: { autoFocusButton: 'cancel' },
        // The promise is handed back so that the dialog stays open until the deletion has ended,
        // well or badly.
        onOk: () => remove(gone, list),
      })
    },
    [list],
  )
