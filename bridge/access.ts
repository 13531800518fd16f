/** What outside sites may do through the tab bridge. The host's handlers judge the sender again. */
import type { Notices, Requests } from '../shared/channels'

export const EXTERNAL_PAGE_SEND_CHANNELS: ReadonlySet<string> = new Set<keyof Notices>(['telemetry:relay'])

export const EXTERNAL_PAGE_INVOKE_CHANNELS: ReadonlySet<string> = new Set<keyof Requests>([
  'tab:own-id',
  'notification:show',
  'side-panel:toggle',
  'side-panel:width',
])

/** Refusals of these are logged as sensitive. */
export const SENSITIVE_IPC_CHANNELS: ReadonlySet<string> = new Set<keyof Notices | keyof Requests>([
  'update:create-window',
  'update:show',
  'update:download',
  'update:cancel-download',
  'update:install',
  'selection:app-icon',
])

const allowedOutside = { send: EXTERNAL_PAGE_SEND_CHANNELS, invoke: EXTERNAL_PAGE_INVOKE_CHANNELS }

/** Refusals show on the page's console. */
export function mayUse(kind: 'send' | 'invoke', name: string, address: string, isOwnPage: boolean): boolean {
  if (isOwnPage) return true
  const sensitive = SENSITIVE_IPC_CHANNELS.has(name)
  if (!sensitive && allowedOutside[kind].has(name)) return true
  if (sensitive) {
    console.error(`[Security] Blocked IPC ${kind} to sensitive channel "${name}" from external page: ${address}`)
  }
  console.error(`[Security] Blocked IPC ${kind} to channel "${name}" from: ${address}`)
  return false
}
