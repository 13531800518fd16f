/*
 * Starts and stops two separate loudness reports and keeps the client's small stream settings. One
 * report runs on a timer in `client.volumeTimer` and reads the levels of streams the client
 * already holds. The other opens a microphone of its own and leaves a handle for stopping it in
 * `client.micMeter`. Starting either report first ends the one of its kind that ran before. The
 * small stream functions only change values on the client, and switching the feature on or off is
 * refused while camera video is being sent.
 */
import { isSmallStreamSupported } from '../browser/systemRequirements'
import { SoundMeter } from '../browser/SoundMeter'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import { MAIN_STREAM, type SmallStreamConfig } from '../types/media'
import type { RtcClient } from './RtcClient'
import { bury, invalidOperation } from './shared'

function requireNumber(client: RtcClient, interval: number) {
  if (typeof interval === 'number' && !Number.isNaN(interval)) return
  const code = RTC_ERROR_CODES.INVALID_PARAMETER
  reportError(client.logger, code)
  throw new RtcError({ code, message: 'parameter must be numeric type' })
}

/** Reports how loud everybody is, every so many milliseconds; 0 ends it, and so does the stay in the room. */
export function enableAudioVolumeEvaluation(client: RtcClient, interval = 2000) {
  client.logger.info(`enableAudioVolumeEvaluation with interval: ${interval}`)
  bury(client, 'ENABLE_AUDIO_VOLUME_EVALUATION', `time:${interval}`)
  // Checked before the old timer is cleared, so a call with a wrong interval throws and leaves a
  // running report as it was.
  requireNumber(client, interval)
  clearInterval(client.volumeTimer)
  client.volumeTimer = undefined
  if (interval <= 0) return
  // The streams are collected anew on each tick, so one that is published or subscribed later
  // joins the next report without a restart. The period is cut to whole milliseconds and is at
  // least 16: 33.7 gives 33, and 5 gives 16.
  client.volumeTimer = setInterval(
    () => {
      const local = [...client.localStreams].filter(({ screen, published }) => !screen && published)
      const remote = [...client.remoteStreams.values()].filter(
        (stream) => stream.getType() === MAIN_STREAM && stream.subscribed,
      )
      // Levels become whole numbers, rounded down: 0.256 is reported as 25.
      const result = [...local, ...remote].map((stream) => ({
        userId: stream.getUserId(),
        audioVolume: Math.floor(100 * stream.getAudioLevel()),
        stream,
      }))
      client.emitter.emit('audio-volume', { result })
    },
    Math.max(Math.floor(interval), 16),
  )
}

/** Reports how loud a microphone is, in a room or not, until it is called with a negative interval. */
export async function enableMicVolume(client: RtcClient, interval = 1000, deviceId?: string): Promise<void> {
  requireNumber(client, interval)
  client.micMeter?.stop()
  client.micMeter = undefined
  if (interval < 0) return
  // Does nothing until the sound meter runs. A stop before that only sets `isStopped`, which is
  // looked at once the microphone has been granted.
  let end = () => {}
  let isStopped = false
  const meter = {
    stop() {
      isStopped = true
      end()
    },
  }
  // Stored before the wait for permission, so that a second call can stop this one while the user
  // is still being asked.
  client.micMeter = meter
  try {
    const audio = deviceId ? { deviceId: { exact: deviceId } } : true
    const stream = await navigator.mediaDevices.getUserMedia({ audio })
    const [track] = stream.getAudioTracks()
    // called off while the user was asked
    if (isStopped || !track) {
      track?.stop()
      return
    }
    client.logger.info('microphone permission is ok')
    const sound = new SoundMeter()
    sound.connectToSource(track)
    const report = () => client.emitter.emit('mic-volume', { volumes: Math.round(100 * sound.getVolume()) })
    // An interval of 0 doesn't stop this report, unlike the other one; it runs at the shortest
    // period, 100 ms.
    const timer = setInterval(report, Math.max(Math.floor(interval), 100))
    end = () => {
      clearInterval(timer)
      sound.stop()
      track.stop()
    }
  } catch (error) {
    // A refused or absent microphone is only logged: the promise still resolves, and no volume is
    // emitted.
    client.logger.error('init error ', errorText(error))
  }
}

const hasPublishedCamera = (client: RtcClient) =>
  [...client.localStreams].some((stream) => !stream.screen && stream.isSent('video'))

/** Camera streams that are published from here on send a small picture beside the full one. */
export async function enableSmallStream(client: RtcClient): Promise<true> {
  if (hasPublishedCamera(client)) throw invalidOperation('Cannot enable small stream after localStream published.')
  if (!isSmallStreamSupported()) throw invalidOperation('Your browser does not support opening small stream')
  client.isEnableSmallStream = true
  client.logger.info('SmallStream successfully enabled')
  bury(client, 'ENABLE_SMALL_STREAM')
  return true
}

/**
 * Bound to the same condition as enabling, so the flag doesn't change under a camera whose video
 * is already going out.
 */
export async function disableSmallStream(client: RtcClient): Promise<true> {
  if (hasPublishedCamera(client)) throw invalidOperation('Cannot enable small stream after having published.')
  client.isEnableSmallStream = false
  client.logger.info('SmallStream successfully disabled')
  bury(client, 'DISABLE_SMALL_STREAM')
  return true
}

export function setSmallStreamProfile(client: RtcClient, { width, height, bitrate, framerate }: SmallStreamConfig) {
  client.logger.info(`setSmallStreamProfile:width=${width},height=${height},bitrate=${bitrate},framerate=${framerate}`)
  const profile = { width, height, bitrate, framerate }
  // A negative value throws before anything is stored, so the previous profile stays in force.
  // Zero is accepted.
  if (Object.values(profile).some((value) => value < 0)) throw invalidOperation('Small stream profile is invalid.')
  bury(client, 'SET_SMALL_STREAM_PROFILE', JSON.stringify(profile))
  client.smallStreamConfig = profile
}
