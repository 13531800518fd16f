import { endpoint, type Id } from './endpoint'
import type { StoredFile } from './files'

/** A question with its answer, kept by the user. */
export interface Favorite {
  text: string
  fileName: string
  icon: string
  originFrom: string
}

interface Paging {
  /** From 1. */
  pageNum: number
  pageSize: number
}

const path = (name: string) => `zidezeze-longcontext/u/${name}`

export const space = {
  /** Answers the file's id. Code 104003: no more files today. */
  upload: endpoint<{
    body: { fileBusinessKey: string; fileName: string; fileSize: number; fileType: number; fileUrl: string }
    answer: Id
  }>('POST', path('personal_space/upLoadFile')),
  files: endpoint<{
    body: Paging & { businessTypes: number[]; keyWord: string }
    answer: { records?: StoredFile[]; total: number }
  }>('POST', path('personal_space/historyFilesV2')),
  keep: endpoint<{ body: Favorite }>('POST', path('personal_space_collect/collectString')),
  favorites: endpoint<{
    body: Paging
    answer: { records?: (Favorite & { id: Id; createTime: string })[]; total: number }
  }>('POST', path('personal_space_collect/list')),
}

/** A conversation of the reader about one or more documents. */
export interface ReadingRecord {
  chatId: Id
  fileNames: string[]
  fileIds: Id[]
  updateTime: string
  /** Bytes. */
  size: number
}

const reader = (name: string) => `zidezeze-longcontext/ai-reader/chat-manage/${name}`

export const reading = {
  list: endpoint<{ body: Record<never, never>; answer: ReadingRecord[] }>('POST', reader('get-chat-list')),
  /** Answers the id of the reader's page. */
  create: endpoint<{ body: { createParams?: object; fileList?: Id[]; question?: string }; answer: Id }>(
    'POST',
    reader('create-chat-list'),
  ),
  remove: endpoint<{ body: { chatLists: Id[] } }>('POST', reader('v1/del-chat-list')),
}
