/** What the host tells the scripts that it places into a page. */
export interface PageParameters {
  /** Joins the two worlds of a page; the page itself never learns it. */
  secret: string
  arguments: string[]
  platform: string
  architecture: string
  versions: Record<string, string | undefined>
}

/** The function by which the bridge world speaks to the host; it exists there only. */
export const bindingName = (secret: string): string => `host_${secret}`
/** The function by which the host speaks to the bridge world. */
export const receiverName = (secret: string): string => `page_${secret}`
/** Runs a function of the host in the bridge world, with values as messages carry them. */
export const callerName = (secret: string): string => `call_${secret}`
export const BRIDGE_WORLD = 'bridge'

/** Messages of the bridge world to the host. */
export type PageMessage =
  | { type: 'hello' }
  | { type: 'send'; channel: string; values: unknown[] }
  | { type: 'invoke' | 'sync'; id: number; channel: string; values: unknown[] }
  | { type: 'permission'; id: number; permission: string; mediaTypes?: string[] }
  /** With an id the page stands still until the host has decided. */
  | { type: 'key'; id?: number; input: KeyInput }
  /** The person has pressed a button of the mouse or a key within the page. */
  | { type: 'input'; kind: 'mouseDown' | 'rawKeyDown' }
  | { type: 'title'; title: string }
  | { type: 'icons'; icons: string[] }
  | { type: 'context-menu'; details: ContextMenuDetails }
  | { type: 'link-target'; url: string }
  | { type: 'pointer'; cursor: string; dragsWindow: boolean }
  | { type: 'zoom'; factor: number }
  | { type: 'full-screen'; entered: boolean }
  | { type: 'preload-error'; error: unknown }

/** A message as it arrives, with the document from which it comes. */
export type SentMessage = PageMessage & { url: string; isMainFrame: boolean }

/** Messages of the host to the bridge world. */
export type HostMessage =
  | { type: 'message'; channel: string; values: unknown[] }
  | { type: 'answer'; id: number; value: unknown }
  | { type: 'failure'; id: number; error: string }
  /** Whether the host wants to hear of keys before the page does. */
  | { type: 'watch-keys'; wanted: boolean }
  | { type: 'zoom'; factor: number }

export interface KeyInput {
  type: 'keyDown' | 'keyUp'
  key: string
  code: string
  isAutoRepeat: boolean
  isComposing: boolean
  shift: boolean
  control: boolean
  alt: boolean
  meta: boolean
  location: number
  modifiers: string[]
}

export interface ContextMenuDetails {
  x: number
  y: number
  linkURL: string
  linkText: string
  srcURL: string
  mediaType: 'none' | 'image' | 'audio' | 'video' | 'canvas' | 'file' | 'plugin'
  hasImageContents: boolean
  isEditable: boolean
  selectionText: string
  titleText: string
  altText: string
}
