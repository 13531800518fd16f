import { EventEmitter } from 'node:events'
import type { WebPreferences } from 'electron'
import type { EventHandlers, Protocol } from '../chromium/protocol'
import { shellEvent } from '../shellObject'
import { dialog, runWithBoxes } from '../system/dialog'
import type { WebContents } from './webContents'

type SafeDialogs = Pick<WebPreferences, 'safeDialogs' | 'safeDialogsMessage'>

/** What a site has shown. */
interface Shown {
  count: number
  /** The user wants no more of them. */
  isEnough: boolean
}

/** Boxes that a page opens with `alert` and `confirm`. The page waits for the answer; the host doesn't. */
export function answerPageDialogs(contents: WebContents, preferences: SafeDialogs): EventHandlers {
  const shownBySite = new Map<string, Shown>()
  return {
    'Page.javascriptDialogOpening': (opening) => {
      const { origin } = new URL(opening.url)
      const shown = shownBySite.get(origin) ?? { count: 0, isEnough: false }
      shownBySite.set(origin, shown)
      void decide(contents, opening, shown, preferences).then((accept) =>
        // a tool may have closed it already
        contents.page.sendNow('Page.handleJavaScriptDialog', { accept }).catch(() => {}),
      )
    },
  }
}

async function decide(
  contents: WebContents,
  { type, message }: Protocol.Page.javascriptDialogOpeningPayload,
  shown: Shown,
  { safeDialogs, safeDialogsMessage = 'Prevent this app from creating additional dialogs' }: SafeDialogs,
): Promise<boolean> {
  if (type === 'beforeunload') {
    // the page stays unless the host insists
    const event = shellEvent()
    await runWithBoxes(() => EventEmitter.prototype.emit.call(contents, 'will-prevent-unload', event))
    return event.defaultPrevented
  }
  // the real shell has no `prompt`
  if (type === 'prompt' || shown.isEnough) return false
  const buttons = type === 'confirm' ? ['OK', 'Cancel'] : ['OK']
  const checkboxLabel = shown.count++ > 0 && safeDialogs ? safeDialogsMessage : undefined
  const box = { message, buttons, cancelId: buttons.length - 1, checkboxLabel }
  const { response, checkboxChecked } = await dialog.showMessageBox(box)
  shown.isEnough = checkboxChecked
  return response === 0
}
