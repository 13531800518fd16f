import type { WebContents } from '../contents/webContents'
import { Following } from './following'

/**
 * Live pictures of pages. Chromium makes the next one when `show` has resolved. They have one pixel for each unit of the
 * page: full pictures would be sharper on fine screens, but come too late for typing.
 */
export const followPictures = (show: (contents: WebContents, picture: string) => Promise<void>): Following =>
  new Following((contents) => {
    const { page } = contents
    const stopListening = contents.listenToPage({
      'Page.screencastFrame': ({ data, sessionId }) => {
        void show(contents, data).then(() => page.tell('Page.screencastFrameAck', { sessionId }))
      },
    })
    // without losses: texts stay sharp, and transparent pages transparent
    page.tell('Page.startScreencast', { format: 'png' })
    return () => {
      stopListening()
      if (!contents.isDestroyed()) page.tell('Page.stopScreencast')
    }
  })
