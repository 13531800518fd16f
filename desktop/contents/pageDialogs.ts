import { EventEmitter } from 'node:events'
import type { EventHandlers, Protocol } from '../chromium/protocol'
import { shellEvent } from '../shellObject'
import { dialog, runWithBoxes } from '../system/dialog'
import type { WebContents } from './webContents'

/** Boxes that a page opens with `alert` and `confirm`. The page waits for the answer; the host doesn't. */
export const answerPageDialogs = (contents: WebContents): EventHandlers => ({
  'Page.javascriptDialogOpening': (opening) =>
    void decide(contents, opening).then((accept) =>
      // a tool may have closed it already
      contents.page.sendNow('Page.handleJavaScriptDialog', { accept }).catch(() => {}),
    ),
})

async function decide(
  contents: WebContents,
  { type, message }: Protocol.Page.javascriptDialogOpeningPayload,
): Promise<boolean> {
  if (type === 'beforeunload') {
    // the page stays unless the host insists
    const event = shellEvent()
    await runWithBoxes(() => EventEmitter.prototype.emit.call(contents, 'will-prevent-unload', event))
    return event.defaultPrevented
  }
  // the real shell has no `prompt`
  if (type === 'prompt') return false
  const buttons = type === 'confirm' ? ['OK', 'Cancel'] : ['OK']
  const { response } = await dialog.showMessageBox({ message, buttons, cancelId: buttons.length - 1 })
  return response === 0
}
