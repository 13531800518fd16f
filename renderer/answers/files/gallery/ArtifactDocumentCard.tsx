/*
 * Draws one file as a card: a header with icon, texts and action, and below it a look at the
 * content. The look is the entry's thumbnail if there is one that loads, otherwise FirstPage,
 * which is given a way to find the link and a drawing of the kind to fall back on. Both buttons
 * hand the file to onPreview, and "disabled" holds for both.
 */
import { useState } from 'react'
import { FirstPage } from '../../../preview'
import { loadable } from '../../../shell/loadable'
import { Icon } from '../../../shell/ui/marks/Icon'
import { KindDrawing } from '../../../shell/ui/things/KindDrawing'
import { artifactIcon, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail } from '../galleryPlan'
import { cardTexts, drawnKindOf } from './artifactTypes'
import css from './cards.module.css'
import { findLink } from './galleryFiles'

interface ArtifactDocumentCardProps {
  file: TaskFileEntry
  disabled: boolean
  onPreview: (file: TaskFileEntry) => void
}

/** The main file of a task: what it is, and a first look at it. */
export function ArtifactDocumentCard({ file, disabled, onPreview }: ArtifactDocumentCardProps) {
  const { name, ext } = file
  const { meta, action } = cardTexts(file)
  // When this is empty or has failed, FirstPage takes over. Its key is the file's id, so another
  // file in the same card starts with fresh state.
  const thumbnail = entryThumbnail(file)
  // The address that failed, not a flag, so a changed thumbnail is tried again.
  const [failed, setFailed] = useState('')
  const handleClick = (): void => onPreview(file)
  return (
    <section className={css.document}>
      <header>
        <img src={artifactIcon(ext)} alt="" />
        <span>
          <strong title={name}>{name}</strong>
          <small>{meta}</small>
        </span>
        <button type="button" aria-label={`${action} ${name}`} disabled={disabled} onClick={handleClick}>
          {action}
          <Icon name="chevron" size={16} />
        </button>
      </header>
      <div className={css.look}>
        {thumbnail && thumbnail !== failed ? (
          <img src={loadable(thumbnail)} alt={`${name} 预览图`} loading="lazy" onError={() => setFailed(thumbnail)} />
        ) : (
          <FirstPage
            key={file.id}
            name={name}
            ext={ext}
            findLink={() => findLink(file)}
            instead={
              <span className={css.kind}>
                <KindDrawing kind={drawnKindOf(ext)} />
              </span>
            }
          />
        )}
        <button type="button" aria-label={`预览 ${name}`} disabled={disabled} onClick={handleClick} />
      </div>
    </section>
  )
}
