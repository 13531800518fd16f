/** What the application's tabs tell each other, since several may show the same document. */
import type { ServiceTime } from '../records'

/** Null: whoever has text that isn't saved is to save it. */
type News = { fileId: string; storedAt: ServiceTime } | null

let channel: BroadcastChannel | undefined
/** One for the whole page, which thus doesn't hear itself. */
const openChannel = (): BroadcastChannel => (channel ??= new BroadcastChannel('articles'))

export const tellTabs = (news: News): void => openChannel().postMessage(news)

export function onNews(listener: (news: News) => void): () => void {
  const listening = new AbortController()
  openChannel().addEventListener('message', ({ data }: MessageEvent<News>) => listener(data), listening)
  return () => listening.abort()
}
