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

/** The device behind the first of these tracks; one that the page has made itself leaves what was known before. */
export function deviceBehind(tracks: MediaStreamTrack[], known: DeviceInUse): DeviceInUse {
  const [track] = tracks
  if (!track) return deviceWithId()
  const { deviceId, groupId = '' } = track.getSettings()
  return deviceId ? { deviceId, groupId, label: track.label } : known
}
