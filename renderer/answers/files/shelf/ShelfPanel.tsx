/*
 * Shows files as a tree of folders of which one is open, with a way back and a button for each
 * folder and file. The tree is built from the flat list, and the state holds only the path, from
 * which the folder is found anew at each render. Choosing a folder changes the path; choosing a
 * file saves or opens it and then closes the panel.
 */
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { saveArtifactFileQuietly } from '../../../preview'
import { Icon } from '../../../shell/ui/marks/Icon'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import { directArtifactLinks, hasOnlyDirectDownload } from '../artifactLinks'
import { artifactActionLabel, artifactIcon, extBadge, type TaskFileEntry } from '../fileEntries'
import { isAvailable } from '../gallery/galleryFiles'
import { openTaskFile } from '../openTaskFile'
import { buildShelfTree, countFiles, findFolder } from './shelfTree'
import css from './shelf.module.css'

interface ShelfPanelProps {
  files: readonly TaskFileEntry[]
  onClose: () => void
}

/** One folder at a time. */
export function ShelfPanel({ files, onClose }: ShelfPanelProps) {
  const panel = useRef<HTMLDivElement>(null)
  const root = useMemo(() => buildShelfTree(files), [files])
  const [path, setPath] = useState<string[]>([])
  // A new list may no longer have the folder at this path; the root then takes its place.
  const folder = findFolder(root, path) ?? root
  // Escape is caught on the panel, so the focus must be inside it. It is set again for each
  // folder, since the button just pressed goes away with the old one.
  useEffect(() => panel.current?.focus({ preventScroll: true }), [path])

  const handleOpen = async (file: TaskFileEntry): Promise<void> => {
    // A file with nothing but a direct download is saved without waiting for it, while the others
    // are awaited until the preview has been asked to open.
    if (hasOnlyDirectDownload(file.raw))
      void saveArtifactFileQuietly(directArtifactLinks(file.raw).downloadUrl, file.name)
    else await openTaskFile(file)
    // `openTaskFile` tells a failed opening itself instead of rejecting, so the panel closes then
    // too.
    onClose()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    // Keeps the same Escape from reaching handlers around the panel as well.
    event.stopPropagation()
    onClose()
  }
  return (
    <div ref={panel} className={css.panel} tabIndex={-1} onKeyDown={handleKeyDown}>
      <PanelHeader title={folder.name || '全部文件'} closeLabel="收起全部文件" onClose={onClose}>
        {folder !== root && <IconButton icon="back" label="返回" onClick={() => setPath(folder.path.slice(0, -1))} />}
      </PanelHeader>
      <p className={css.count}>{countFiles(folder)} 个文件</p>
      <ul>
        {folder.folders.map((inner) => (
          <li key={inner.id}>
            <button type="button" aria-label={`进入 ${inner.name} 文件夹`} onClick={() => setPath(inner.path)}>
              <span className={css.icon}>
                <Icon name="space" />
              </span>
              <Words name={inner.name} note={`文件夹 · ${countFiles(inner)} 个文件`} />
              <small>进入</small>
            </button>
          </li>
        ))}
        {folder.files.map((file) => (
          <FileRow key={file.id} file={file} onOpen={() => void handleOpen(file)} />
        ))}
      </ul>
    </div>
  )
}

function FileRow({ file, onOpen }: { file: TaskFileEntry; onOpen: () => void }) {
  const { name, ext, size, source, raw } = file
  // The same test as in `handleOpen`, so the word on the button agrees with what the click does.
  const action = hasOnlyDirectDownload(raw) ? '下载' : artifactActionLabel(ext, isAvailable(file))
  return (
    <li>
      <button type="button" aria-label={`${action} ${name}`} disabled={!isAvailable(file)} onClick={onOpen}>
        <img className={css.icon} src={artifactIcon(ext)} alt="" />
        <Words name={name} note={[source, extBadge(ext), size].filter(Boolean).join(' · ')} />
        <small>{action}</small>
      </button>
    </li>
  )
}

/**
 * Shared by the rows of folders and files, so that both have the same layout.
 */
const Words = ({ name, note }: { name: string; note: string }) => (
  <span className={css.words}>
    <span title={name}>{name}</span>
    <small>{note}</small>
  </span>
)
