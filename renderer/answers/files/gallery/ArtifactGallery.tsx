/*
 * Turns a task's artifacts into a section that draws the main files large and folds the rest into
 * a list. The artifacts become file entries, the entries become a plan, and the plan decides which
 * parts are drawn. The unfolded state lives here, while opening and downloading go down to both
 * parts as the same two callbacks.
 */
import { memo, useCallback, useMemo, useState } from 'react'
import type { TaskArtifact } from '../../../conversation'
import { collectConversationFiles, type TaskFileEntry } from '../fileEntries'
import { planArtifactGallery } from '../galleryPlan'
import { ArtifactFileRow } from './ArtifactFileRow'
import css from './gallery.module.css'
import { downloadFile, openFile } from './galleryFiles'
import { PrimaryArtifactGallery } from './PrimaryArtifactGallery'

interface ArtifactGalleryProps {
  artifacts?: readonly TaskArtifact[]
  /** Pictures offer to be saved and enlarged. */
  showImageActions?: boolean
}

/** What a task has made: its main files at once, the others on demand. */
export const ArtifactGallery = memo(function ArtifactGallery(props: ArtifactGalleryProps) {
  const { artifacts, showImageActions = true } = props
  const [expanded, setExpanded] = useState(false)
  // No messages are passed, so the entries come from the artifacts alone.
  const files = useMemo(() => collectConversationFiles([], artifacts), [artifacts])
  const plan = useMemo(() => planArtifactGallery(files, expanded), [files, expanded])
  // The whole list goes along, folded files included, because a picture opens among its fellow
  // pictures.
  const handlePreview = useCallback((file: TaskFileEntry): void => void openFile(file, files), [files])
  const handleDownload = useCallback((file: TaskFileEntry): void => void downloadFile(file), [])
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (files.length === 0) return null

  const { mode, primaryFiles, secondaryFiles } = plan
  return (
    <section aria-label="产物文件" className={css.gallery}>
      <PrimaryArtifactGallery
        files={primaryFiles}
        isImages={plan.useImagePrimaryPreview}
        showImageActions={showImageActions}
        onPreview={handlePreview}
        onDownload={handleDownload}
      />
      {plan.canToggleSecondary && (
        <button type="button" className={css.toggle} aria-expanded={expanded} onClick={() => setExpanded(!expanded)}>
          {toggleText(mode === 'no_primary', expanded, secondaryFiles.length)}
        </button>
      )}
      {expanded && (
        <ul className={css.rows}>
          {secondaryFiles.map((file) => (
            <ArtifactFileRow key={file.id} file={file} onPreview={handlePreview} onDownload={handleDownload} />
          ))}
        </ul>
      )}
    </section>
  )
})

/**
 * Without primary files everything is secondary: 3 such files read `查看 3 个副产物`, while 3 beside a
 * primary one read `查看其他 3 个产物`.
 */
function toggleText(isAll: boolean, expanded: boolean, count: number): string {
  if (expanded) return isAll ? '收起副产物' : '收起其他产物'
  return isAll ? `查看 ${count} 个副产物` : `查看其他 ${count} 个产物`
}
