/** Events about skills and connectors, whose fields are checked one by one. */
export interface Field {
  required: boolean
  /**
   * Gets `undefined` for an absent field, so a check has to answer false for it and must not
   * throw.
   */
  valid: (value: unknown) => boolean
}

/**
 * One to 128 characters from a narrow set, so `skill:12` passes while an empty text or `a b` does
 * not. The words `undefined` and `null` would match the pattern, but they are what an absent value
 * becomes when it is turned into text.
 */
export const isStatisticsId = (value: unknown): value is string =>
  typeof value === 'string' && /^[A-Za-z0-9_.:-]{1,128}$/.test(value) && value !== 'undefined' && value !== 'null'

const required = (valid: Field['valid']): Field => ({ required: true, valid })
const optional = (valid: Field['valid']): Field => ({ required: false, valid })
/**
 * `includes` compares strictly, so a number or `undefined` is just not found; the cast only
 * satisfies the compiler.
 */
const oneOf =
  (...values: string[]): Field['valid'] =>
  (value) =>
    values.includes(value as string)

/**
 * These constants are named like the properties they check, which lets the table below use the
 * shorthand. Renaming one would rename the property in the events.
 */
const id = required(isStatisticsId)
const ability_type = required(oneOf('skill', 'connector'))
const surface_type = required(oneOf('management_center', 'skill_page', 'connector_page', 'work_input'))
const config_mode = required(oneOf('mcp', 'api_key', 'none'))

/**
 * An event with an empty entry takes no properties. `satisfies` checks the shape of the table but
 * keeps its literal keys, from which `CapabilityEvent` is made.
 */
export const SKILL_CONNECTOR_EVENT_SCHEMAS = {
  side_skill_connector_entry_show: {},
  side_skill_connector_entry_click: {},
  chat_skill_connector_entry_show: {},
  chat_skill_connector_entry_click: {},
  skill_connector_webpage_show: { entry_source: required(oneOf('sidebar', 'work_input')) },
  skill_connector_card_show: {
    ability_type,
    ability_id: id,
    surface_type,
    card_position: optional((value) => Number.isInteger(value) && (value as number) >= 1),
  },
  skill_connector_add_click: { ability_type, ability_id: id, surface_type, ability_trace_id: id },
  skill_connector_add_submit: { ability_type, ability_id: id, ability_trace_id: id, config_mode },
  skill_connector_add_result: {
    ability_type,
    ability_id: id,
    ability_trace_id: id,
    result_status: required(oneOf('success', 'already_added', 'fail', 'timeout')),
    error_code: optional(isStatisticsId),
  },
  connector_config_submit: {
    ability_id: id,
    ability_trace_id: id,
    config_mode,
    validation_supported: required((value) => typeof value === 'boolean'),
  },
  connector_config_result: {
    ability_id: id,
    ability_trace_id: id,
    config_mode,
    stage: required(oneOf('save', 'validate', 'enable')),
    result_status: required(oneOf('success', 'fail', 'timeout')),
    error_code: optional(isStatisticsId),
  },
  work_cmp_skill_apply: {
    ability_id: id,
    request_id: id,
    chat_id: optional(isStatisticsId),
    tool_call_id: optional(isStatisticsId),
    result_status: required(oneOf('applied', 'fail')),
  },
  work_cmp_connector_call_start: {
    ability_id: id,
    request_id: id,
    chat_id: optional(isStatisticsId),
    tool_call_id: id,
  },
  work_cmp_connector_call_result: {
    ability_id: id,
    request_id: id,
    tool_call_id: id,
    result_status: required(oneOf('success', 'fail')),
    latency_ms: optional((value) => Number.isFinite(value) && (value as number) >= 0),
  },
} satisfies Record<string, Record<string, Field>>

export type CapabilityEvent = keyof typeof SKILL_CONNECTOR_EVENT_SCHEMAS

/** Those that a page may report. */
export const RENDERER_SCHEMA_EVENTS: ReadonlySet<string> = new Set<CapabilityEvent>([
  'chat_skill_connector_entry_show',
  'chat_skill_connector_entry_click',
  'skill_connector_add_click',
  'skill_connector_add_submit',
  'skill_connector_add_result',
  'connector_config_submit',
  'connector_config_result',
  'work_cmp_skill_apply',
  'work_cmp_connector_call_start',
  'work_cmp_connector_call_result',
])

/** The valid fields alone, or undefined when a required one is missing or wrong. */
export function capabilityStatisticsProperties(
  name: CapabilityEvent,
  properties: Record<string, unknown>,
): Record<string, unknown> | undefined {
  const kept: Record<string, unknown> = {}
  // Widened from the literal type, so that fields of every event can be read in the same way.
  const schema: Record<string, Field> = SKILL_CONNECTOR_EVENT_SCHEMAS[name]
  for (const [field, { required, valid }] of Object.entries(schema)) {
    // An invalid optional field is left out without a word: `latency_ms: -1` is dropped and the
    // rest is kept. Properties that the schema does not name are never looked at. A caller who
    // wants to refuse such reports has to compare the number of kept fields with the number given,
    // as `sanitizeStatisticsProperties` does.
    if (valid(properties[field])) kept[field] = properties[field]
    else if (required) return undefined
  }
  // For an event without fields this is an empty object, which is truthy and so differs from a
  // refusal.
  return kept
}
