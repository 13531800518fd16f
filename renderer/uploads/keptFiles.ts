/**
 * Files that could not be uploaded, for the page that comes after this one: a draft outlives a reload, but knows only
 * their names. They lie in a database of the page program until they have arrived or were taken out. What is left of deleted
 * conversations and accounts goes with the first start after a day.
 */
const STORE = 'failed'
const LONGEST_MS = 24 * 60 * 60 * 1000
/** In bytes: each is a copy on the user's disk. */
const LARGEST = 200 * 1024 * 1024

interface Kept {
  file: File
  since: number
}

const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('The database gave no reason'))
  })

let opened: Promise<IDBDatabase> | undefined

function open(): Promise<IDBDatabase> {
  const request = indexedDB.open('uploads', 1)
  request.onupgradeneeded = () => void request.result.createObjectStore(STORE)
  return answerOf(request)
}

async function entries(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  const database = await (opened ??= open())
  return database.transaction(STORE, mode).objectStore(STORE)
}

export async function keepFile(id: string, file: File): Promise<void> {
  if (file.size > LARGEST) return
  const kept: Kept = { file, since: Date.now() }
  await answerOf((await entries('readwrite')).put(kept, id))
}

export async function findKeptFile(id: string): Promise<File | undefined> {
  const kept = (await answerOf((await entries('readonly')).get(id))) as Kept | undefined
  return kept?.file
}

export async function dropKeptFile(id: string): Promise<void> {
  await answerOf((await entries('readwrite')).delete(id))
}

/** To be called at each start: nobody else asks for files whose draft has gone. */
export async function dropOldFiles(): Promise<void> {
  const request = (await entries('readwrite')).openCursor()
  request.onsuccess = () => {
    const entry = request.result
    if (!entry) return
    if ((entry.value as Kept).since < Date.now() - LONGEST_MS) entry.delete()
    entry.continue()
  }
}
