/** The words for kinds of files. */
import { extBadge, formatArtifactSize, type TaskFileEntry } from '../fileEntries'
import { artifactCount } from '../galleryPlan'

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

interface CardCaption {
  eyebrow: string
  description: string
}

const ARTIFACT_CARD_EYEBROWS: Readonly<Record<string, CardCaption>> = {
  xlsx: { eyebrow: 'EXCEL WORKBOOK', description: '工作表与数据内容' },
  xls: { eyebrow: 'EXCEL WORKBOOK', description: '工作表与数据内容' },
  csv: { eyebrow: 'DATA TABLE', description: '表格与数据内容' },
  docx: { eyebrow: 'WORD DOCUMENT', description: '文档正文与排版内容' },
  md: { eyebrow: 'MARKDOWN DOCUMENT', description: 'Markdown 文档内容' },
  txt: { eyebrow: 'TEXT DOCUMENT', description: '文本文件内容' },
  pdf: { eyebrow: 'PDF DOCUMENT', description: 'PDF 文档内容' },
  pptx: { eyebrow: 'PRESENTATION', description: '演示文稿与幻灯片' },
  html: { eyebrow: 'WEB PAGE', description: 'HTML 页面内容' },
}
const anyFile: CardCaption = { eyebrow: 'FILE PREVIEW', description: '文件内容预览' }

/** What is counted in a file, by the names under which the service may tell it: the first one that is there holds. */
const sheets = { names: ['sheetCount', 'sheet_count', 'sheets'], unit: '个工作表' }
const slides = { names: ['slideCount', 'slide_count', 'slides'], unit: '页幻灯片' }
const pages = { names: ['pageCount', 'page_count', 'pages'], unit: '页' }
const counts: Readonly<Record<string, typeof pages>> = { xlsx: sheets, xls: sheets, csv: sheets, pptx: slides }

function countText({ ext, raw }: TaskFileEntry): string {
  const { names, unit } = counts[ext] ?? pages
  const count = artifactCount(names.map((name) => raw[name]).find((value) => value !== undefined && value !== null))
  return count === undefined ? '' : `${count} ${unit}`
}

const actions: Readonly<Record<string, string>> = { md: '查看全文', html: '打开网页' }

/** What the card of a document says. */
export function cardTexts(file: TaskFileEntry) {
  const { name, ext } = file
  const count = countText(file)
  const { eyebrow, description } = ARTIFACT_CARD_EYEBROWS[ext] ?? anyFile
  return {
    eyebrow,
    title: name.replace(/\.[^.]*$/, '') || name,
    note: count || description,
    meta: [extBadge(ext), count, file.size || formatArtifactSize(file.raw)].filter(Boolean).join(' · '),
    action: actions[ext] ?? '点击查看',
  }
}
