/*
 * Draws a small picture, or an icon with a short label for other kinds and for pictures that
 * failed.
 */
import { useState } from 'react'
import { loadable } from '../../../shell/loadable'
import { artifactIcon, extBadge, type TaskFileEntry } from '../fileEntries'
import { entryThumbnail, isImageEntry } from '../galleryPlan'
import { ARTIFACT_SHORT_LABELS } from './artifactTypes'
import css from './gallery.module.css'

/** A picture in small; the kind of a file that is none, or can't be loaded. */
export function Thumbnail({ file }: { file: TaskFileEntry }) {
  // Other kinds get their icon even if they have a thumbnail.
  const address = isImageEntry(file) ? loadable(entryThumbnail(file)) : undefined
  // Keeping the failed address instead of a flag gives a new address its own try.
  const [failed, setFailed] = useState<string>()
  if (address && address !== failed)
    return <img src={address} alt="" loading="lazy" decoding="async" onError={() => setFailed(address)} />
  return (
    <>
      <img className={css.kind} src={artifactIcon(file.ext)} alt="" />
      <small>{ARTIFACT_SHORT_LABELS[file.ext] ?? extBadge(file.ext)}</small>
    </>
  )
}
