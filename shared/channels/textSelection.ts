/** The text-selection tool: where it is switched off, and what it copies. */
export interface ExitingAppMessage {
  /** A file path on macOS, elsewhere the path's UTF-8 text as Base64. */
  app_icon_path: string
  /** The application's name. */
  selected_application: string
}
export interface ForbiddenAppEntry {
  name: string
  /** A PNG data URL. */
  imgUrl: string
}

export interface TextSelectionRequests {
  /** Forgets the selected text. */
  'selection:clear': () => void
  'selection:app-icon': (path: string) => Uint8Array | null
}
export interface TextSelectionNotices {
  'selection:start-toolbar': (on: string) => void
  'selection:forbid-app': (app: ExitingAppMessage) => void
  /** The position in the list, from 0. */
  'selection:allow-app': (position: number) => void
  'clipboard:copy-text': (text: string) => void
  /** The https address of an image. */
  'clipboard:copy-image': (address: string) => void
}
export interface TextSelectionPushes {
  'selection:forbidden-apps': (apps: ForbiddenAppEntry[]) => void
}
