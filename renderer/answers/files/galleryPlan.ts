/** Which of a task's files a gallery shows, and how. */
import { IMAGE_EXTS } from '../../shell/utilities/fileKinds'
import { fieldOf, type TaskFileEntry } from './fileEntries'

export const GALLERY_IMAGE_EXTS = IMAGE_EXTS

interface LinkGroup {
  key: string
  label: string
  extensions: readonly string[]
}

/**
 * The order here is the order on screen. Each group filters the whole list, so an extension named
 * in two groups would show its files twice.
 */
export const ARTIFACT_LINK_GROUPS: readonly LinkGroup[] = [
  { key: 'image', label: '图片：', extensions: GALLERY_IMAGE_EXTS },
  { key: 'ppt', label: 'PPT：', extensions: ['ppt', 'pptx'] },
  { key: 'html', label: 'HTML：', extensions: ['html', 'htm'] },
  { key: 'word', label: 'Word 文档：', extensions: ['doc', 'docx'] },
  { key: 'excel', label: 'Excel：', extensions: ['xls', 'xlsx'] },
  { key: 'text', label: 'Markdown / 文本：', extensions: ['md', 'markdown', 'txt'] },
  { key: 'pdf', label: 'PDF：', extensions: ['pdf'] },
  { key: 'csv', label: 'CSV：', extensions: ['csv'] },
]
/**
 * Takes the entries that no group above has claimed.
 */
const OTHERS = { key: 'other', label: '其他文件：' }
/**
 * Both the cut of a folded list and the limit above which it can be folded.
 */
export const VISIBLE_ARTIFACT_LINKS = 6

/**
 * `PNG` and `png` count as one, and an empty extension becomes `default`.
 */
const extOf = ({ ext }: TaskFileEntry): string => (ext || 'default').toLowerCase()

export const isImageEntry = (entry: TaskFileEntry): boolean => GALLERY_IMAGE_EXTS.includes(extOf(entry))
/**
 * The flag comes in two spellings and as true, 1 or 'true'. `isPrimary` wins unless it is null or
 * undefined: false there beats a true `is_primary`.
 */
export const isPrimaryEntry = ({ raw }: TaskFileEntry): boolean =>
  [true, 1, 'true'].some((value) => (raw.isPrimary ?? raw.is_primary) === value)

export const entryThumbnail = ({ raw }: TaskFileEntry): string => fieldOf(raw, 'thumbnailUrl', 'thumbnail_url')
/**
 * Groups without files are dropped, and within a group the entries keep their order.
 */
export function groupEntriesByType(entries: readonly TaskFileEntry[]) {
  const groups = ARTIFACT_LINK_GROUPS.map(({ key, label, extensions }) => ({
    key,
    label,
    files: entries.filter((entry) => extensions.includes(extOf(entry))),
  }))
  // Entries are remembered by identity, so two with the same name are still told apart.
  const grouped = new Set(groups.flatMap(({ files }) => files))
  return [...groups, { ...OTHERS, files: entries.filter((entry) => !grouped.has(entry)) }].filter(
    ({ files }) => files.length > 0,
  )
}

/**
 * 8 entries give 6 visible, 2 hidden and a toggle; unfolded they give 8, 0 and still a toggle,
 * because it depends on the full count. Otherwise the list couldn't be folded again.
 */
export function planVisibleLinks(entries: readonly TaskFileEntry[], expanded: boolean) {
  const visibleFiles = expanded ? entries : entries.slice(0, VISIBLE_ARTIFACT_LINKS)
  return {
    visibleFiles,
    hiddenCount: entries.length - visibleFiles.length,
    canToggle: entries.length > VISIBLE_ARTIFACT_LINKS,
  }
}

/** The entry with the id, else the first one. */
export function findEntry(entries: readonly TaskFileEntry[], id: string) {
  // An unknown id gives -1, which `Math.max` lifts to 0. An empty list keeps -1, and `file` is
  // then undefined.
  const index =
    entries.length === 0
      ? -1
      : Math.max(
          entries.findIndex((entry) => entry.id === id),
          0,
        )
  return { file: entries[index], index }
}

/** A number of pages, slides or sheets, from a list of them or a figure. */
export function artifactCount(value: unknown): number | undefined {
  // A list counts by its length and '12' becomes 12; a value of any other type becomes 0 and so
  // gives no count.
  const count = Array.isArray(value)
    ? value.length
    : typeof value === 'string' || typeof value === 'number'
      ? Number(value)
      : 0
  // Rejects 0, negative numbers, fractions such as '3.5', and NaN from a text that is no number.
  return Number.isInteger(count) && count > 0 ? count : undefined
}

export type GalleryMode = 'no_primary' | 'single_primary' | 'multiple_primary_same_type' | 'multiple_primary_mixed_type'

export function galleryMode(primary: readonly TaskFileEntry[]): GalleryMode {
  if (primary.length === 0) return 'no_primary'
  if (primary.length === 1) return 'single_primary'
  // Extensions are compared, not groups: a `jpg` and a `png` are mixed here, although both are
  // pictures.
  return new Set(primary.map(extOf)).size === 1 ? 'multiple_primary_same_type' : 'multiple_primary_mixed_type'
}

/**
 * The lists and the flags come from the same entries in one call, so they agree with each other.
 */
export interface ArtifactGalleryPlan {
  mode: GalleryMode
  primaryFiles: TaskFileEntry[]
  secondaryFiles: TaskFileEntry[]
  visibleFiles: TaskFileEntry[]
  hiddenCount: number
  canToggleSecondary: boolean
  primaryFilesAreAllImages: boolean
  useUnifiedPrimaryGallery: boolean
  useImagePrimaryPreview: boolean
  usePrimaryTrack: boolean
}

/**
 * Splits the entries by their flag and derives the rest from the two halves. One primary picture
 * and 2 other files give `single_primary`, a toggle, 2 hidden while folded, and no image preview,
 * which needs at least two primary files.
 */
export function planArtifactGallery(entries: readonly TaskFileEntry[], showSecondary: boolean): ArtifactGalleryPlan {
  const primaryFiles = entries.filter(isPrimaryEntry)
  const secondaryFiles = entries.filter((entry) => !isPrimaryEntry(entry))
  const isSeveral = primaryFiles.length > 1
  // `every` is true for an empty list, hence the check of the length.
  const primaryFilesAreAllImages = primaryFiles.length > 0 && primaryFiles.every(isImageEntry)
  return {
    mode: galleryMode(primaryFiles),
    primaryFiles,
    secondaryFiles,
    visibleFiles: showSecondary ? [...primaryFiles, ...secondaryFiles] : primaryFiles,
    hiddenCount: showSecondary ? 0 : secondaryFiles.length,
    canToggleSecondary: secondaryFiles.length > 0,
    primaryFilesAreAllImages,
    useUnifiedPrimaryGallery: isSeveral,
    useImagePrimaryPreview: isSeveral && primaryFilesAreAllImages,
    usePrimaryTrack: primaryFiles.length === 1 || (isSeveral && !primaryFilesAreAllImages),
  }
}
