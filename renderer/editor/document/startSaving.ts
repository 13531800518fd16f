import type { OpenArticle } from './OpenArticle'

const AUTOSAVE = 30_000

/** Saves by key, now and then, and when a picture got its size. Whoever closes the tab with unsaved text is asked. */
export function startSaving(article: OpenArticle): () => void {
  article.keepForReload(true)
  const listening = new AbortController()
  const { signal } = listening
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 's' || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    void article.save()
  }
  const handleLeaving = (event: BeforeUnloadEvent): void => {
    if (!article.isUnsaved) return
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
    article.keepForReload(false)
  }
}
