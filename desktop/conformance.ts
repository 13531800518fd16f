/**
 * Compares the stand-in's members with the types of the real shell: this file fails to compile when one takes or answers
 * something else. Named are the members that carry the stand-in's own objects, which have fewer members than the real ones.
 */
import type { EventEmitter } from 'node:events'
import type * as Real from 'electron'
import type * as StandIn from './electron'

/**
 * Answers the names of shared members whose type in `Ours` can't be assigned to the one in
 * `Theirs`. The mapped type gives each fitting member `never` and each other one its own name;
 * reading it by all names joins these into a union, in which `never` vanishes. Names that only one
 * side has are not compared, nor are those of `EventEmitter`.
 */
type Different<Ours, Theirs> = {
  [Name in keyof Ours & keyof Theirs]: Ours[Name] extends Theirs[Name] ? never : Name
}[Exclude<keyof Ours & keyof Theirs, keyof EventEmitter>]

/** True, or the names of members that differ. */
type Fits<Ours, Theirs, Known = never> = [Exclude<Different<Ours, Theirs>, Known>] extends [never]
  ? true
  : Exclude<Different<Ours, Theirs>, Known>

type Window = InstanceType<typeof StandIn.BrowserWindow>

/**
 * Each entry becomes `true` or a union of the differing names. The names in the third argument are
 * excused: a difference there stays silent, so a name added to it is no longer guarded by the
 * compiler.
 */
interface Comparison {
  app: Fits<typeof StandIn.app, Real.App, 'applicationMenu' | 'setAppUserModelId' | 'setUserTasks'>
  clipboard: Fits<typeof StandIn.clipboard, Real.Clipboard, 'read' | 'write'>
  crashReporter: Fits<typeof StandIn.crashReporter, Real.CrashReporter>
  desktopCapturer: Fits<typeof StandIn.desktopCapturer, Real.DesktopCapturer, 'getSources'>
  dialog: Fits<typeof StandIn.dialog, Real.Dialog>
  globalShortcut: Fits<typeof StandIn.globalShortcut, Real.GlobalShortcut>
  ipcMain: Fits<typeof StandIn.ipcMain, Real.IpcMain, 'handle' | 'handleOnce'>
  menu: Fits<InstanceType<typeof StandIn.Menu>, Real.Menu, 'append' | 'getMenuItemById' | 'insert' | 'items'>
  /**
   * Images are compared through what `createEmpty` answers, not through `nativeImage` itself.
   */
  nativeImage: Fits<ReturnType<typeof StandIn.nativeImage.createEmpty>, Real.NativeImage, 'crop' | 'resize'>
  nativeTheme: Fits<typeof StandIn.nativeTheme, Real.NativeTheme>
  notification: Fits<InstanceType<typeof StandIn.Notification>, Real.Notification>
  powerMonitor: Fits<typeof StandIn.powerMonitor, Real.PowerMonitor>
  powerSaveBlocker: Fits<typeof StandIn.powerSaveBlocker, Real.PowerSaveBlocker>
  safeStorage: Fits<typeof StandIn.safeStorage, Real.SafeStorage>
  session: Fits<typeof StandIn.session.defaultSession, Real.Session, 'webRequest'>
  shell: Fits<typeof StandIn.shell, Real.Shell>
  systemPreferences: Fits<typeof StandIn.systemPreferences, Real.SystemPreferences>
  tray: Fits<InstanceType<typeof StandIn.Tray>, Real.Tray, 'popUpContextMenu' | 'setContextMenu' | 'setImage'>
  view: Fits<InstanceType<typeof StandIn.View>, Real.View, 'addChildView' | 'children' | 'removeChildView'>
  /**
   * Taken from the window's own property, so what is compared is the type that a host gets from a
   * window.
   */
  webContents: Fits<
    Window['webContents'],
    Real.WebContents,
    'capturePage' | 'ipc' | 'mainFrame' | 'navigationHistory' | 'session'
  >
  window: Fits<
    Window,
    Real.BrowserWindow,
    'capturePage' | 'contentView' | 'getChildWindows' | 'getParentWindow' | 'setParentWindow' | 'webContents'
  >
}

/**
 * The constraint does the checking: every entry has to be `true`. If a member `show` differed, its
 * entry would be `'show'`, which can't be assigned to `true`, and the compiler would stop at the
 * use below with that name.
 */
type AllFit<Compared extends Record<keyof Comparison, true>> = Compared
/**
 * Without this use the constraint would never be applied to `Comparison`.
 */
export type Conformance = AllFit<Comparison>
