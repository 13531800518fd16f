/*
 * Holds which of the main files is large and puts the parts around it together: names above, the
 * card on its stage, and a chooser beside or below it. Stage and choosers report a file through
 * `activate`, which stores its id; the next render finds the file again and hands it to each part.
 * Opening and downloading pass through to the parent.
 */
import { useEffect, useState } from 'react'
import type { TaskFileEntry } from '../fileEntries'
import { findEntry, isImageEntry } from '../galleryPlan'
import { ArtifactDocumentCard } from './ArtifactDocumentCard'
import { ArtifactGalleryStage } from './ArtifactGalleryStage'
import { ArtifactImageCard } from './ArtifactImageCard'
import { ArtifactLinkList } from './ArtifactLinkList'
import { ArtifactThumbnailTrack } from './ArtifactThumbnailTrack'
import css from './gallery.module.css'
import { isAvailable } from './galleryFiles'
import { ImageSelector } from './ImageSelector'
import { preloadNeighbourImages } from './loadedImages'

interface PrimaryArtifactGalleryProps {
  files: readonly TaskFileEntry[]
  /** All are pictures: they are chosen beside the stage. */
  isImages: boolean
  showImageActions: boolean
  onPreview: (file: TaskFileEntry) => void
  onDownload: (file: TaskFileEntry) => void
}

/** The main files of a task, one of them large. */
export function PrimaryArtifactGallery(props: PrimaryArtifactGalleryProps) {
  const { files, isImages, showImageActions, onPreview, onDownload } = props
  // The id is kept rather than the file, so the choice survives a new list. An id that isn't found
  // leads to the first file.
  const [activeId, setActiveId] = useState('')
  const [linksExpanded, setLinksExpanded] = useState(false)
  const { file, index } = findEntry(files, activeId)
  // Once a file is shown, its neighbouring pictures are fetched ahead, so that a step to them
  // needs no placeholder.
  useEffect(() => {
    if (file) preloadNeighbourImages(files, file.id)
  }, [files, file])
  // `file` is missing just when the list is empty.
  if (!file) return null

  const activate = ({ id }: TaskFileEntry): void => setActiveId(id)
  const shared = { file, disabled: !isAvailable(file), onPreview }
  // The key gives each picture a card of its own with fresh state, while the document card is
  // reused from file to file.
  const card = isImageEntry(file) ? (
    <ArtifactImageCard key={file.id} {...shared} showImageActions={showImageActions} onDownload={onDownload} />
  ) : (
    <ArtifactDocumentCard {...shared} />
  )
  // A single file is drawn without the stage, since `isImages` is true only for several pictures.
  const stage = (
    <ArtifactGalleryStage
      activeIndex={index}
      itemCount={files.length}
      onNavigate={(next) => files[next] && activate(files[next])}
    >
      {card}
    </ArtifactGalleryStage>
  )
  return (
    <>
      <ArtifactLinkList
        files={files}
        expanded={linksExpanded}
        onToggle={() => setLinksExpanded(!linksExpanded)}
        onPreview={onPreview}
      />
      {isImages ? (
        <div className={css.images}>
          {stage}
          <ImageSelector files={files} activeFile={file} onActivate={activate} />
        </div>
      ) : (
        <>
          {files.length > 1 ? stage : card}
          <ArtifactThumbnailTrack files={files} activeFile={file} onActivate={activate} />
        </>
      )}
    </>
  )
}
