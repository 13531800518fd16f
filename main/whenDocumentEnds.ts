import type { WebContents } from 'electron'

/** Another document takes its place, its process ends, or its window or view closes. The page itself can't tell any of it. */
const ENDS = ['did-navigate', 'render-process-gone', 'destroyed'] as const

/** Calls `end` whenever a document of the page has ended, until the returned function is called. */
export function whenDocumentEnds(page: WebContents, end: () => void): () => void {
  const handleEnd = (): void => end()
  for (const name of ENDS) page.on(name as 'destroyed', handleEnd)
  return () => {
    for (const name of ENDS) page.off(name as 'destroyed', handleEnd)
  }
}
