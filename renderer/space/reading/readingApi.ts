/*
 * Wraps the service's calls for readings: create one with its documents, list them, delete them.
 * Failures reach the caller, who tells the user.
 */
import type { Id } from '../../../shared/service/endpoint'
import { reading } from '../../../shared/service/space'
import { call } from '../../shell/api/call'
import { readBatchBindFile } from '../../uploads'

interface ReaderSession {
  createParams: object
  /** Ids of the documents. */
  fileList: Id[]
  question: string
}

/** Resolves the id of the reader's page, on which the documents lie. */
export async function createReaderSession({ createParams, fileList, question }: ReaderSession): Promise<Id> {
  try {
    const chatId = (await call(reading.create, { body: createParams, mustAnswer: true }))!
    // Needs the id from the call before, so the two can't run side by side.
    await readBatchBindFile({ fileIds: fileList, linkIds: [], chatId, question })
    return chatId
  } catch (error) {
    console.warn('文件操作失败:', error)
    // Thrown again so that no caller opens a reader without its documents.
    throw error
  }
}

/**
 * No answer becomes an empty list, which the history shows as nothing read yet.
 */
export const getReaderChatList = async () => (await call(reading.list, { body: {}, mustAnswer: true })) ?? []

export const deleteReaderChatList = (chatLists: Id[]) => call(reading.remove, { body: { chatLists } })
