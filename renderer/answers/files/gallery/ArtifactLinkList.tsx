/*
 * Lists files by name above the large card, in one titled list or, when a long list is unfolded,
 * grouped by type. The parent holds the unfolded state, and the plan functions decide what is
 * visible and whether there is a button.
 */
import { artifactIcon, extBadge, type TaskFileEntry } from '../fileEntries'
import { groupEntriesByType, isImageEntry, planVisibleLinks, VISIBLE_ARTIFACT_LINKS } from '../galleryPlan'
import css from './gallery.module.css'
import { isAvailable } from './galleryFiles'

interface ArtifactLinkListProps {
  files: readonly TaskFileEntry[]
  expanded: boolean
  onToggle: () => void
  onPreview: (file: TaskFileEntry) => void
}

/** The main files by name; many of them fold. The card of a single one names it already. */
export function ArtifactLinkList({ files, expanded, onToggle, onPreview }: ArtifactLinkListProps) {
  if (files.length < 2) return null
  const { visibleFiles, canToggle } = planVisibleLinks(files, expanded)
  // With 8 files the folded list shows the first 6 under one title, and the unfolded one shows all
  // 8 by type. With 4 files `expanded` changes nothing, since there is nothing to fold.
  const groups =
    expanded && canToggle ? groupEntriesByType(files) : [{ key: 'all', label: titleOf(files), files: visibleFiles }]
  return (
    <div className={css.links}>
      {groups.map((group) => (
        <section key={group.key}>
          <h4>{group.label}</h4>
          <ul>
            {group.files.map((file) => (
              <ArtifactLinkItem key={file.id} file={file} onPreview={onPreview} />
            ))}
          </ul>
        </section>
      ))}
      {canToggle && (
        <button type="button" className={css.toggle} aria-expanded={expanded} onClick={onToggle}>
          {expanded ? '收起产物列表' : `查看全部 ${files.length} 个产物`}
        </button>
      )}
    </div>
  )
}

function titleOf(files: readonly TaskFileEntry[]): string {
  // The order of these tests matters: pictures keep their title at any count, even when some are
  // folded away.
  if (files.every(isImageEntry)) return '图片：'
  if (files.length > VISIBLE_ARTIFACT_LINKS) return '部分产物：'
  // The set leaves each badge once. A single badge becomes the title, and differing ones lead to
  // the general title.
  const [label = '', ...others] = new Set(files.map(({ ext }) => extBadge(ext)))
  if (others.length > 0) return '产物:'
  return label === 'PPTX' ? 'PPT:' : `${label}:`
}

/**
 * A file with nothing behind its name stays in the list, but its button is disabled.
 */
const ArtifactLinkItem = ({ file, onPreview }: { file: TaskFileEntry; onPreview: (file: TaskFileEntry) => void }) => (
  <li>
    <button type="button" title={file.name} disabled={!isAvailable(file)} onClick={() => onPreview(file)}>
      <img src={artifactIcon(file.ext)} alt="" />
      <span>{file.name}</span>
    </button>
  </li>
)
