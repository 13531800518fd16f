/**
 * What was typed and not sent outlives its page. After a reload, as when a sign-in has ended, it is in the storage of the
 * tab. When the tab or the application ends it goes to the storage of all, from which the next desk takes it. The places
 * name the account: nobody else finds the texts.
 */
const entryOf = (room: string): string => `typed/${room}`

function read(storage: Storage, room: string): [string, string][] {
  try {
    return JSON.parse(storage.getItem(entryOf(room)) ?? '[]') as [string, string][]
  } catch (error) {
    console.warn('What was typed before the page was loaded can’t be read', error)
    return []
  }
}

/** What waits in each room; undefined while the room isn't shown. */
const rooms = new Map<string, (() => [string, string][]) | undefined>()

export function textsBeforeReload(room: string): Map<string, string> {
  const texts = read(sessionStorage, room)
  // other windows show the same rooms, but nobody looks there for a text that was left on the desk
  if (!location.hash.startsWith('#/desk')) return new Map(texts)
  const all = new Map([...read(localStorage, room), ...texts])
  // this page may be loaded again before its room is shown
  sessionStorage.setItem(entryOf(room), JSON.stringify([...all]))
  localStorage.removeItem(entryOf(room))
  // nor must it be shown at all before the application ends
  if (!rooms.has(room)) rooms.set(room, undefined)
  window.addEventListener('pagehide', leave)
  return all
}

function textsOf(room: string): [string, string][] | undefined {
  try {
    return rooms
      .get(room)?.()
      .filter(([, text]) => text)
  } catch (error) {
    reportError(error) // the other rooms keep theirs
    return undefined
  }
}

/** A document may be larger than what a storage takes: then the largest text is left out, and the others are kept. */
function write(storage: Storage, room: string, texts: readonly [string, string][]): void {
  const kept = [...new Map(texts)].toSorted(([, one], [, other]) => one.length - other.length)
  for (let isWritten = false; !isWritten;) {
    try {
      storage.setItem(entryOf(room), JSON.stringify(kept))
      isWritten = true
    } catch (error) {
      console.warn('A text is too long to be kept for the next page', error)
      isWritten = !kept.pop()
    }
  }
}

const sizeOf = (texts: readonly [string, string][] = []): number =>
  texts.reduce((size, [, text]) => size + text.length, 0)

function leave(): void {
  const byRoom = [...rooms.keys()].map((room) => [room, textsOf(room)] as const)
  // all rooms share the storage: the small ones come first
  for (const [room, texts] of byRoom.toSorted(([, one], [, other]) => sizeOf(one) - sizeOf(other))) {
    if (texts) write(sessionStorage, room, texts)
    // another tab may have left something, too
    const all = new Map([...read(localStorage, room), ...read(sessionStorage, room)])
    if (all.size > 0) write(localStorage, room, [...all])
  }
}

/** @param texts all that wait, by their places. The returned function ends that. */
export function keepTextsForReload(room: string, texts: () => [string, string][]): () => void {
  rooms.set(room, texts)
  window.addEventListener('pagehide', leave)
  return () => {
    const waiting = textsOf(room)
    if (waiting) write(sessionStorage, room, waiting) // what has been sent since must not come back
    if (rooms.get(room) === texts) rooms.set(room, undefined)
  }
}

/** Another version of the application may have written it in another form: what can be read of it comes back. */
export function bringBack(draft: { restore: (kept: string) => void }, kept: string | undefined): void {
  if (!kept) return
  try {
    draft.restore(kept)
  } catch (error) {
    console.warn('A question that was kept for this page can’t be read whole', error)
  }
}
