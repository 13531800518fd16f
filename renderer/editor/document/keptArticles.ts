/**
 * What the service had not got when its page went, as with the end of the application. It is there again when its file is
 * opened, unless the file was written elsewhere since.
 */
import type { ServiceTime } from '../../../shared/service/editor'
import { placeOf } from '../../conversationList'
import { bringBack, KeptTexts } from '../../shell/state/textsAcrossReloads'
import type { ArticleToSave } from '../records'

export interface UnsavedArticle {
  article: ArticleToSave
  /** When the text was stored that it has grown from. */
  basedOn?: ServiceTime
}

let findUnsaved = (): UnsavedArticle[] => []

export const keptArticles = new KeptTexts('articles', () => {
  const newest = new Map(findUnsaved().map((one) => [placeOf(one.article.fileId), one]))
  // Markdown and HTML get a line each, since the host is sent only what has changed in each line
  return [...newest].map(([place, one]) => [place, JSON.stringify(one, null, 1)])
})

/** @param unsaved of all editors, the newest text of each file last */
export function keepArticles(unsaved: () => UnsavedArticle[]): void {
  findUnsaved = unsaved
  keptArticles.writeAtOnce()
}

/** @param storedAt when the service's text was stored */
export function takeKeptArticle(fileId: string, storedAt: ServiceTime | undefined): ArticleToSave | undefined {
  const kept: UnsavedArticle[] = []
  bringBack((text) => kept.push(JSON.parse(text) as UnsavedArticle), keptArticles.take(placeOf(fileId)))
  return kept.findLast(({ basedOn }) => basedOn === storedAt)?.article
}
