import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../../shared/channels/preferences'

const isBoolean = (value: unknown): boolean => typeof value === 'boolean'
const isOneOf =
  (...allowed: unknown[]) =>
  (value: unknown): boolean =>
    allowed.includes(value)

const allowedValues: Record<keyof DesktopPreferences, (value: unknown) => boolean> = {
  linkOpenMode: isOneOf('smart', 'internal', 'external'),
  fontSizeLevel: isOneOf(1, 2, 3, 4, 5, 6),
  keepAwake: isBoolean,
  runWhileLocked: isBoolean,
  proxyMode: isOneOf('system', 'direct'),
}

export function isValidDesktopPreference(key: unknown, value: unknown): boolean {
  return (
    typeof key === 'string' &&
    Object.hasOwn(allowedValues, key) &&
    allowedValues[key as keyof DesktopPreferences](value)
  )
}

/** Older versions stored a scale; its place in this list is the level. */
const contentScales = [0.9, 1, 1.1, 1.2, 1.3]

/** Takes what is valid from a stored record and the defaults for the rest. */
export function readDesktopPreferences(stored: unknown): DesktopPreferences {
  const record = typeof stored === 'object' && stored !== null ? { ...(stored as Record<string, unknown>) } : {}
  if (!isValidDesktopPreference('fontSizeLevel', record.fontSizeLevel)) {
    record.fontSizeLevel = contentScales.indexOf(Number(record.contentScale)) + 1 // 0 is no level
  }
  const valid = Object.entries(record).filter(([key, value]) => isValidDesktopPreference(key, value))
  return { ...DEFAULT_DESKTOP_PREFERENCES, ...Object.fromEntries(valid) }
}

export type PowerSaveBlocking = 'prevent-display-sleep' | 'prevent-app-suspension'

/** What the system must be kept from while tasks run. */
export function chooseBlocking(
  taskRuns: boolean,
  screenLocked: boolean,
  { keepAwake, runWhileLocked }: DesktopPreferences,
): PowerSaveBlocking | undefined {
  if (!taskRuns) return undefined
  if (screenLocked) return runWhileLocked ? 'prevent-app-suspension' : undefined
  return keepAwake ? 'prevent-display-sleep' : undefined
}

/** Where a link from an answer opens; undefined for what must not open at all. */
export function chooseLinkTarget(
  text: string,
  mode: DesktopPreferences['linkOpenMode'],
  serviceHosts: readonly string[],
): { address: string; inTab: boolean } | undefined {
  if (!URL.canParse(text)) return undefined
  const url = new URL(text)
  if (!/^https?:$/.test(url.protocol) || url.username || url.password) return undefined
  return { address: url.href, inTab: mode === 'internal' || (mode === 'smart' && serviceHosts.includes(url.host)) }
}
