/**
 * The usage events that a page may report, with the types of their properties (all optional unless `allowedValues`
 * names them). Pages check a report before they send it, and the host checks it again.
 */
export type PropertyType = 'string' | 'number' | 'boolean'

export const STATISTICS_EVENT_WHITELIST = {
  GENERAL_CHAT_SEND_ACCEPTED: {},
  GENERAL_CHAT_RESPONSE_SUCCESS: { route_version: 'string', feedback_eligible: 'boolean' },
  GENERAL_CHAT_PAGE_VIEW: { scene: 'string' },
  GENERAL_CHAT_FEEDBACK_SUCCESS: { feedback_type: 'string' },
  chat_top_popup_new: {},
  copy_button_click: {},
  share_button_click: {},
  selected_file: {},
  file_upload_callback: { status: 'string' },
  stop_answer_button_click: {},
  desktop_action: { action: 'string', result: 'string' },
  desktop_login_success: {},
  work_chat_send: {},
  desktop_chat_response_complete: { response_time_ms: 'number' },
  work_chat_response_complete: { response_time_ms: 'number' },
  GENERAL_CHAT_ROUTE_RESULT: { assigned_route: 'string', actual_route: 'string', result: 'string' },
  INVENT_003: {},
  INVENT_002: { chat: 'string' },
  EVENT_006: {},
  ENVENT_004: {},
  GENERAL_CHAT_RESPONSE_ERROR: { route_version: 'string', chat_id: 'string', error_type: 'string' },
  desktop_capture_result: { result: 'string', entry: 'string' },
  desktop_file_save_result: { result: 'string', source: 'string', file_kind: 'string' },
} satisfies Record<string, Record<string, PropertyType>>

export type StatisticsEvent = keyof typeof STATISTICS_EVENT_WHITELIST

/** Whitelisted, but only the host itself reports them. */
export const HOST_EVENTS: ReadonlySet<string> = new Set<StatisticsEvent>([
  'desktop_login_success',
  'desktop_capture_result',
  'desktop_file_save_result',
])

export const DESKTOP_ACTIONS = [
  'profile_load',
  'profile_save',
  'voice_load',
  'voice_create',
  'theme_change',
  'sidebar_toggle',
  'history_open',
  'settings_open',
  'research_open',
  'job_open',
  'logout',
] as const
export type DesktopAction = (typeof DESKTOP_ACTIONS)[number]

/** A property of this table is required, unless undefined is among its values. */
export const allowedValues: Partial<Record<StatisticsEvent, Record<string, readonly (string | undefined)[]>>> = {
  GENERAL_CHAT_PAGE_VIEW: { scene: ['general_chat'] },
  GENERAL_CHAT_FEEDBACK_SUCCESS: { feedback_type: ['like', 'dislike'] },
  file_upload_callback: { status: [undefined, '0', '1'] },
  desktop_action: { action: DESKTOP_ACTIONS, result: ['success', 'failed', 'cancelled'] },
  INVENT_002: { chat: [undefined, 'chat'] },
  desktop_capture_result: { result: ['success', 'cancelled', 'denied', 'failed'], entry: ['shortcut', 'menu'] },
  desktop_file_save_result: {
    result: ['success', 'cancelled', 'failed'],
    source: ['task_artifact', 'chat_attachment'],
    file_kind: ['image', 'document', 'audio', 'video', 'other'],
  },
}
