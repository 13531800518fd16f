import type { ArticleRecord, ArticleToSave, ServiceTime } from '../records'

/** When a text was stored that never was: whatever the service has is newer. */
const NEVER = 0

/** The texts of a file that have grown from each other on this machine, and the stored one from which all of them have. */
export class Lineage {
  /** The service may have them, and hasn't told so. */
  private expected: ArticleToSave[] = []

  /** @param stored the newest that the service has of it. Without a time, whatever it has counts as that. */
  constructor(private stored: ArticleRecord = {}) {}

  get storedAt(): ServiceTime | undefined {
    return this.stored.uploadTime
  }

  /** Whether the service has told of a text that isn't the newest it has of these. */
  isOlderThan(storedAt: ServiceTime | undefined): boolean {
    return isNewer(storedAt, this.storedAt)
  }

  /** The stored text is one of these: then it is no news. */
  includes(stored: ArticleRecord): boolean {
    return !this.isOlderThan(stored.uploadTime) || [this.stored, ...this.expected].some((one) => isSame(one, stored))
  }

  /** From now on the service may have this one, too. */
  expect(article: ArticleToSave): void {
    this.expected.push(article)
  }

  /** An older version that was wanted back couldn't be stored. What was written on it mustn't go over whatever is there. */
  uproot(): void {
    if (this.storedAt === undefined) this.stored = { uploadTime: NEVER }
  }

  /** What comes next is written over this stored text. */
  take(stored: ArticleRecord): void {
    this.stored = stored
    this.expected = []
  }
}

/** A time that the service doesn't tell counts as no newer text. */
export const isNewer = (stored: ServiceTime | undefined, known: ServiceTime | undefined): boolean =>
  stored !== undefined && known !== undefined && stored !== known

/** In words and formatting. */
export const isSame = (one: ArticleRecord, other: ArticleRecord): boolean =>
  (['title', 'content', 'richContent'] as const).every((part) => (one[part] ?? '') === (other[part] ?? ''))
