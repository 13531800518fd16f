import { useCallback } from 'react'
import type { UploadFileRecord } from '../../../shared/files'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { removeFromSpace } from '../../uploads'
import { fileKey } from './fileList'
import type { FileList } from './useSpaceFiles'

type Files = readonly UploadFileRecord[]

async function remove(gone: Files, list: FileList): Promise<void> {
  try {
    await removeFromSpace(gone)
    const keys = new Set(gone.map(fileKey))
    list.change((file) => (keys.has(fileKey(file)) ? undefined : file))
  } catch (error) {
    tellFailure(error, '删除失败，请重试')
  }
}

/** Deletes files after the user's word. An upload that is given up needs none. */
export const useRemoval = (list: FileList): ((gone: Files) => void) =>
  useCallback(
    (gone) => {
      const [first] = gone
      if (!first) return
      if (!first.fileId && !first.linkId) return void remove(gone, list)
      popups.modal.confirm({
        title: gone.length === 1 ? `删除“${first.fileName}”？` : `删除 ${gone.length} 个文件？`,
        content: '删除后不能恢复。',
        okText: '删除',
        okButtonProps: { danger: true },
        cancelText: '取消',
        autoFocusButton: null,
        onOk: () => remove(gone, list),
      })
    },
    [list],
  )
