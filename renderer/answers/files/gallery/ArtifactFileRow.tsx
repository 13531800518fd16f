/*
 * Draws a file as a row that is one single button, for opening or downloading, and that is
 * disabled while the file is not available.
 */
import { isPreviewableExt } from '../../../shell/utilities/fileKinds'
import { artifactIcon, type TaskFileEntry } from '../fileEntries'
import css from './cards.module.css'
import { isAvailable } from './galleryFiles'

interface ArtifactFileRowProps {
  file: TaskFileEntry
  onPreview: (file: TaskFileEntry) => void
  onDownload: (file: TaskFileEntry) => void
}

/** A by-product. */
export function ArtifactFileRow({ file, onPreview, onDownload }: ArtifactFileRowProps) {
  const { name, ext, size } = file
  // Chooses both the word and the handler, which have to agree. The width of the viewport plays no
  // part here, unlike in artifactActionLabel.
  const opens = isPreviewableExt(ext)
  const action = opens ? '打开' : '下载'
  return (
    <li>
      <button
        type="button"
        className={css.row}
        aria-label={`${action} ${name}`}
        disabled={!isAvailable(file)}
        onClick={() => (opens ? onPreview : onDownload)(file)}
      >
        <img src={artifactIcon(ext)} alt="" />
        <span title={name}>{name}</span>
        <small>{[ext.toUpperCase(), size].filter(Boolean).join(' · ')}</small>
        <small className={css.rowAction}>{action}</small>
      </button>
    </li>
  )
}
