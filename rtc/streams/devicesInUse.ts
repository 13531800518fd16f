export interface DeviceInUse {
  deviceId: string
  groupId: string
  label: string
}

export interface DevicesInUse {
  camera: DeviceInUse
  microphone: DeviceInUse
}

export const deviceWithId = (deviceId = ''): DeviceInUse => ({ deviceId, groupId: '', label: '' })

/** Treated copies of a camera's picture, each with the camera's own track. */
const originals = new WeakMap<MediaStreamTrack, MediaStreamTrack>()

export const noteOriginal = (copy: MediaStreamTrack, original: MediaStreamTrack) => void originals.set(copy, original)
export const originalOf = (track: MediaStreamTrack) => originals.get(track) ?? track

/** Tracks for which the library has opened a device. */
const opened = new WeakSet<MediaStreamTrack>()

export const noteOpened = (track: MediaStreamTrack) => void opened.add(track)

/** The device that a track comes from; undefined for what a page has made itself, such as a drawn picture. */
export function deviceOf(track: MediaStreamTrack): DeviceInUse | undefined {
  const original = originalOf(track)
  const { deviceId = '', groupId = '' } = original.getSettings()
  // browsers give an id to made tracks, too, but no group; Safari names no group at all before version 17
  return groupId || opened.has(original) ? { deviceId, groupId, label: original.label } : undefined
}

/** The device behind the first of these tracks; one that the page has made itself leaves what was known before. */
export function deviceBehind([track]: MediaStreamTrack[], known: DeviceInUse): DeviceInUse {
  return track ? (deviceOf(track) ?? known) : deviceWithId()
}
