/** The words for kinds of files. */
import { SHEET_EXTS, SLIDE_EXTS } from '../../../shell/utilities/fileKinds'
import type { DrawnKind } from '../../../shell/ui/things/KindDrawing'
import { extBadge, formatArtifactSize, type TaskFileEntry } from '../fileEntries'
import { artifactCount } from '../galleryPlan'

/**
 * Several extensions share one word, as `doc` and `docx` do. The keys are lower case, and
 * `Thumbnail` uses the badge for an extension that isn't here.
 */
export const ARTIFACT_SHORT_LABELS: Readonly<Record<string, string>> = {
  png: 'PNG',
  jpg: 'JPG',
  jpeg: 'JPG',
  webp: 'IMG',
  gif: 'IMG',
  bmp: 'IMG',
  svg: 'IMG',
  image: 'IMG',
  md: 'MD',
  markdown: 'MD',
  txt: 'MD',
  html: 'HTML',
  htm: 'HTML',
  doc: 'DOCX',
  docx: 'DOCX',
  pdf: 'PDF',
  csv: 'CSV',
  ppt: 'PPT',
  pptx: 'PPT',
  xls: 'XLS',
  xlsx: 'XLSX',
}

/** What is counted in a file, by the names under which the service may tell it: the first one that is there holds. */
const sheets = { names: ['sheetCount', 'sheet_count', 'sheets'], unit: '个工作表' }
const slides = { names: ['slideCount', 'slide_count', 'slides'], unit: '页幻灯片' }
const pages = { names: ['pageCount', 'page_count', 'pages'], unit: '页' }
/**
 * An extension without an entry is counted in pages.
 */
const counts: Readonly<Record<string, typeof pages>> = { xlsx: sheets, xls: sheets, csv: sheets, pptx: slides }

function countText({ ext, raw }: TaskFileEntry): string {
  const { names, unit } = counts[ext] ?? pages
  // The first value that isn't null or undefined is taken before it is checked: a `sheetCount` of
  // 0 gives no text, even if `sheets` is a list of 3. With that list alone the text is `3 个工作表`.
  const count = artifactCount(names.map((name) => raw[name]).find((value) => value !== undefined && value !== null))
  return count === undefined ? '' : `${count} ${unit}`
}

/**
 * The order decides, and what matches no test is drawn as text.
 */
export function drawnKindOf(ext: string): DrawnKind {
  if (SHEET_EXTS.includes(ext)) return 'sheet'
  if (SLIDE_EXTS.includes(ext) || ext === 'ppt') return 'slides'
  return ext === 'html' || ext === 'htm' ? 'page' : 'text'
}

/**
 * Kinds that need their own words on the button; the others share a general one.
 */
const actions: Readonly<Record<string, string>> = { md: '查看全文', html: '打开网页' }

/** What the card of a document says. */
export function cardTexts(file: TaskFileEntry) {
  const { ext } = file
  // Empty when nothing usable is known; the filter below then drops it, so no separator is left
  // without a text.
  const count = countText(file)
  return {
    meta: [extBadge(ext), count, file.size || formatArtifactSize(file.raw)].filter(Boolean).join(' · '),
    action: actions[ext] ?? '点击查看',
  }
}
