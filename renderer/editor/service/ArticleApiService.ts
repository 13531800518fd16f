/*
 * Ties the document's article calls to their endpoints, while the base class does the sending.
 * Reading and saving hand on mayRepeat, so the caller has a say before a repeat; copying to the
 * space passes none.
 */
import { editor } from '../../../shared/service/editor'
import type { ArticleService, ArticleToSave } from '../records'
import { BaseApiService } from './BaseApiService'

export class ArticleApiService extends BaseApiService implements ArticleService {
  getArticle({ fileId }: { fileId: string }, mayRepeat?: () => Promise<boolean>) {
    return this.call(editor.article, { path: { fileId }, query: {} }, { mayRepeat })
  }

  saveArticle(article: ArticleToSave, mayRepeat?: () => Promise<boolean>) {
    return this.call(editor.save, { body: article }, { mayRepeat })
  }

  uploadArticleToOss({ fileId }: { fileId: string }) {
    return this.call(editor.uploadToSpace, { body: { fileId } })
  }
}
