/**
 * Gives failures one shape, an Error with a numeric code that callers compare with this table.
 * RtcError takes code and message from whoever reports the failure and keeps the platform's name
 * if it is given one. errorText goes the other way and reduces whatever was caught to text: an
 * Error gives its message, a string itself, null or undefined an empty text, and other values
 * their JSON. Codes written in hex print as decimals, so 0x4043 shows up in a log as 16451.
 */
export const RTC_ERROR_CODES = {
  INVALID_PARAMETER: 0x1000,
  INVALID_OPERATION: 0x1001,
  NOT_SUPPORTED: 0x1002,

  JOIN_ROOM_FAILED: 0x4004,
  CREATE_OFFER_FAILED: 0x4005,
  LEAVE_ROOM_FAILED: 0x4006,
  PUBLISH_STREAM_FAILED: 0x4007,
  UNPUBLISH_STREAM_FAILED: 0x4008,
  SUBSCRIBE_FAILED: 0x4009,
  UNSUBSCRIBE_FAILED: 0x4010,
  SWITCH_ROLE_ERROR: 0x4011,
  INVALID_TRANSPORT_STATA: 0x4012,
  LOCAL_AUDIO_STATA_ERROR: 0x4013,
  LOCAL_VIDEO_STATA_ERROR: 0x4014,
  REMOTE_AUDIO_STATA_ERROR: 0x4015,
  REMOTE_VIDEO_STATA_ERROR: 0x4016,
  LOCAL_SWITCH_SIMULCAST: 0x4017,
  REMOTE_SWITCH_SIMULCAST: 0x4018,
  SUBSCRIPTION_TIMEOUT: 0x4042,
  UNKNOWN: '0xFFFF',

  INIT_STREAM_FAILED: 0x3001,
  PLAY_STREAM_ERROR: 0x3002,
  SET_AUDIO_OUTPUT_FAILED: 0x3003,
  SET_VIDEO_PROFILE_ERROR: 0x3004,
  SET_SCREEN_SHARE_FAILED: 0x3005,
  SWITCH_DEVICE_FAILED: 0x3006,
  ADD_TRACK_FAILED: 0x3007,
  REMOVE_TRACK_FAILED: 0x3008,
  REPLACE_TRACK_FAILED: 0x3009,
  PLAY_NOT_ALLOWED: 0x4043,
  DEVICE_AUTO_RECOVER_FAILED: 0x4044,
  CANDIDATE_COLLECT_FAILED: 0x4045,
  RTCPEERCONNECTION_SATE_FAILED: 0x4060,

  DEVICE_NOT_FOUND: 0x100,
  H264_NOT_SUPPORTED: 0x101,
  CAMERAS_NOT_FOUND: 0x102,
  MICROPHONES_NOT_FOUND: 0x103,
  SPEAKERS_NOT_FOUND: 0x104,
  OS_NOT_SUPPORTED: 0x105,
  WEBRTC_NOT_SUPPORTED: 0x106,
  BROWSER_NOT_SUPPORTED: 0x107,

  SIGNAL_CHANNEL_SETUP_FAILED: 0x5001,
  SIGNAL_CHANNEL_RECONNECTION_FAILED: 0x5002,
  SERVER_TIMEOUT: 0x5003,

  SERVER_UNKNOWN_ERROR: -10011,
  AUTHORIZATION_FAILED: -10013,
  GET_SERVER_NODE_FAILED: -10015,
  REQUEST_TIMEOUT: -10020,
} as const

/** The one error value of the library: thrown, rejected with, or emitted as "error". */
export class RtcError extends Error {
  /**
   * Typed as any number, not just the table's values, so a code that isn't listed there fits as
   * well.
   */
  readonly code: number

  constructor({ code, message, name }: { code: number; message: string; name?: string }) {
    super(message)
    this.code = code
    // the platform's own name ("NotAllowedError") where a failed capture is wrapped
    this.name = name ?? 'RtcError'
  }
}

/** The text of anything that was thrown or rejected with. */
export const errorText = (error: unknown) =>
  error instanceof Error
    ? error.message
    : typeof error === 'string'
      ? error
      : error == null
        ? ''
        : JSON.stringify(error)
