import { useEffect, useRef } from 'react'
import { loadable } from '../../../shell/loadable'
import { HorizontalScroller } from '../../../shell/ui/page/HorizontalScroller'
import { artifactIcon, extBadge, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail, isImageEntry } from '../galleryPlan'
import { ARTIFACT_SHORT_LABELS } from './artifactTypes'
import css from './gallery.module.css'
import { isAvailable } from './galleryFiles'
import { scrolling } from './scrolling'

interface ArtifactThumbnailTrackProps {
  files: readonly TaskFileEntry[]
  activeFile: TaskFileEntry
  onActivate: (file: TaskFileEntry) => void
}

/** Chooses which of several files stands on the stage. */
export function ArtifactThumbnailTrack({ files, activeFile, onActivate }: ArtifactThumbnailTrackProps) {
  const active = useRef<HTMLButtonElement>(null)
  const index = files.indexOf(activeFile)
  const isFirst = useRef(true)
  useEffect(() => {
    // what appears with its answer mustn't move the conversation
    if (!isFirst.current) active.current?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: scrolling() })
    isFirst.current = false
  }, [activeFile.id, index])
  if (files.length < 2) return null
  return (
    <div>
      <p className={css.meta}>
        <span>{files.length} 个产物</span>
        <span>
          {index + 1} / {files.length}
        </span>
      </p>
      <HorizontalScroller itemCount={files.length} previousLabel="Previous artifacts" nextLabel="Next artifacts">
        {files.map((file) => (
          <button
            key={file.id}
            ref={file === activeFile ? active : undefined}
            type="button"
            className={css.thumbnail}
            title={file.name}
            aria-label={`切换 ${file.name}`}
            aria-pressed={file === activeFile}
            disabled={!isAvailable(file)}
            onFocus={() => onActivate(file)}
            onClick={() => onActivate(file)}
          >
            <Face file={file} />
          </button>
        ))}
      </HorizontalScroller>
    </div>
  )
}

function Face({ file }: { file: TaskFileEntry }) {
  const thumbnail = entryThumbnail(file)
  if (isImageEntry(file) && thumbnail) return <img src={loadable(thumbnail)} alt="" loading="lazy" decoding="async" />
  return (
    <>
      <img className={css.kind} src={artifactIcon(file.ext)} alt="" />
      <small>{ARTIFACT_SHORT_LABELS[file.ext] ?? extBadge(file.ext)}</small>
    </>
  )
}
