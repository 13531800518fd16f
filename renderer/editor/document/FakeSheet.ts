import type { ArticleRecord } from '../records'
import type { ArticleText, Sheet } from './Sheet'

/** For tests: a sheet that holds plain text. */
export class FakeSheet implements Sheet {
  version: ArticleText = { title: '', content: '' }
  isEditable = true
  isUploading = false
  private shows = 0

  /** @param step as long as showing an article takes */
  constructor(private readonly step = async (): Promise<void> => {}) {}

  get isBlank(): boolean {
    return this.isAt({ title: '', content: '' })
  }

  isAt({ title, content }: ArticleText): boolean {
    return title === this.version.title && content === this.version.content
  }

  dropUploads(): void {
    this.isUploading = false
  }

  read(): ArticleText {
    return { ...this.version }
  }

  async prepare(): Promise<void> {}

  async show({ title = '', content = '' }: ArticleRecord): Promise<boolean> {
    const show = ++this.shows
    this.version = { title, content: content.slice(0, 3) }
    await this.step()
    if (show === this.shows) this.version = { title, content }
    return show === this.shows
  }

  clear(): void {
    this.shows++
    this.version = { title: '', content: '' }
  }

  showTitle(title: string): void {
    this.version = { ...this.version, title }
  }

  grow(content: string): void {
    this.version = { ...this.version, content }
  }

  setEditable(isEditable: boolean): void {
    this.isEditable = isEditable
  }

  takeSaved(): void {}

  /** As the user does it. */
  type(content: string): void {
    if (!this.isEditable) throw new Error('The sheet can’t be typed into')
    this.version = { ...this.version, content }
  }
}
