import { useState } from 'react'
import { Icon } from '../../../shell/ui/marks/Icon'
import { artifactIcon, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail } from '../galleryPlan'
import { cardTexts } from './artifactTypes'
import css from './cards.module.css'

interface ArtifactDocumentCardProps {
  file: TaskFileEntry
  disabled: boolean
  onPreview: (file: TaskFileEntry) => void
}

/** The main file of a task: what it is, and a first look at it. */
export function ArtifactDocumentCard({ file, disabled, onPreview }: ArtifactDocumentCardProps) {
  const { name, ext } = file
  const { eyebrow, title, note, meta, action } = cardTexts(file)
  const thumbnail = entryThumbnail(file)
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
      </header>
      <button type="button" className={css.look} aria-label={`预览 ${name}`} disabled={disabled} onClick={handleClick}>
        {thumbnail && thumbnail !== failed ? (
          <img src={thumbnail} alt={`${name} 预览图`} loading="lazy" onError={() => setFailed(thumbnail)} />
        ) : (
          <span className={css.paper}>
            <small>{eyebrow}</small>
            <strong>{title}</strong>
            <span>{note}</span>
          </span>
        )}
      </button>
      <button
        type="button"
        className={css.action}
        aria-label={`${action} ${name}`}
        disabled={disabled}
        onClick={handleClick}
      >
        {action}
        <Icon name="chevron" size={16} />
      </button>
    </section>
  )
}
