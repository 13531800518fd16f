/** Settings that every open page follows. */
export const FOLLOWED_KEYS = [
  'auto-start',
  'floatingBall',
  'statistics-consent-v1',
  'openSelectTools',
  'openQuickSelectTool',
] as const
/**
 * Follows from the list, so a key added there is accepted by `store:changed` too. Without `as
 * const` this would be plain `string`.
 */
export type FollowedKey = (typeof FOLLOWED_KEYS)[number]

export interface StoreRequests {
  'store:get': (key: string, fallback?: unknown) => unknown
  'store:set': (key: string, value: unknown) => void
  'store:delete': (key: string) => boolean
  'store:has': (key: string) => boolean
}
export interface StorePushes {
  'store:changed': (key: FollowedKey, value: unknown) => void
}
