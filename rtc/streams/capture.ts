/*
 * Opens cameras, microphones and screens with constraints built from the capture options. Both
 * entry points first check that the page has media devices at all, then ask the browser. Tracks
 * from getUserMedia are noted as opened, which lets deviceOf() recognise them later; screen tracks
 * are not. Failures reach the caller as rejections.
 */
import { getCameras, getMicrophones } from '../browser/devices'
import { RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError, type Logger } from '../log/Logger'
import type { AudioProfile, DeviceEntry, VideoProfile } from '../types/media'
import { noteOpened } from './devicesInUse'

export interface CaptureOptions {
  audio?: boolean
  video?: boolean
  /** The sound of the system, with a screen. */
  screenAudio?: boolean
  facingMode?: string
  /** Without an id the browser's own choice is taken. */
  cameraId: string
  microphoneId: string
  audioProfile: AudioProfile
  videoProfile: VideoProfile
}

const SYSTEM_SOUND = { echoCancellation: true, noiseSuppression: true, sampleRate: 44_100 }
const OLDEST_CHROME_WITH_SYSTEM_SOUND = 74

export function stopTracks(stream: MediaStream | undefined) {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

/** Plain http pages have no devices: rejects without a value there. */
function requireDevices(logger: Logger): Promise<void> {
  if (navigator.mediaDevices) return Promise.resolve()
  reportError(logger, RTC_ERROR_CODES.DEVICE_NOT_FOUND, 'navigator.mediaDevices is undefined')
  // The rejection carries undefined, so a handler must not read a code or message from it
  // unchecked.
  return Promise.reject()
}

async function openDevices(constraints: MediaStreamConstraints): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia(constraints)
  for (const track of stream.getTracks()) noteOpened(track)
  return stream
}

/** Camera and microphone. */
export async function initAvStream(options: CaptureOptions, logger: Logger): Promise<MediaStream> {
  await requireDevices(logger)
  return openDevices({
    audio: options.audio && microphoneRequest(await list(getMicrophones, 'audio', logger), options),
    video: options.video && (await list(getCameras, 'video', logger)) && cameraRequest(options),
  })
}

async function list(devices: typeof getCameras, kind: 'audio' | 'video', logger: Logger): Promise<DeviceEntry[]> {
  const found = await devices(logger)
  // An empty list throws below, so initAvStream gets no further than the first kind that is
  // missing; microphones are looked up before cameras.
  if (found.length > 0) return found
  const code = RTC_ERROR_CODES.DEVICE_NOT_FOUND
  reportError(logger, code)
  const device = kind === 'audio' ? 'microphone' : 'camera'
  const message = `no ${device} detected, but you are trying to get ${kind} stream, please check your ${device} and the configeration on TELVO.createStream.`
  throw new RtcError({ code, message })
}

/**
 * With "exact" the browser rejects the request if that device is gone, instead of quietly taking
 * another. An empty id adds no constraint.
 */
const exactly = (deviceId: string | undefined) => (deviceId ? { deviceId: { exact: deviceId } } : {})

export function microphoneRequest(microphones: DeviceEntry[], { microphoneId, audioProfile }: CaptureOptions) {
  // Used only when no microphoneId is given: the "default" entry first, else the first with an id.
  // Browsers may list devices with empty ids before permission is granted; then nothing is found
  // and the browser chooses.
  const preset =
    microphones.find(({ deviceId }) => deviceId === 'default') ?? microphones.find(({ deviceId }) => deviceId)
  return {
    ...exactly(microphoneId || preset?.deviceId),
    echoCancellation: true,
    autoGainControl: true,
    noiseSuppression: true,
    sampleRate: audioProfile.sampleRate,
    channelCount: audioProfile.channelCount,
  }
}

const cameraRequest = ({ cameraId, facingMode, videoProfile: { width, height, frameRate } }: CaptureOptions) => ({
  ...exactly(cameraId),
  ...(facingMode && { facingMode }),
  width,
  height,
  frameRate,
})

/** The screen, with the system's sound or with a microphone. */
export async function initShareStream(options: CaptureOptions, logger: Logger): Promise<MediaStream> {
  await requireDevices(logger)
  const { width, height, frameRate } = options.videoProfile
  const sound = options.screenAudio && canCaptureSystemSound(logger) ? SYSTEM_SOUND : undefined
  const constraints = { video: { width, height, frameRate }, ...(sound && { audio: sound }) }
  // System sound has precedence: with both audio and screenAudio set, no microphone is opened, not
  // even when the browser can't capture system sound. The screen then comes without sound.
  const withMicrophone = options.audio && !options.screenAudio
  logger.info(`getDisplayMedia with contraints${withMicrophone ? 1 : 2}: ${JSON.stringify(constraints)}`)
  const screen = await navigator.mediaDevices.getDisplayMedia(constraints)
  if (!withMicrophone) return screen
  try {
    const { sampleRate, channelCount } = options.audioProfile
    const audio = { ...exactly(options.microphoneId), sampleRate, channelCount }
    const microphone = await openDevices({ audio, video: false })
    screen.addTrack(microphone.getAudioTracks()[0]!)
    return screen
  } catch (error) {
    // The screen is already being captured when the microphone fails, and the caller gets only the
    // error. Without this the capture would run on with nobody holding the stream to stop it.
    stopTracks(screen)
    throw error
  }
}

function canCaptureSystemSound(logger: Logger): boolean {
  const { userAgent } = navigator
  const version = Number(/chrome\/(\d+)/i.exec(userAgent)?.[1] ?? 0)
  // A user agent without "chrome/" counts as version 0 and fails. The second test shuts out
  // browsers that name both "Chrome/" and "Edge/"; those with "Edg/" pass.
  if (version >= OLDEST_CHROME_WITH_SYSTEM_SOUND && !/edge\//i.test(userAgent)) return true
  reportError(logger, RTC_ERROR_CODES.BROWSER_NOT_SUPPORTED, 'Your browser not support capture system audio')
  return false
}
