/*
 * Fetches a book's share key, builds the link from it and copies it with a line of invitation.
 * Each way to fail ends in the same message, so callers needn't wait or catch.
 */
import type { Id } from '../../../shared/service/endpoint'
import { copyFormats } from '../../markdown'
import { curProdHost } from '../../shell/environment'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { getStoryKey } from './booksApi'

const FAILED = '分享链接获取失败，请稍后重试'

/** Puts a link to a saved book on the clipboard. */
export async function shareBook(bookId: Id): Promise<void> {
  try {
    const key = await getStoryKey(bookId)
    const address = `${curProdHost}/storyshare?key=${encodeURIComponent(key ?? '')}`
    // Without a key nothing is copied, and the throw below leads into the common failure path.
    const isCopied = key && copyFormats({ 'text/plain': `分享我用BranticOndrel创作的绘本，快来看看：${address}` })
    if (!isCopied) throw new Error('There is no link to copy')
    void popups.message.success('分享链接已复制！')
  } catch (error) {
    tellFailure(error, FAILED)
  }
}
