/**
 * Keeps what was typed on a desk and not sent. The pages' own storage can't do that: the browser writes it to the disk
 * only after many seconds, and a page that the host closes isn't told.
 */
import { join } from 'node:path'
import { app, type WebContents } from 'electron'
import { isOnRoute } from '../../shared/pageProgram'
import { answer, listen, programPage, safeSendToWebContents } from '../messages'
import { isRendererAddress, ownPages } from '../pages'
import { endsWithin } from '../startup/endsWithin'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { TypedTexts } from './TypedTexts'

/** How long a page may take to send its last texts, in milliseconds. Quitting needs the rest of its time to save them. */
const PATIENCE = { quitting: 1300, closing: 5000 }

/** In these the places are conversations. */
const ROOMS_OF_CONVERSATIONS = ['chat', 'work', 'unsent']

let known: TypedTexts | undefined
const texts = (): TypedTexts => (known ??= new TypedTexts(join(app.getPath('userData'), 'typed-texts.json')))

/** Resolves when the desks that are being closed have left their texts. */
let closing: Promise<unknown> = Promise.resolve()

export function installTypedTexts(): void {
  answer('typed:take', programPage, async ({ sender }) => {
    await closing
    if (sender.isDestroyed()) return []
    if (!texts().isHolder(sender.id)) releaseWhenLeft(sender)
    return texts().take(sender.id)
  })
  listen('typed:keep', programPage, ({ sender }, kept) => texts().keep(sender.id, kept.room, kept.texts))
  listen('conversations:changed', programPage, (_message, deleted = []) => {
    const ids = new Set(deleted.map(String))
    if (ids.size > 0)
      texts().forget(({ room, place }) => ROOMS_OF_CONVERSATIONS.includes(room) && ids.has(place.split('/')[1] ?? ''))
  })
  if (process.platform !== 'win32') return
  // Windows leaves no time after it has begun to end the user's session
  app.on('browser-window-created', (_event, window) => window.on('query-session-end', () => void flushTypedTexts()))
}

export const forgetTextsOfAccount = (account: string): void =>
  texts().forget(({ place }) => place.startsWith(`${account}/`))

/** A desk that is only loaded again, also after a crash, keeps its texts. */
function releaseWhenLeft(page: WebContents): void {
  const { id } = page
  const isDesk = (address: string): boolean => isRendererAddress(address) && isOnRoute(address, 'desk')
  const stopListening = whenDocumentEnds(page, () => {
    if (!page.isDestroyed() && isDesk(page.getURL())) return
    stopListening()
    texts().release(id)
  })
}

async function collectFrom(page: WebContents, patience: number): Promise<void> {
  let stop = (): void => {}
  const written = new Promise<void>((resolve) => {
    stop = listen(
      'typed:written',
      ({ sender }) => sender === page,
      () => resolve(),
    )
  })
  if (safeSendToWebContents(page, 'typed:write')) await endsWithin(patience, written)
  stop()
}

/** Closes the page; a desk first sends what was typed in its last second. */
export function closeKeepingTexts(page: WebContents): void {
  const { id } = page
  if (!texts().isHolder(id)) return page.close()
  const closed = collectFrom(page, PATIENCE.closing).then(() => {
    texts().release(id)
    if (!page.isDestroyed()) page.close()
  })
  closing = Promise.allSettled([closing, closed])
}

/** For quitting: resolves when the last texts of all desks are on the disk. */
export async function flushTypedTexts(): Promise<void> {
  const desks = ownPages('desk').filter(({ id }) => texts().isHolder(id))
  await Promise.all(desks.map((page) => collectFrom(page, PATIENCE.quitting)))
  await texts().whenSaved()
}
