/*
 * Ties the system-wide shortcuts to the tools they start and lets own pages read, record and
 * change them. Loading the module builds the one `GlobalShortcuts` object, but registration waits
 * for `afterFirstPage`. A recording suspends all shortcuts; an update lifts that for a moment,
 * tries the new keys, answers the sender and then tells the other settings pages.
 */
import { join } from 'node:path'
import { app, globalShortcut } from 'electron'
import type { ShortcutAction } from '../../shared/channels/shortcuts'
import { listen, answer, ownPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { isMac } from '../platform'
import { quickTools, startScreenCapture, toggleQuickClient } from '../quickTools/quickTools'
import { afterFirstPage } from '../startup/afterFirstPage'
import { getShortcutConfig, GlobalShortcuts, SHORTCUT_ACTIONS } from './GlobalShortcuts'
import { endRecording, startRecording } from './recording'

/**
 * Looks at `quickTools` on every call, so a tool that is created later is found without building
 * `globalShortcuts` again; until then the answer is undefined.
 */
function findTool(action: ShortcutAction): (() => void) | undefined {
  if (action === 'show') return quickTools.quickClient && toggleQuickClient
  return quickTools.bootCapture && (() => startScreenCapture('shortcut'))
}

const globalShortcuts = new GlobalShortcuts(
  join(app.getPath('userData'), 'shortcuts.json'),
  getShortcutConfig(isMac),
  globalShortcut,
  findTool,
)

/** Registers the shortcuts, and lets the settings page show and change them. */
export function installShortcuts(): void {
  // by then all tools are there
  afterFirstPage('globalShortcuts', 800, () => globalShortcuts.registerAll())
  answer('shortcuts:get', ownPage, () => globalShortcuts.shortcuts)
  listen('shortcuts:recording', ownPage, ({ sender }, isRecording: unknown) =>
    isRecording === true ? startRecording(sender) : endRecording(sender),
  )
  listen('shortcuts:update', ownPage, ({ sender }, request: { action?: unknown; newShortcut?: unknown }) => {
    // The request is unchecked input: an unknown action becomes undefined here, and `success` is
    // then false without `registerShortcut` being called.
    const action = SHORTCUT_ACTIONS.find((known) => known === request.action)
    const { newShortcut } = request
    const isRecording = globalShortcut.isSuspended()
    globalShortcut.setSuspended(false) // else the system would take none
    const success = !!action && typeof newShortcut === 'string' && globalShortcuts.registerShortcut(action, newShortcut)
    // Puts back the state found above, so a recording that still runs keeps its suspension.
    globalShortcut.setSuspended(isRecording)
    safeSendToWebContents(sender, 'shortcuts:updated', {
      success,
      shortcuts: globalShortcuts.shortcuts,
      message: success ? '快捷键设置成功' : '快捷键冲突,请重新设置',
    })
    for (const page of ownPages('settings')) {
      if (page !== sender) safeSendToWebContents(page, 'shortcuts:changed', globalShortcuts.shortcuts)
    }
  })
}
