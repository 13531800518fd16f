/**
 * What the service had not got when its page went, as with the end of the application. It is there again when its file is
 * opened, unless the file was written elsewhere since.
 */
import type { ServiceTime } from '../../../shared/service/editor'
import { placeOf } from '../../conversationList'
import { keepTextsForReload, textsBeforeReload } from '../../shell/state/textsAcrossReloads'
import type { ArticleToSave } from '../records'

export interface UnsavedArticle {
  article: ArticleToSave
  /** When the text was stored that it has grown from. */
  basedOn?: ServiceTime
}

const ROOM = 'articles'
let before: Map<string, string> | undefined
const known = (): Map<string, string> => (before ??= textsBeforeReload(ROOM))

/** @param unsaved of all editors, the newest text of each file last */
export function keepArticles(unsaved: () => UnsavedArticle[]): void {
  keepTextsForReload(ROOM, () => [
    ...known(),
    ...unsaved().map((one): [string, string] => [placeOf(one.article.fileId), JSON.stringify(one)]),
  ])
}

/** @param storedAt when the service's text was stored */
export function takeKeptArticle(fileId: string, storedAt: ServiceTime | undefined): ArticleToSave | undefined {
  const kept = known().get(placeOf(fileId))
  if (!kept) return undefined
  known().delete(placeOf(fileId))
  try {
    const { article, basedOn } = JSON.parse(kept) as UnsavedArticle
    return basedOn === storedAt ? article : undefined
  } catch (error) {
    console.warn('A document that was kept for this page can’t be read', error)
    return undefined
  }
}
