/** The service's client has told the user why a call failed: here that is null. */
import type { ArticleRecord, ArticleService, ArticleToSave, SavedArticle } from '../records'

/** @param isQuiet without a connection it isn't tried again, and the user isn't told */
export async function fetchArticle(
  fileId: string,
  service: ArticleService,
  isQuiet = false,
): Promise<ArticleRecord | null> {
  try {
    const { code, message, data } = await service.getArticle({ fileId }, async () => !isQuiet)
    if (code === 200 && data) return data
    console.error('获取文章失败:', message)
  } catch (error) {
    console.error('获取文章时发生错误:', error)
  }
  return null
}

export async function sendArticle(
  article: ArticleToSave,
  service: ArticleService,
  mayRepeat: () => Promise<boolean>,
): Promise<SavedArticle | null> {
  try {
    const { code, message, data } = await service.saveArticle(article, mayRepeat)
    if (code === 200) return data ?? {}
    console.error('保存文章失败:', message)
  } catch (error) {
    console.error('保存文章时发生错误:', error)
  }
  return null
}
