import type { Editor } from '@tiptap/core'
import { onPush } from '../../shell/host'
import { keptArticles } from './keptArticles'
import type { OpenArticle } from './OpenArticle'
import { onNews, tellTabs } from './otherTabs'

const AUTOSAVE = 30_000

/** Saves by key, now and then, when another tab is shown, and when a picture got its size. Whoever closes the tab with unsaved text is asked. */
export function startSaving(article: OpenArticle, editor: Editor): () => void {
  const endKeeping = keepUnsaved(article, editor)
  const endSharing = shareWithOthers(article)
  const listening = new AbortController()
  const { signal } = listening
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 's' || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    void article.save()
  }
  const handleLeaving = (event: BeforeUnloadEvent): void => {
    if (!article.loss && !article.isUnsaved && !article.hasWaitingSaves) return
    event.preventDefault()
    void article.keep() // who stays finds it saved
  }
  document.addEventListener('keydown', handleKey, { signal })
  document.addEventListener('resize-image-complete', () => void article.save(), { signal })
  window.addEventListener('beforeunload', handleLeaving, { signal })
  const timer = setInterval(() => void article.keepQuietly(), AUTOSAVE)
  return () => {
    clearInterval(timer)
    listening.abort()
    endKeeping()
    endSharing()
  }
}

/**
 * Several tabs, and other computers, may show the same document: the tab in front asks the others to save, and takes what
 * they have.
 */
function shareWithOthers(article: OpenArticle): () => void {
  const endNews = onNews((news) => void (news ? article.takeNews(news.fileId, news.storedAt) : article.keep()))
  const endShows = onPush('tab:home-activated', () => {
    tellTabs(null)
    void article.readAgain()
  })
  const handleReturn = (): void => void article.readAfterAbsence()
  window.addEventListener('focus', handleReturn)
  return () => {
    endNews()
    endShows()
    window.removeEventListener('focus', handleReturn)
  }
}

/** Between two saves the text is kept on this machine. */
function keepUnsaved(article: OpenArticle, editor: Editor): () => void {
  article.keepForReload(true)
  const handleChange = (): void => article.noteChange()
  editor.on('update', handleChange).on('instanceContextUpdate', handleChange) // the title lies in the context
  // what was typed during a save has grown from another stored text once that save has ended
  const endSaves = article.store.subscribe(({ save }, before) => {
    if (before.save === 'running' && save !== 'running') keptArticles.writeAtOnce()
  })
  return () => {
    editor.off('update', handleChange).off('instanceContextUpdate', handleChange)
    endSaves()
    article.keepForReload(false)
  }
}
