/*
 * Stands in for the real sheet with plain strings, so that tests can follow an article without an
 * editor. Formatting is a mark within the text, which read() strips from the content and keeps in
 * richContent. Showing an article takes two steps with a wait between them, and a counter lets a
 * later show or clear overrule one that still waits.
 */
import type { ArticleRecord } from '../records'
import type { ArticleText, Sheet } from './Sheet'

interface Version {
  title: string
  /** With its formatting: " *" and a number. */
  text: string
}

/** For tests: a sheet that holds plain text, and formatting as marks in it. */
export class FakeSheet implements Sheet {
  version: Version = { title: '', text: '' }
  isEditable = true
  isUploading = false
  private shows = 0

  /** @param step as long as showing an article takes */
  constructor(private readonly step = async (): Promise<void> => {}) {}

  /**
   * A title alone is enough to make the sheet not blank.
   */
  get isBlank(): boolean {
    return this.isAt({ title: '', text: '' })
  }

  isAt({ title, text }: Version): boolean {
    return title === this.version.title && text === this.version.text
  }

  dropUploads(): void {
    this.isUploading = false
  }

  /**
   * "old A *1" gives the content "old A" and the richContent "old A *1". An empty text has no
   * richContent at all.
   */
  read(): ArticleText {
    const { title, text } = this.version
    return { title, content: text.replaceAll(/ \*\d+/g, ''), ...(text && { richContent: text }) }
  }

  async prepare(): Promise<void> {}

  /**
   * The first three characters appear at once, as a half-built document would, and the rest after
   * the step. If another show or a clear came in between, the rest is dropped and the answer is
   * false.
   */
  async show({ title = '', content = '', richContent }: ArticleRecord): Promise<boolean> {
    const show = ++this.shows
    const text = richContent || content
    this.version = { title, text: text.slice(0, 3) }
    await this.step()
    if (show === this.shows) this.version = { title, text }
    return show === this.shows
  }

  /**
   * Counting up makes a show that still waits find itself outdated, so it can't fill the sheet
   * again.
   */
  clear(): void {
    this.shows++
    this.version = { title: '', text: '' }
  }

  showTitle(title: string): void {
    this.version = { ...this.version, title }
  }

  /**
   * Unlike type(), this also works while the sheet is locked.
   */
  grow(text: string): void {
    this.version = { ...this.version, text }
  }

  setEditable(isEditable: boolean): void {
    this.isEditable = isEditable
  }

  takeSaved(): void {}

  /** As the user does it. */
  type(text: string): void {
    // Throws instead of ignoring the text, so a test that types at a moment when the user couldn't
    // fails.
    if (!this.isEditable) throw new Error('The sheet can’t be typed into')
    this.version = { ...this.version, text }
  }
}
