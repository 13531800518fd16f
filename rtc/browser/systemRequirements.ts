import { RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError, type Logger } from '../log/Logger'
import { detectBrowserMajor } from './detectBrowser'

const OLDEST_VERSIONS: Partial<Record<string, number>> = { Chrome: 74, Edge: 80, Firefox: 66, OPR: 60, Safari: 13 }

export interface SystemRequirementsResult {
  result: boolean
  detail: {
    isBrowserSupported: boolean
    isWebRTCSupported: boolean
    isMediaDevicesSupported: boolean
    isH264Supported: boolean
  }
}

export function isBrowserSupported(userAgent = navigator.userAgent): boolean {
  if (userAgent.toLowerCase().includes('mobile')) return true
  const { browser, version } = detectBrowserMajor(userAgent)
  return version >= (OLDEST_VERSIONS[browser] ?? Infinity)
}

/** Whether sound and picture can travel here. Rejects with H264_NOT_SUPPORTED when the browser can't even make an offer. */
export async function checkSystemRequirements(logger: Logger): Promise<SystemRequirementsResult> {
  const isWebRTCSupported = ['RTCPeerConnection', 'webkitRTCPeerConnection', 'RTCIceGatherer'].some(
    (name) => name in globalThis,
  )
  const detail = {
    isBrowserSupported: isBrowserSupported(),
    isWebRTCSupported,
    isMediaDevicesSupported: canUseDevices('getUserMedia', 'enumerateDevices'),
    isH264Supported: isWebRTCSupported && (await offersH264(logger)),
  }
  return { result: Object.values(detail).every(Boolean), detail }
}

/** Plain http pages have no media devices at all. */
const canUseDevices = (...methods: (keyof MediaDevices)[]) =>
  Boolean(navigator.mediaDevices) && methods.every((method) => method in navigator.mediaDevices)

async function offersH264(logger: Logger): Promise<boolean> {
  const connection = new RTCPeerConnection()
  try {
    const { sdp } = await connection.createOffer({ offerToReceiveAudio: true, offerToReceiveVideo: true })
    return Boolean(sdp?.toLowerCase().includes('h264'))
  } catch {
    const code = RTC_ERROR_CODES.H264_NOT_SUPPORTED
    reportError(logger, code)
    throw new RtcError({ code, message: 'h264 not supported' })
  } finally {
    connection.close()
  }
}

export const isScreenShareSupported = () => canUseDevices('getDisplayMedia')

/** The small layer beside the full picture comes from a captured canvas. */
export const isSmallStreamSupported = () => 'captureStream' in HTMLCanvasElement.prototype

export const isBeautyStreamSupported = () =>
  detectBrowserMajor().browser !== 'Safari' && 'MediaStreamTrackGenerator' in globalThis
