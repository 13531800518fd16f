import type { Rectangle } from 'electron'
import type { Protocol } from '../chromium/protocol'
import type { ClipboardContents } from '../inside/clipboardContents'
import type { Box } from '../system/dialog'

/** What the viewer draws. Windows and pages come from the lowest to the topmost. */
export interface DesktopState {
  /** No window has been shown yet. */
  isStarting: boolean
  windows: WindowState[]
  menu: { items: MenuEntry[]; x: number; y: number } | undefined
  applicationMenu: MenuEntry[]
  trays: { toolTip: string; icon: string }[]
  notifications: { title: string; body: string }[]
  boxes: { id: number; box: Box }[]
}

export interface WindowState extends Rectangle {
  id: number
  title: string
  /** On the screen; a hidden one can still be chosen by its tray icon only. */
  visible: boolean
  minimized: boolean
  maximized: boolean
  focused: boolean
  /** Of the system's own title bar; zero when the window has none. */
  titleBarHeight: number
  resizable: boolean
  inTaskBar: boolean
  ignoresMouse: boolean
  /** Sees the pointer all the same. */
  followsMouse: boolean
  fullScreen: boolean
  backgroundColor: string
  /** The system's buttons that lie over the page. */
  buttons: { height: number; color: string; symbolColor: string } | undefined
  pages: PageState[]
}

export interface PageState extends Rectangle {
  id: number
  borderRadius: number
  cursor: string
  /** Whether the pointer is where the window can be dragged. */
  dragsWindow: boolean
}

export interface MenuEntry {
  label: string
  type: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio'
  enabled: boolean
  checked: boolean
  accelerator: string
  items: MenuEntry[]
}

/** What a field lets the person choose from, and where it lies in its page. */
export interface PickerState {
  place: Rectangle
  attributes: Record<'type' | 'value' | 'min' | 'max' | 'step', string>
}

/** From the host to the viewer. */
export type ViewerMessage =
  | { type: 'desktop'; desktop: DesktopState }
  | { type: 'frame'; page: number; picture: string }
  | { type: 'choose-files'; id: number; multiple: boolean; accept: string }
  /** Answered by "picked", once for each event of the field. */
  | { type: 'pick'; page: number; picker: PickerState }
  /** The application's copies are numbered. */
  | ({ type: 'copied'; copy: number } & ClipboardContents)
  /** Answered by "paste". */
  | { type: 'read-clipboard' }
  | { type: 'open-address'; url: string }
  | { type: 'notice'; text: string }
  /** A file that the host shows the person; `href` brings it to them. */
  | { type: 'file'; path: string; href: string }

export type WindowAction = 'focus' | 'minimize' | 'toggle-maximized' | 'close'

/** From the person to the host. */
export type PersonMessage =
  | { type: 'screen'; width: number; height: number; dark: boolean }
  | { type: 'cursor'; x: number; y: number }
  | { type: 'mouse'; page: number; event: Protocol.Input.dispatchMouseEventParameters }
  | { type: 'key'; event: Protocol.Input.dispatchKeyEventParameters }
  | { type: 'compose'; text: string }
  | { type: 'text'; text: string }
  /**
   * What the person's clipboard holds, and the application's last copy that isn't newer. A picture that is no file has been
   * uploaded like one.
   */
  | { type: 'paste'; lastCopy: number; text: string; html: string; picture: string; files: string[] }
  | { type: 'drop-files'; page: number; x: number; y: number; files: string[] }
  | { type: 'window'; id: number; action: WindowAction }
  /** A click beside all windows. */
  | { type: 'leave-windows' }
  | { type: 'bounds'; id: number; bounds: Rectangle }
  | { type: 'answer'; id: number; answer: unknown }
  /** For the file input that has asked under this number. */
  | { type: 'files'; id: number; files: string[] }
  | { type: 'picked'; page: number; value: string; event: string }
  | { type: 'menu'; menu: 'open' | 'application'; path: number[] }
  | { type: 'tray'; index: number; button: 'click' | 'double-click' | 'right-click' }
  | { type: 'notification'; index: number; action: 'click' | 'close' }
