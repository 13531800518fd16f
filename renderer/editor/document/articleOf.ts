import type { Editor } from '@tiptap/core'
import type { ArticleRecord, SavedArticle } from '../records'
import type { OpenArticle } from './OpenArticle'

const articles = new WeakMap<Editor, OpenArticle>()

export const setArticle = (editor: Editor, article: OpenArticle): void => void articles.set(editor, article)

/** The article in an editor: what stands around the text asks it to load and save. */
export function articleOf(editor: Editor): OpenArticle {
  const article = articles.get(editor)
  if (!article) throw new Error('This editor holds no article')
  return article
}

/** Null: nothing was stored. */
export const saveCurrentEditorContent = (editor: Editor): Promise<SavedArticle | null> => articleOf(editor).save()

export const reloadArticle = (editor: Editor, fileId: string): Promise<ArticleRecord | null> =>
  articleOf(editor).open(fileId)

/** Answers what the service says to it. Only what is stored is copied: save first. */
export const uploadArticleToPersonalSpace = (editor: Editor): Promise<string | null> =>
  articleOf(editor).uploadToPersonalSpace()
