/*
 * Keeps the files on screen in step with three sources: the answer to the search, the uploads of
 * this page and the service's progress on files it still processes. A change of kind or word
 * starts a search, a return to the view or a finished upload refreshes the list, and a timer
 * follows the processing. All of them work on the one PagedList, while the uploads are joined in
 * only when the result is computed.
 */
import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { useStore } from 'zustand'
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { personalUploadFilesAtom, progressOf } from '../../uploads'
import { PAGE_SIZE, PagedList } from '../PagedList'
import { getSpaceHistoryFiles } from '../spaceApi'
import { BUSINESS_TYPES, fileKey, type FileQuery, isFitting, isProcessing, joinFiles, toRecord } from './fileList'

const POLLING_MS = 2000
const TYPING_MS = 200

async function readFiles({ kind, keyWord }: FileQuery, pageNum: number) {
  // An empty list of types stands for all kinds.
  const businessTypes = kind ? BUSINESS_TYPES[kind] : []
  const { records, total } = await getSpaceHistoryFiles({ pageNum, pageSize: PAGE_SIZE, businessTypes, keyWord })
  return { records: records.map(toRecord), total }
}

export type FileList = PagedList<FileQuery, UploadFileRecord>
export const createFileList = (): FileList => new PagedList({ keyWord: '' }, readFiles, fileKey)

/** The files that a search finds, as they are at every moment while `active`. */
export function useSpaceFiles(list: FileList, query: FileQuery, active: boolean) {
  const { kind, keyWord } = query
  const { entries, query: answered } = useStore(list.state)
  const uploads = useAtomValue(personalUploadFilesAtom)
  const files = useMemo(() => {
    const wanted = { kind, keyWord }
    // until the service has answered, those known already that fit
    const isAnswered = answered.kind === kind && answered.keyWord === keyWord
    // An answer to this very query is taken as it is. One to an earlier query is narrowed on the
    // spot, so the rows react before the service does.
    return joinFiles(uploads, isAnswered ? entries : entries.filter((file) => isFitting(file, wanted)), wanted)
  }, [uploads, entries, answered, kind, keyWord])

  // Holds back the refresh until the first search has gone out. With a word present at the start,
  // that is 200 ms later.
  const isBegun = useRef(false)
  useEffect(() => {
    const search = (): void => {
      isBegun.current = true
      list.search({ kind, keyWord })
    }
    // An emptied field is searched at once. Otherwise each key restarts the wait: "a" and then "b"
    // after 100 ms make one search for "ab".
    if (!keyWord) return search()
    const timer = setTimeout(search, TYPING_MS)
    return () => clearTimeout(timer)
  }, [list, kind, keyWord])

  // also those of other devices, at each return; and where the new ones have their place
  const finished = uploads.filter(({ uploadStatus }) => uploadStatus === FILE_STATUS.SUCCESS).length
  const refresh = useEffectEvent(() => {
    if (active && isBegun.current) list.refresh()
  })
  useEffect(() => refresh(), [active, finished])

  // uploads of this page follow that themselves
  const processed = files.filter((file) => isProcessing(file) && !file.fileUid)
  const isWaiting = active && processed.length > 0
  const askForProgress = useEffectEvent(async () => {
    const update = await progressOf(processed)
    const keys = new Set(processed.map(fileKey))
    list.change((file) => (keys.has(fileKey(file)) ? update(file) : file))
  })
  // Depends on whether anything is processed, not on which files, so the timer isn't restarted at
  // each change. The effect event sees the latest files at every turn.
  useEffect(() => {
    if (!isWaiting) return
    const timer = setInterval(() => {
      // the next turn asks again
      askForProgress().catch((error: unknown) => console.warn('The progress of files is unknown', error))
    }, POLLING_MS)
    return () => clearInterval(timer)
  }, [isWaiting])

  return files
}
