/*
 * Shows a searchable list of files with uploading, previewing, asking and deleting. The search
 * text comes from the parent and goes, trimmed, to useSpaceFiles, which joins the page's uploads
 * with the service's files. Ticks are kept here as file keys; the ticked files that are listed and
 * ready make up the choice for ChosenFilesBar. Uploads aren't added to the list by hand: they
 * arrive through the store that useSpaceFiles reads.
 */
import { Button } from 'antd'
import { useCallback, useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { UploadFileRecord } from '../../../shared/files'
import { openPreviewQuietly } from '../../preview'
import { PageHeader } from '../../shell/ui/page/PageHeader'
import { RowList } from '../../shell/ui/rows/Row'
import { SearchField } from '../../shell/ui/page/SearchField'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { extensionOf } from '../../shell/utilities/fileKinds'
import { chooseFiles, type SpaceKind, UPLOAD_RULES } from '../../uploads'
import { ListEnd } from '../ListEnd'
import css from '../space.module.css'
import { askAboutFiles } from './askAboutFiles'
import { ChosenFilesBar } from './ChosenFilesBar'
import { FileRow } from './FileRow'
import { fileKey, isReady } from './fileList'
import { uploadToSpace } from './uploadToSpace'
import { useRemoval } from './useRemoval'
import { type FileList, useSpaceFiles } from './useSpaceFiles'

interface SpaceFilesProps {
  title: string
  list: FileList
  kind?: SpaceKind
  search: string
  onSearch: (search: string) => void
  /**
   * Passed on to useSpaceFiles: while false, the list is neither refreshed nor asked for progress.
   */
  active: boolean
}

const upload = async (): Promise<void> =>
  uploadToSpace(await chooseFiles({ accept: UPLOAD_RULES.PersonalSpace.accept, multiple: true }), 'pick')

/**
 * FileRow calls this only for a file with a URL, which serves both for the preview and for the
 * download.
 */
const open = ({ fileId, linkId, fileName, fileUrl }: UploadFileRecord): void =>
  void openPreviewQuietly({
    fileKey: String(linkId ?? fileId),
    name: fileName,
    ext: extensionOf(fileName),
    previewUrl: fileUrl,
    downloadUrl: fileUrl,
  })

/**
 * Like open, it stands outside the component to stay the same function at each render, which the
 * memo of FileRow relies on.
 */
const ask = (file: UploadFileRecord): void => void askAboutFiles([file])

/** The files of one kind: to be found, opened, asked about and deleted. */
export function SpaceFiles({ title, list, kind, search, onSearch, active }: SpaceFilesProps) {
  const keyWord = search.trim()
  const files = useSpaceFiles(list, { kind, keyWord }, active)
  const status = useStore(list.state, (state) => state.status)
  // Keys instead of records, because records are replaced as their progress changes.
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set())
  const rows = useRef<HTMLDivElement>(null)
  // Ticks outlive the rows. With three files ticked and a search that leaves one of them, the bar
  // counts 1, and a deletion takes that one alone. The other ticks count again once their files
  // are listed.
  const chosen = files.filter((file) => ticked.has(fileKey(file)) && isReady(file))

  const tick = useCallback((file: UploadFileRecord): void => {
    // Builds a new set, as React skips the update when it gets the same one back. The delete
    // answers false for a key that wasn't there, and only then is the key added.
    setTicked((before) => {
      const after = new Set(before)
      if (!after.delete(fileKey(file))) after.add(fileKey(file))
      return after
    })
  }, [])
  const remove = useRemoval(list)
  const removeOne = useCallback((file: UploadFileRecord): void => remove([file]), [remove])

  return (
    <>
      <PageHeader title={title} drawn>
        <SearchField
          className={css.search}
          label="搜索文件"
          value={search}
          onChange={onSearch}
          onLeave={() => rows.current?.querySelector<HTMLElement>('li button')?.focus()}
        />
        <Button type="primary" onClick={() => void upload()}>
          上传文件
        </Button>
      </PageHeader>
      {chosen.length > 0 && (
        <ChosenFilesBar files={chosen} onRemove={() => remove(chosen)} onEnd={() => setTicked(new Set())} />
      )}
      <div ref={rows}>
        <RowList label={title}>
          {files.map((file) => (
            <FileRow
              key={fileKey(file)}
              file={file}
              ticked={ticked.has(fileKey(file))}
              onTick={tick}
              onOpen={open}
              onAsk={ask}
              onRemove={removeOne}
            />
          ))}
        </RowList>
      </div>
      {files.length === 0 && status === 'ready' && <Nothing keyWord={keyWord} />}
      <ListEnd list={list} />
    </>
  )
}

/**
 * Drawn only once the list's status is ready, so an unfinished search isn't mistaken for an empty
 * one. A search without a result gets advice, an empty space an upload button.
 */
const Nothing = ({ keyWord }: { keyWord: string }) =>
  keyWord ? (
    <StateNotice kind="empty" title={`没有找到“${keyWord}”`} advice="换个词再试试。" />
  ) : (
    <StateNotice
      kind="empty"
      title="还没有文件"
      advice="上传的文件放在这里，随时可以打开和提问。"
      action={{ label: '上传文件', onClick: () => void upload() }}
    />
  )
