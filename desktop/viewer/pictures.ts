import type { WebContents } from '../contents/webContents'
import { Following } from './following'

type Show = (contents: WebContents, picture: string) => Promise<void>

/** By page: how each viewer shows it, and how to end its pictures. */
const films = new Map<WebContents, { shows: Set<Show>; end: () => void }>()

/**
 * Live pictures of pages. Chromium makes the next one when `show` has resolved in the quickest viewer. They have one pixel for each
 * unit of the page: full pictures would be sharper on fine screens, but come too late for typing.
 */
export const followPictures = (send: Show): Following =>
  new Following((contents) => {
    const show = newestOnly(send)
    const shows = films.get(contents)?.shows ?? new Set()
    film(contents, shows.add(show))
    return () => {
      shows.delete(show)
      film(contents, shows)
    }
  })

/** A viewer that is still busy gets the newest picture afterwards: it may have stopped hearing, and holds up no other. */
function newestOnly(show: Show): Show {
  let next: string | undefined
  let showing: Promise<void> | undefined
  const showAll = async (contents: WebContents): Promise<void> => {
    while (next !== undefined) {
      const picture = next
      next = undefined
      await show(contents, picture)
    }
    showing = undefined
  }
  return (contents, picture) => {
    next = picture
    return (showing ??= showAll(contents))
  }
}

/** Begins anew, so that who has just come gets a picture of a page that stands still. */
function film(contents: WebContents, shows: Set<Show>): void {
  films.get(contents)?.end()
  films.delete(contents)
  if (shows.size === 0 || contents.isDestroyed()) return
  const { page } = contents
  let newest = 0
  const stopListening = contents.listenToPage({
    'Page.screencastFrame': ({ data, metadata: { timestamp = 0 }, sessionId }) => {
      const acknowledge = (): void => page.tell('Page.screencastFrameAck', { sessionId })
      // several are on their way at once, and may come in the wrong order. One that is much older tells of a clock set back
      if (timestamp < newest && newest - timestamp <= 1) return acknowledge()
      newest = timestamp
      void Promise.race([...shows].map((show) => show(contents, data))).then(acknowledge)
    },
  })
  page.tell('Page.startScreencast', {
    format: 'png', // without losses: texts stay sharp, and transparent pages transparent
    sendLastFrame: true, // else a page that changes quickly and then stands still is shown as it was before
  })
  const end = (): void => {
    stopListening()
    if (!contents.isDestroyed()) page.tell('Page.stopScreencast')
  }
  films.set(contents, { shows, end })
}
