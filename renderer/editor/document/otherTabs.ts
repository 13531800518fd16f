/** What the application's tabs tell each other, since several may show the same document. */
interface News {
  /** The file whose text the service has just taken. Without one: whoever has text that isn't saved is to save it. */
  saved?: string
}

let channel: BroadcastChannel | undefined
/** One for the whole page, which thus doesn't hear itself. */
const openChannel = (): BroadcastChannel => (channel ??= new BroadcastChannel('articles'))

export const tellTabs = (news: News): void => openChannel().postMessage(news)

export function onNews(listener: (news: News) => void): () => void {
  const listening = new AbortController()
  openChannel().addEventListener('message', ({ data }: MessageEvent<News>) => listener(data), listening)
  return () => listening.abort()
}
