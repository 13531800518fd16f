export interface StoreRequests {
  'store:get': (key: string, fallback?: unknown) => unknown
  'store:set': (key: string, value: unknown) => void
  'store:delete': (key: string) => boolean
  'store:has': (key: string) => boolean
}
