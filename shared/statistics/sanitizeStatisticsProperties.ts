/*
 * Decides whether a page's report may be passed on. Events of the whitelist are checked against
 * their declared types and allowed values, the others against their capability schema, provided
 * that pages may report them. A report is taken whole or refused whole.
 */
import { type CapabilityEvent, capabilityStatisticsProperties, RENDERER_SCHEMA_EVENTS } from './capabilityEvents'
import { allowedValues, type PropertyType, STATISTICS_EVENT_WHITELIST, type StatisticsEvent } from './events'

/** A clean copy of what a page reports with an event, or undefined when the report is refused. */
export function sanitizeStatisticsProperties(name: string, properties: unknown): Record<string, unknown> | undefined {
  if (!isPlainRecord(properties)) return undefined
  const given = Object.entries(properties)
  if (!isWhitelisted(name)) {
    if (!RENDERER_SCHEMA_EVENTS.has(name)) return undefined
    const kept = capabilityStatisticsProperties(name as CapabilityEvent, properties)
    // The schema check drops unknown and invalid optional fields, so a smaller count means that
    // something was wrong: five given and four kept is refused.
    return kept && Object.keys(kept).length === given.length ? kept : undefined
  }
  const types: Record<string, PropertyType> = STATISTICS_EVENT_WHITELIST[name]
  // The last condition goes through the demanded properties, not the given ones, so an absent one
  // is looked up as `undefined` and passes only where its list holds that.
  const accepted =
    given.length <= 8 &&
    given.every(([key, value]) => Object.hasOwn(types, key) && isClean(value, types[key])) &&
    Object.entries(allowedValues[name] ?? {}).every(([key, values]) => (values as unknown[]).includes(properties[key]))
  return accepted ? { ...properties } : undefined
}

const isWhitelisted = (name: string): name is StatisticsEvent => Object.hasOwn(STATISTICS_EVENT_WHITELIST, name)

/**
 * Lists, dates and instances of classes have other prototypes and are refused.
 */
function isPlainRecord(value: unknown): value is Record<string, unknown> {
  if (value === null || typeof value !== 'object') return false
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

function isClean(value: unknown, type: PropertyType | undefined): boolean {
  if (typeof value !== type) return false
  // NaN and the infinities are numbers to `typeof`, too.
  if (typeof value === 'number') return Number.isFinite(value)
  if (typeof value !== 'string') return true
  // oxlint-disable-next-line no-control-regex -- these would break a line of the report
  return value.length <= 128 && !/[\u0000-\u001f]/.test(value)
}
