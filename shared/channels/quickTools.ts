/** What small windows and menus ask the host to open or to pass on. */
import type { HandleOperationRequest } from './navigation'

export interface QuickToolNotices {
  'launcher:toggle': () => void
  /** Starts a screen capture. */
  'capture:start': () => void
  'settings:open': () => void
  /** The viewer waits for its picture. */
  'image-viewer:ready': () => void
  'image-viewer:close': () => void
  'image-viewer:open': (image: unknown) => void
  'search-engine:set-default': (engine: unknown) => void
  /** Web pages of the service may send it. It only shows the main window: the desk has no list of to-dos. */
  'todo:add': () => void
  'agent-dialog:open': (agent: unknown) => void
  'question:ask': (question: HandleOperationRequest) => void
  'files:upload-on-desk': (files: unknown) => void
}
export interface QuickToolPushes {
  /** Its address. */
  'image-viewer:image': (address: string) => void
  'desk:agent-dialog': (agent: unknown) => void
  'search-engine:default': (engine: unknown) => void
}
