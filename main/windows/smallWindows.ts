import type { BrowserWindow, BrowserWindowConstructorOptions } from 'electron'

/** A "tool" is used beside other programs, a "panel" belongs to the main window. */
export type SmallWindow = 'tool' | 'panel'

/**
 * Neither stands in the task bar, nor among the windows between which one switches.
 *
 * @param isMovable the user drags it, or it fills the screen. Linux desktops allow that only to ordinary windows.
 */
export function smallWindowOptions(
  kind: SmallWindow,
  system: NodeJS.Platform,
  isMovable = false,
): BrowserWindowConstructorOptions {
  // Linux knows no other way
  if (system === 'linux') return isMovable ? {} : { type: 'toolbar' }
  // macOS brings the whole application forward with any other window, and leaves the keyboard there when it hides
  if (system === 'darwin' && kind === 'tool') return { type: 'panel', skipTaskbar: true }
  return { skipTaskbar: true }
}

/** On macOS. Without the last option the application loses its Dock icon and its menu bar for good. */
export const showOverFullScreen = (window: BrowserWindow): void =>
  window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true })
