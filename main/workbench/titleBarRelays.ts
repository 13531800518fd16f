/**
 * The desk lives in a tab, but some of its controls are drawn by the title bar above all tabs. The host keeps what each
 * desk page says, and shows the title bar that of the active tab.
 */
import type { WebContents } from 'electron'
import type { Arguments, Pushes } from '../../shared/channels'
import type { WorkbenchPreviewState, WorkbenchTitlebarLayout } from '../../shared/channels/workbench'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, safeSendToWebContents, type SenderRule } from '../messages'
import type { BrowserManager } from '../tabs/BrowserManager'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { activeDeskPage, deskPage, titleBarPage } from './deskPages'
import { readLayout, readPreviewCommand, readPreviewState } from './relayRules'

/**
 * A desk page gets an entry from `stateOf` with its first accepted preview, layout or controls
 * message. Until then it counts as a page without controls, and null stands for a layout or a
 * preview that isn't there.
 */
interface DeskState {
  hasControls: boolean
  layout: WorkbenchTitlebarLayout | null
  preview: WorkbenchPreviewState | null
}

/** The state of a page lasts until another document takes its place. */
const states = new WeakMap<WebContents, DeskState>()

/**
 * Only looks, and never makes an entry: the result is undefined both when no desk is active and
 * when the active one has said nothing yet. The answers below turn that into null or false.
 */
function activeState(tabs: BrowserManager): DeskState | undefined {
  const desk = activeDeskPage(tabs)
  return desk && states.get(desk)
}

/** Whether the active tab shows a desk that has the controls of which the title bar draws a part. */
export const hasDeskControls = (tabs: BrowserManager): boolean => activeState(tabs)?.hasControls ?? false

export const installTitleBarRelays: Feature = (mainWindow, tabs) => {
  const fromDesk = deskPage(tabs)
  const fromTitleBar = titleBarPage(tabs)
  const fromEither: SenderRule = (request) => fromTitleBar(request) || fromDesk(request)

  // Word from a desk in a background tab is stored by the callers but goes no further. The title
  // bar can ask for that state with the `get-` channels once the tab is active.
  const showInTitleBar = <K extends keyof Pushes>(
    desk: WebContents,
    name: K,
    ...values: Arguments<Pushes[K]>
  ): void => {
    if (desk === activeDeskPage(tabs)) safeSendToWebContents(mainWindow.webContents, name, ...values)
  }

  // The early return also keeps the registration below to one for each entry, however many
  // messages a page sends.
  const stateOf = (desk: WebContents): DeskState => {
    const known = states.get(desk)
    if (known) return known
    const state = { hasControls: false, layout: null, preview: null }
    states.set(desk, state)
    // The callback uses `stopListening`, so it may run only after `whenDocumentEnds` has returned.
    // The entry goes before the title bar is told, so that a question it asks in reply no longer
    // finds the old state. The next document starts with a fresh entry.
    const stopListening = whenDocumentEnds(desk, () => {
      stopListening()
      states.delete(desk)
      showInTitleBar(desk, 'workbench:controls-changed', false)
      showInTitleBar(desk, 'workbench:preview-changed', null)
    })
    return state
  }

  return [
    listen('workbench:preview', fromDesk, ({ sender }, value) => {
      // Null is a message of its own and takes the preview away. A value that `readPreviewState`
      // rejects is dropped instead, and the preview known before stays.
      const preview = value === null ? null : readPreviewState(value, sender.getZoomFactor())
      if (value !== null && !preview) return
      stateOf(sender).preview = preview
      showInTitleBar(sender, 'workbench:preview-changed', preview)
    }),
    answer('workbench:get-preview', fromTitleBar, () => activeState(tabs)?.preview ?? null),
    listen('workbench:preview-command', fromTitleBar, (_notice, value) => {
      // A command is read against the preview held at this moment, so without one nothing reaches
      // the desk.
      const preview = activeState(tabs)?.preview
      const command = preview && readPreviewCommand(value, preview)
      if (command) safeSendToWebContents(activeDeskPage(tabs), 'workbench:preview-commanded', command)
    }),
    listen('workbench:layout', fromDesk, ({ sender }, value) => {
      const layout = readLayout(value, sender.getZoomFactor())
      if (!layout) return
      stateOf(sender).layout = layout
      showInTitleBar(sender, 'workbench:layout-changed', layout)
    }),
    answer('workbench:get-layout', fromTitleBar, () => {
      const state = activeState(tabs)
      // A layout may arrive before the desk has reported its controls. It is kept, but this answer
      // stays null until `hasControls` is true.
      return state?.hasControls ? state.layout : null
    }),
    listen('workbench:controls', fromDesk, ({ sender }, hasControls: unknown) => {
      if (typeof hasControls !== 'boolean') return
      const state = stateOf(sender)
      state.hasControls = hasControls
      // Without controls the old layout means nothing. If they come back, the layout is null until
      // the desk sends a new one.
      if (!hasControls) {
        state.layout = null
        showInTitleBar(sender, 'workbench:layout-changed', null)
      }
      showInTitleBar(sender, 'workbench:controls-changed', hasControls)
    }),
    answer('workbench:get-controls', fromTitleBar, () => hasDeskControls(tabs)),
    listen('workbench:toggle-sidebar', fromEither, () => {
      // The active desk gets the notice, whichever of the two pages asked for it.
      if (hasDeskControls(tabs)) safeSendToWebContents(activeDeskPage(tabs), 'workbench:sidebar-toggled')
    }),
    listen('workbench:sidebar', fromDesk, (_notice, isCollapsed: unknown) => {
      if (typeof isCollapsed === 'boolean') {
        safeSendToWebContents(mainWindow.webContents, 'workbench:sidebar-changed', isCollapsed)
      }
    }),
  ]
}
