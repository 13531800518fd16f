/**
 * What was typed and not sent outlives a reload of its page, as after a sign-in that has ended. It lies in the storage of
 * the tab, which ends with it. The places name the account: nobody else finds the texts.
 */
const entryOf = (room: string): string => `typed/${room}`

export function textsBeforeReload(room: string): Map<string, string> {
  try {
    return new Map(JSON.parse(sessionStorage.getItem(entryOf(room)) ?? '[]') as [string, string][])
  } catch (error) {
    console.warn('What was typed before the page was loaded can’t be read', error)
    return new Map()
  }
}

/** @param texts all that wait, by their places. The returned function ends that. */
export function keepTextsForReload(room: string, texts: () => [string, string][]): () => void {
  const keep = (): void => sessionStorage.setItem(entryOf(room), JSON.stringify(texts().filter(([, text]) => text)))
  window.addEventListener('pagehide', keep)
  return () => {
    window.removeEventListener('pagehide', keep)
    keep() // what has been sent since must not come back
  }
}
