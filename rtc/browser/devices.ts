import { RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError, type Logger } from '../log/Logger'
import type { DeviceEntry } from '../types/media'

interface DeviceList {
  holds: (device: MediaDeviceInfo) => boolean
  /** Stands before the position of a device whose name is hidden, as all are before the first permission. */
  label: (device: MediaDeviceInfo) => string
  code: number
}

/** Windows lists the microphone for calls a second time. */
const isSecondMicrophone = ({ kind, deviceId }: MediaDeviceInfo) =>
  kind === 'audioinput' && deviceId === 'communications'

/** Throws at once where the page has no media devices, as plain http pages do. */
const lister =
  ({ holds, label, code }: DeviceList) =>
  (logger: Logger): Promise<DeviceEntry[]> => {
    if (!navigator.mediaDevices) {
      reportError(logger, code)
      throw new RtcError({ code, message: 'navigator.mediaDevices is undefined' })
    }
    return navigator.mediaDevices.enumerateDevices().then((devices) =>
      devices.filter(holds).map((device, position) => ({
        label: device.label || `${label(device)}_${position}`,
        deviceId: device.deviceId,
        kind: device.kind,
        ...(device.groupId && { groupId: device.groupId }),
      })),
    )
  }

export const getDevices = lister({
  holds: (device) => !isSecondMicrophone(device),
  label: ({ kind }) => kind,
  code: RTC_ERROR_CODES.DEVICE_NOT_FOUND,
})
export const getCameras = lister({
  holds: ({ kind }) => kind === 'videoinput',
  label: () => 'camera',
  code: RTC_ERROR_CODES.CAMERAS_NOT_FOUND,
})
export const getMicrophones = lister({
  holds: (device) => device.kind === 'audioinput' && !isSecondMicrophone(device),
  label: () => 'microphone',
  code: RTC_ERROR_CODES.MICROPHONES_NOT_FOUND,
})
export const getSpeakers = lister({
  holds: ({ kind }) => kind === 'audiooutput',
  label: () => 'speaker',
  code: RTC_ERROR_CODES.SPEAKERS_NOT_FOUND,
})
