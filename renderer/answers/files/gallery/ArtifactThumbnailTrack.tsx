/*
 * Shows a counter and a row of small buttons, and scrolls the active one into view when the choice
 * changes. Focus activates a file just as a click does, so moving through the row by keyboard also
 * changes the stage.
 */
import { useEffect, useRef } from 'react'
import { HorizontalScroller } from '../../../shell/ui/page/HorizontalScroller'
import type { TaskFileEntry } from '../fileEntries'
import css from './gallery.module.css'
import { isAvailable } from './galleryFiles'
import { scrolling } from './scrolling'
import { Thumbnail } from './Thumbnail'

interface ArtifactThumbnailTrackProps {
  files: readonly TaskFileEntry[]
  activeFile: TaskFileEntry
  onActivate: (file: TaskFileEntry) => void
}

/** Chooses which of several files stands on the stage. */
export function ArtifactThumbnailTrack({ files, activeFile, onActivate }: ArtifactThumbnailTrackProps) {
  const active = useRef<HTMLButtonElement>(null)
  // The search is by identity: `activeFile` must be an object out of `files`, as a copy with the
  // same id would give -1 and leave no button pressed.
  const index = files.indexOf(activeFile)
  const isFirst = useRef(true)
  // The index is a dependency too, so the row also follows when the same file moves to another
  // place in the list.
  useEffect(() => {
    // what appears with its answer mustn't move the conversation
    if (!isFirst.current) active.current?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: scrolling() })
    isFirst.current = false
  }, [activeFile.id, index])
  // A single file leaves nothing to choose; the hooks above must still run.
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
            <Thumbnail file={file} />
          </button>
        ))}
      </HorizontalScroller>
    </div>
  )
}
