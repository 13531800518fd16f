import type { Protocol } from '../chromium/protocol'
import type { WebContents } from '../contents/webContents'
import { Following, sharedSwitch } from './following'

type MouseEvent = Protocol.Input.dispatchMouseEventParameters

interface Drag {
  data: Protocol.Input.DragData
  entered: boolean
}

/** What is being dragged within a page: from then on the mouse brings drag events instead of its own. */
const drags = new WeakMap<WebContents, Drag>()

const interceptDrags = sharedSwitch((contents, enabled) => contents.page.tell('Input.setInterceptDrags', { enabled }))

export const followDrags = (): Following =>
  new Following((contents) => {
    const stopListening = contents.listenToPage({
      'Input.dragIntercepted': ({ data }) => drags.set(contents, { data, entered: false }),
    })
    const letGo = interceptDrags(contents)
    return () => {
      stopListening()
      letGo()
    }
  })

/** Answers whether the event belonged to a drag. */
export async function continueDrag(contents: WebContents, { type, x, y, modifiers }: MouseEvent): Promise<boolean> {
  const drag = drags.get(contents)
  if (!drag) return false
  const tell = (step: 'dragEnter' | 'dragOver' | 'drop'): Promise<unknown> =>
    contents.page.send('Input.dispatchDragEvent', { type: step, x, y, data: drag.data, modifiers })
  if (!drag.entered) await tell('dragEnter')
  drag.entered = true
  await tell('dragOver')
  if (type !== 'mouseReleased') return true
  await tell('drop')
  drags.delete(contents)
  // the page's button must come up too
  return false
}
