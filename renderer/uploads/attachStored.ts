import { getDefaultStore } from 'jotai'
import { FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import { RequestCancelled } from '../shell/api'
import { tellFailure } from '../shell/tellFailure'
import { changeFile, keyOf } from './attachedFiles'
import { chatTypeAtom, chatUploadFilesAtom } from './state'
import { findUploadConversation } from './uploadConversation'
import { batchBindFile } from './uploadsApi'
import { idsOf } from './useProcessing'

const { set } = getDefaultStore()

/**
 * Files that the service has already go with the next question. Until they are bound, it can't be sent. False: they could
 * not be bound, and the user has been told.
 */
export async function attachStored(stored: readonly UploadFileRecord[]): Promise<boolean> {
  // without the key of their upload: under that one the personal space goes on to know them
  const files = stored.map((file): UploadFileRecord => ({ ...file, fileUid: '', uploadStatus: FILE_STATUS.PEDDING }))
  const businessType = files.find((file) => file.businessType !== undefined)?.businessType
  set(chatUploadFilesAtom, (others) => [...others, ...files])
  if (businessType !== undefined) set(chatTypeAtom, ({ initType }) => ({ initType, type: businessType }))
  const end = (uploadStatus: FILE_STATUS): void => {
    for (const file of files) changeFile(keyOf(file), () => ({ ...file, uploadStatus }))
  }
  try {
    const chatId = await findUploadConversation()
    await batchBindFile({ chatId, businessType, ...idsOf(files) })
    end(FILE_STATUS.SUCCESS)
    return true
  } catch (error) {
    end(FILE_STATUS.FAIL)
    // the conversation's own failure has been told
    if (!(error instanceof RequestCancelled)) tellFailure(error, '文件没能添加，请重试')
    return false
  }
}
