/** A viewer for each kind of file. None of their code is there before the first file of its kind. */
import { type ComponentType, lazy } from 'react'
import {
  IMAGE_EXTS,
  MARKDOWN_EXTS,
  SHEET_EXTS,
  SLIDE_EXTS,
  TEXT_EXTS,
  WORD_EXTS,
} from '../../shell/utilities/fileKinds'

export interface ViewerProps {
  name: string
  /** In lower case. */
  ext: string
  /** `readBytes` and `readTexts` read it without holding the page up. */
  data: Blob
  /** The reader sees the beginning. */
  onDrawn: () => void
  /** An `UnreadableFile`; anything else counts as damage. */
  onFail: (error: unknown) => void
}

interface FileViewer {
  Viewer: ComponentType<ViewerProps>
  /** The largest file that it takes, in bytes. */
  limit: number
}

const MB = 1024 * 1024
const viewers: readonly (FileViewer & { exts: readonly string[] })[] = [
  { exts: IMAGE_EXTS, Viewer: lazy(() => import('./PictureView')), limit: 100 * MB },
  { exts: WORD_EXTS, Viewer: lazy(() => import('./WordView')), limit: 50 * MB },
  { exts: SHEET_EXTS, Viewer: lazy(() => import('./SheetView')), limit: 50 * MB },
  { exts: MARKDOWN_EXTS, Viewer: lazy(() => import('./MarkdownView')), limit: 2 * MB },
  { exts: TEXT_EXTS, Viewer: lazy(() => import('./TextView')), limit: 10 * MB },
  { exts: SLIDE_EXTS, Viewer: lazy(() => import('./SlidesView')), limit: 100 * MB },
  { exts: ['pdf'], Viewer: lazy(() => import('./PdfView')), limit: 200 * MB },
  { exts: ['html'], Viewer: lazy(() => import('./WebPageView')), limit: 10 * MB },
]

export function viewerOf(extension: string): FileViewer {
  const found = viewers.find(({ exts }) => exts.includes(extension))
  if (!found) throw new Error(`No viewer for ${extension}`)
  return found
}
