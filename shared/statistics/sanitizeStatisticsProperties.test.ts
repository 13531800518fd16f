/*
 * Runs `sanitizeStatisticsProperties` over reports that should pass or be refused, both for
 * whitelisted events and for those with a capability schema. An accepted report has to come back
 * with equal properties, a refused one as `undefined`, so a report that was merely trimmed would
 * fail in either case.
 */
import { expect, test } from 'vitest'
import { sanitizeStatisticsProperties } from './sanitizeStatisticsProperties'

/**
 * Complete without the optional `latency_ms`, so the case that adds -1 is refused for that value
 * alone.
 */
const call = { ability_id: 'a', request_id: 'r', tool_call_id: 't', result_status: 'success' }
/**
 * All four fields are required and valid; each case that spreads it spoils one thing.
 */
const click = { ability_type: 'skill', ability_id: 'a', surface_type: 'work_input', ability_trace_id: 't' }

// `toString` is inherited by every plain object, so it would count as a known event if the
// whitelist were searched with `in`.
test.each<[string, string, unknown, boolean]>([
  ['an event without properties', 'copy_button_click', {}, true],
  ['an undeclared property', 'copy_button_click', { extra: 'x' }, false],
  ['an unknown event', 'toString', {}, false],
  ['a missing demanded value', 'GENERAL_CHAT_PAGE_VIEW', {}, false],
  ['a value outside its list', 'GENERAL_CHAT_FEEDBACK_SUCCESS', { feedback_type: 'love' }, false],
  ['an absent value that may be absent', 'file_upload_callback', {}, true],
  ['a number in place of a text', 'file_upload_callback', { status: 1 }, false],
  ['an action with its result', 'desktop_action', { action: 'theme_change', result: 'success' }, true],
  ['an action with another result', 'desktop_action', { action: 'theme_change', result: 'denied' }, false],
  ['an endless number', 'work_chat_response_complete', { response_time_ms: Infinity }, false],
  ['128 characters', 'GENERAL_CHAT_ROUTE_RESULT', { result: 'x'.repeat(128) }, true],
  ['129 characters', 'GENERAL_CHAT_ROUTE_RESULT', { result: 'x'.repeat(129) }, false],
  ['a line break', 'GENERAL_CHAT_ROUTE_RESULT', { result: 'a\nb' }, false],
  ['a list', 'copy_button_click', [], false],
  ['an instance of a class', 'copy_button_click', new Date(), false],
  ['a capability event', 'skill_connector_add_click', click, true],
  ['a capability event with an extra field', 'skill_connector_add_click', { ...click, extra: 'x' }, false],
  ['an id that is the word undefined', 'skill_connector_add_click', { ...click, ability_id: 'undefined' }, false],
  ['an invalid optional field', 'work_cmp_connector_call_result', { ...call, latency_ms: -1 }, false],
  ['a capability event that pages may not report', 'side_skill_connector_entry_click', {}, false],
])('%s', (_why, name, properties, accepted) =>
  expect(sanitizeStatisticsProperties(name, properties)).toEqual(accepted ? properties : undefined),
)
