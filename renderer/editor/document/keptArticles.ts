/**
 * What the service had not got when its page went, as with the end of the application. It is there again when its file is
 * opened, or is offered for copying if the file may have been written elsewhere since.
 */
import type { ServiceTime } from '../../../shared/service/editor'
import { placeOf } from '../../conversationList'
import { bringBack, KeptTexts, type PlacedText } from '../../shell/state/textsAcrossReloads'
import type { ArticleToSave } from '../records'

export interface UnsavedArticle {
  article: ArticleToSave
  /** When the text was stored that it has grown from. */
  basedOn?: ServiceTime
}

let findUnsaved = (): UnsavedArticle[] => []

/** Markdown and HTML get a line each, since the host is sent only what has changed in each line. */
const write = (one: UnsavedArticle): PlacedText => [placeOf(one.article.fileId), JSON.stringify(one, null, 1)]

export const keptArticles = new KeptTexts('articles', () => {
  return findUnsaved().map(write)
})

/** @param unsaved of all editors, the newest text of each file last */
export function keepArticles(unsaved: () => UnsavedArticle[]): void {
  findUnsaved = unsaved
  keptArticles.writeAtOnce()
}

/** Keeps a text whose editor has gone and that the user hasn't decided about. The returned function ends that. */
export const holdArticle = (article: ArticleToSave): (() => void) => keptArticles.hold(...write({ article }))

/** All that earlier pages have left of the file. */
export function takeKeptArticles(fileId: string): UnsavedArticle[] {
  const kept: UnsavedArticle[] = []
  const restore = (text: string): void => {
    const { article, basedOn } = JSON.parse(text) as UnsavedArticle
    kept.push({ article, basedOn })
  }
  bringBack(restore, keptArticles.take(placeOf(fileId)))
  return kept
}
