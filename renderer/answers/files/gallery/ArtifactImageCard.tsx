/*
 * Draws one picture as a button, with its thumbnail beneath until the full address has loaded and
 * an icon if it fails. Loaded addresses go into a set shared with the preloading of neighbours, so
 * a picture fetched there starts without the thumbnail. Local state records how the current
 * address ended, and its change causes the new render that the set can't cause.
 */
import { useState } from 'react'
import { loadable } from '../../../shell/loadable'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { artifactIcon, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail } from '../galleryPlan'
import css from './cards.module.css'
import { fullImageUrl } from './galleryFiles'
import { loadedImageUrls } from './loadedImages'

interface ArtifactImageCardProps {
  file: TaskFileEntry
  disabled: boolean
  showImageActions: boolean
  onPreview: (file: TaskFileEntry) => void
  onDownload: (file: TaskFileEntry) => void
}

/** A picture as large as there is room; in the place of one that can't be loaded stands its kind. */
export function ArtifactImageCard({ file, disabled, showImageActions, onPreview, onDownload }: ArtifactImageCardProps) {
  const address = fullImageUrl(file)
  const thumbnail = entryThumbnail(file)
  // The outcome is kept together with its address: once the file gets another address, an old
  // failure or success no longer counts.
  const [settled, setSettled] = useState({ address: '', failed: false })
  const isSettled = settled.address === address
  const hasFailed = isSettled && settled.failed
  // The set answers for pictures loaded earlier, even before this card was mounted; the state
  // answers for this card's own load.
  const isLoaded = loadedImageUrls.has(address) || (isSettled && !hasFailed)

  const handleLoad = (): void => {
    // Adding to the set alone wouldn't render anything, so the state has to be set as well.
    loadedImageUrls.add(address)
    setSettled({ address, failed: false })
  }
  return (
    <div className={css.image} data-loaded={isLoaded}>
      <button type="button" aria-label={file.name} disabled={disabled} onClick={() => onPreview(file)}>
        {address && !hasFailed ? (
          <>
            {!isLoaded && thumbnail && thumbnail !== address && (
              <img className={css.before} src={loadable(thumbnail)} alt="" />
            )}
            <img
              src={loadable(address)}
              alt={file.name}
              fetchPriority="high"
              decoding="async"
              onLoad={handleLoad}
              onError={() => setSettled({ address, failed: true })}
            />
          </>
        ) : (
          <img className={css.kind} src={artifactIcon(file.ext)} alt="" />
        )}
      </button>
      {showImageActions && (
        <div className={css.imageActions}>
          <IconButton
            icon="download"
            label={`下载 ${file.name}`}
            disabled={disabled}
            onClick={() => onDownload(file)}
          />
          <IconButton
            icon="fullWidth"
            label={`放大 ${file.name}`}
            disabled={disabled}
            onClick={() => onPreview(file)}
          />
        </div>
      )}
    </div>
  )
}
