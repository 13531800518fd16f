import type { ArticleRecord, ArticleToSave, SavedArticle } from '../records'

export type ArticleText = Omit<ArticleToSave, 'fileId'>

/** What the text stands on: in the application, the editor. */
export interface Sheet {
  /** Another object as soon as title or text change. */
  readonly version: object
  /** Title and text are as they were in that version, be it after undo. */
  isAt(version: object): boolean
  readonly isBlank: boolean
  /** Files are on their way into the text, or couldn't be stored. */
  readonly isUploading: boolean
  /** Takes them out of the text. */
  dropUploads(): void
  read(): ArticleText
  /** Does most of the reading in steps, so that the page can be used meanwhile. */
  prepare(): Promise<void>
  /** Puts an article there, in steps. False: another text came in between. */
  show(article: ArticleRecord): Promise<boolean>
  clear(): void
  showTitle(title: string): void
  /** The beginning of a text that is still being written, in Markdown. */
  grow(markdown: string): void
  /** Holds for the title, too. */
  setEditable(isEditable: boolean): void
  takeSaved(saved: SavedArticle): void
}
