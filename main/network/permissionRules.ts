/** Outside sites get these only when the user agrees. */
const SENSITIVE_PERMISSIONS: readonly string[] = [
  'media',
  'audioCapture',
  'videoCapture',
  'geolocation',
  'geolocation-approximate',
  'display-capture',
  'midi',
  'midiSysex',
  'hid',
  'serial',
  'usb',
]

const PERMISSION_LABELS: Record<string, string> = {
  media: '摄像头 / 麦克风',
  audioCapture: '麦克风',
  videoCapture: '摄像头',
  geolocation: '地理位置',
  'geolocation-approximate': '地理位置',
  'display-capture': '屏幕采集',
  midi: 'MIDI 设备',
  midiSysex: 'MIDI 设备',
  hid: 'HID 设备',
  serial: '串口设备',
  usb: 'USB 设备',
}
const MEDIA_LABELS: Record<string, string> = { audio: '麦克风', video: '摄像头' }

export interface Wish {
  permission: string
  mediaTypes?: readonly string[]
  /** What an "openExternal" opens. */
  externalURL?: string
}

const schemeOf = (address: string): string => /^[a-z][a-z0-9+.-]*:/i.exec(address)?.[0].toLowerCase() ?? address

/** An address of another scheme starts another program, so only writing a mail and calling are free. */
export function isSensitive({ permission, externalURL }: Wish): boolean {
  if (permission === 'openExternal') return !['mailto:', 'tel:'].includes(schemeOf(externalURL ?? ''))
  return SENSITIVE_PERMISSIONS.includes(permission)
}

export function permissionLabel({ permission, mediaTypes, externalURL }: Wish): string {
  if (permission === 'openExternal') return `外部程序（${schemeOf(externalURL ?? '')}）`
  if (permission === 'media' && mediaTypes?.length) {
    return mediaTypes.map((type) => MEDIA_LABELS[type] ?? type).join(' / ')
  }
  return PERMISSION_LABELS[permission] ?? permission
}

/** The key of the user's decision; agreeing to one program is no consent to others. */
export function decisionKey(origin: string, { permission, externalURL }: Wish): string {
  return `${origin}::${permission}${permission === 'openExternal' ? `:${schemeOf(externalURL ?? '')}` : ''}`
}
