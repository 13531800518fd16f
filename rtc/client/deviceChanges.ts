import { getDevices } from '../browser/devices'
import { errorText, RTC_ERROR_CODES } from '../errors'
import { reportError } from '../log/Logger'
import type { LocalStream } from '../streams/LocalStream'
import type { DeviceEntry, MediaKind } from '../types/media'
import type { RtcClient } from './RtcClient'
import { whenStayEnds } from './shared'

const EVENTS = {
  audioinput: ['recording-device-changed', 'microphone'],
  videoinput: ['camera-changed', 'camera'],
  audiooutput: ['playback-device-changed', 'speaker'],
} as const

const CAPTURES = [
  { kind: 'audio', input: 'audioinput', device: 'microphone' },
  { kind: 'video', input: 'videoinput', device: 'camera' },
] as const

interface DeviceSwitch {
  kind: MediaKind
  /** Without one the browser chooses. */
  deviceId?: string
}

const isIn = (list: DeviceEntry[]) => {
  const ids = new Set(list.map(({ deviceId }) => deviceId))
  return ({ deviceId }: DeviceEntry) => ids.has(deviceId)
}

/** Before the first permission browsers hide which devices there are: those can't be told apart from later ones. */
function compareDevices(before: DeviceEntry[], now: DeviceEntry[]) {
  const [wasThere, isThere] = [isIn(before), isIn(now)]
  const hidden = before.filter(({ deviceId }) => !deviceId).map(({ kind }) => kind)
  // some browsers list no speakers at all until then
  if (hidden.includes('audioinput')) hidden.push('audiooutput')
  return {
    added: now.filter((device) => !wasThere(device) && !hidden.includes(device.kind)),
    removed: before.filter((device) => device.deviceId && !isThere(device)),
  }
}

/** Which devices a stream shall take: the first of their kind, or others for those that were pulled out. */
export function chooseSwitches(
  before: DeviceEntry[],
  now: DeviceEntry[],
  stream: { has: Record<MediaKind, boolean>; inUse: Record<MediaKind, string> },
): DeviceSwitch[] {
  const { added } = compareDevices(before, now)
  return CAPTURES.filter(({ kind }) => stream.has[kind]).flatMap(({ kind, input }): DeviceSwitch[] => {
    const isInput = (device: DeviceEntry) => device.kind === input
    const first = added.find(isInput)
    if (first && !before.some(isInput)) {
      const preferred = now.find((device) => isInput(device) && device.deviceId === 'default')
      return [{ kind, deviceId: (preferred ?? first).deviceId }]
    }
    const isInUse = (device: DeviceEntry) => isInput(device) && device.deviceId === stream.inUse[kind]
    // behind a hidden name there may have been any device
    const wasThere = before.some((device) => isInUse(device) || (isInput(device) && !device.deviceId))
    return wasThere && !now.some(isInUse) && now.some(isInput) ? [{ kind }] : []
  })
}

function tellFailure(client: RtcClient, error: unknown) {
  const message = `on device change error, ${errorText(error)}`
  reportError(client.logger, RTC_ERROR_CODES.SWITCH_DEVICE_FAILED, message)
}

async function follow(client: RtcClient, stream: LocalStream, before: DeviceEntry[], now: DeviceEntry[]) {
  const { microphone, camera } = stream.getDevicesInfoInUse()
  const inUse = { audio: microphone.deviceId, video: camera.deviceId }
  const has = { audio: stream.hasDevice('audio'), video: stream.hasDevice('video') }
  const switches = chooseSwitches(before, now, { has, inUse })
  // a device that was gone for a moment has ended its track all the same
  stream.replaceLostDevices(switches.map(({ kind }) => kind))
  for (const { kind, deviceId } of switches) {
    client.logger.warn(`${kind} device changes from ${inUse[kind]} to ${deviceId ?? 'another one'}`)
    const id = kind === 'audio' ? { microphoneId: deviceId } : { cameraId: deviceId }
    try {
      await stream.updateStream({ [kind]: true, ...id })
      client.emitter.emit('auto-switch-device', { type: kind, ...(deviceId && { deviceId }) })
    } catch (error) {
      // the other kind, other streams and the page have to go on
      tellFailure(client, error)
    }
  }
}

async function takeChange(client: RtcClient) {
  const comparison = ++client.deviceComparisons
  const now = await getDevices(client.logger)
  // the next one sees this change, too
  if (comparison !== client.deviceComparisons) return
  const before = client.devices
  client.devices = now
  const { added, removed } = compareDevices(before, now)
  client.logger.info('onDeviceChange', JSON.stringify({ added, removed }))
  for (const stream of client.localStreams) if (!stream.screen) await follow(client, stream, before, now)
  if (added.some(({ kind }) => kind === 'audiooutput') && now.some(({ deviceId }) => deviceId === 'default'))
    for (const remote of client.remoteStreams.values()) remote.setAudioOutput('default')
  for (const [devices, state] of [
    [added, 'ADD'],
    [removed, 'REMOVE'],
  ] as const)
    for (const { kind, deviceId, label } of devices) {
      const [event, name] = EVENTS[kind]
      client.logger.info(`${name} ${state} ${label}`)
      client.emitter.emit(event, { deviceId, state })
    }
}

/** Every reading of the list in a room counts as a change: nothing else tells what has happened before it. */
export function lookForChanges(client: RtcClient) {
  if (client.ssl && navigator.mediaDevices) takeChange(client).catch((error: unknown) => tellFailure(client, error))
}

/** Follows devices that are plugged in and out, as long as the client is in a room. */
export function watchDevices(client: RtcClient) {
  const { mediaDevices } = navigator
  if (!client.ssl || !mediaDevices) return
  const handleChange = () => lookForChanges(client)
  mediaDevices.addEventListener('devicechange', handleChange)
  whenStayEnds(client, () => mediaDevices.removeEventListener('devicechange', handleChange))
}
