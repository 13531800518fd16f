/** The outline of a deck as the user changes it: each change gives a new list, in which the untouched chapters stay the same objects. */
import { firstText, listOfFields } from '../conversation'
import type { PptChapter } from '../../shared/service/slides'
import { asItCame } from '../../shared/nulls'

export interface Titles {
  title: string
  subTitle: string
}

/** Of titles, in characters. */
export const TITLE_LIMIT = 30

/** What can't be read is left out. Entries are told apart by their ids, so each gets one of its own. */
export function readChapters(chapters: unknown): PptChapter[] {
  const known = new Set<string>()
  const idOf = (id: unknown): PptChapter['id'] => {
    const isUsable = (typeof id === 'string' && id !== '') || typeof id === 'number'
    const own = isUsable && !known.has(String(id)) ? id : crypto.randomUUID()
    known.add(String(own))
    return own
  }
  const read = (list: unknown, hasPages: boolean): PptChapter[] =>
    listOfFields(list).map((entry) => ({
      ...asItCame(entry),
      id: idOf(entry.id),
      chapterTitle: firstText(entry.chapterTitle),
      chapterContents: hasPages ? read(entry.chapterContents, false) : [],
    }))
  return read(chapters, true)
}

const changeAt = <Item>(list: readonly Item[], index: number, change: (item: Item) => Item): Item[] =>
  list.map((item, at) => (at === index ? change(item) : item))

const withPages = (outline: readonly PptChapter[], chapter: number, change: (pages: PptChapter[]) => PptChapter[]) =>
  changeAt(outline, chapter, (one) => ({ ...one, chapterContents: change(one.chapterContents) }))

/** Where a chapter stands, or a page in its chapter. */
export interface Place {
  chapter: number
  page?: number
}

export function rename(outline: PptChapter[], { chapter, page }: Place, chapterTitle: string): PptChapter[] {
  const change = (one: PptChapter): PptChapter => ({ ...one, chapterTitle })
  if (page === undefined) return changeAt(outline, chapter, change)
  return withPages(outline, chapter, (pages) => changeAt(pages, page, change))
}

export const remove = (outline: PptChapter[], { chapter, page }: Place): PptChapter[] =>
  page === undefined ? outline.toSpliced(chapter, 1) : withPages(outline, chapter, (pages) => pages.toSpliced(page, 1))

/** Chapters move among chapters, pages also into another chapter. `to` is the place that it has afterwards. */
export function move(outline: PptChapter[], from: Place, to: Place): PptChapter[] {
  if (from.page === undefined || to.page === undefined) {
    const moved = from.page === to.page && outline[from.chapter]
    return moved ? outline.toSpliced(from.chapter, 1).toSpliced(to.chapter, 0, moved) : outline
  }
  const moved = outline[from.chapter]?.chapterContents[from.page]
  if (!moved || !outline[to.chapter]) return outline
  return withPages(remove(outline, from), to.chapter, (pages) => pages.toSpliced(to.page!, 0, moved))
}

const DIGITS = '零一二三四五六七八九'.split('')

/** 一, 十二, 三十 in Chinese, digits in English. */
export function formatChapterOrdinal(ordinal: number, locale: 'zh' | 'en'): string {
  if (locale === 'en' || ordinal >= 100) return String(ordinal)
  const [tens, ones] = [Math.floor(ordinal / 10), ordinal % 10]
  if (tens === 0) return DIGITS[ones]!
  return `${tens > 1 ? DIGITS[tens] : ''}十${ones ? DIGITS[ones] : ''}`
}
