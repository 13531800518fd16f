/**
 * Every site has these. Whatever else the shell knows, or comes to know, reads, watches or controls something of the
 * user's: outside sites get it only when the user agrees.
 */
const FREE_PERMISSIONS: readonly string[] = [
  'background-sync',
  'clipboard-sanitized-write',
  'fullscreen',
  'mediaKeySystem',
  'persistent-storage',
  'pointerLock',
  'screen-wake-lock',
  'storage-access',
  'top-level-storage-access',
]

const PERMISSION_LABELS: Record<string, string> = {
  media: '屏幕采集', // such a wish names no type: one for devices does
  audioCapture: '麦克风',
  videoCapture: '摄像头',
  geolocation: '地理位置',
  'geolocation-approximate': '地理位置',
  'display-capture': '屏幕采集',
  midi: 'MIDI 设备',
  midiSysex: 'MIDI 设备',
  notifications: '通知',
  hid: 'HID 设备',
  serial: '串口设备',
  usb: 'USB 设备',
  'clipboard-read': '读取剪贴板',
  'deprecated-sync-clipboard-read': '读取剪贴板',
  'idle-detection': '检测您是否在使用电脑',
  keyboardLock: '锁定键盘',
  'local-fonts': '本机字体',
  'local-network': '本地网络',
  'local-network-access': '本地网络',
  'loopback-network': '本机上的其他程序',
  sensors: '传感器',
  'speaker-selection': '扬声器',
  'window-management': '管理窗口',
}
const MEDIA_LABELS: Record<string, string> = {
  'media:audio': '麦克风',
  'media:video': '摄像头',
  'display-capture:audio': '电脑播放的声音',
  'display-capture:video': '屏幕采集',
}

export interface Wish {
  permission: string
  mediaTypes?: readonly string[]
  /** What an "openExternal" opens. */
  externalURL?: string
  /** Of a "fileSystem". */
  fileAccessType?: 'readable' | 'writable'
  filePath?: string
}

const schemeOf = (address: string): string => /^[a-z][a-z0-9+.-]*:/i.exec(address)?.[0].toLowerCase() ?? address

/** An address of another scheme starts another program, so only writing a mail and calling are free. */
export function isSensitive({ permission, externalURL, fileAccessType }: Wish): boolean {
  if (permission === 'openExternal') return !['mailto:', 'tel:'].includes(schemeOf(externalURL ?? ''))
  // the user has picked the file for that
  if (permission === 'fileSystem') return fileAccessType !== 'readable'
  return !FREE_PERMISSIONS.includes(permission)
}

/** The whole screen, which no site can have. A wish for media that names no type is one for it. */
export const isOfScreen = ({ permission, mediaTypes }: Wish): boolean =>
  permission === 'display-capture' || (permission === 'media' && !mediaTypes?.length)

export function permissionLabel({ permission, mediaTypes, externalURL, filePath }: Wish): string {
  if (permission === 'openExternal') return `外部程序（${schemeOf(externalURL ?? '')}）`
  if (permission === 'fileSystem') return `修改文件（${filePath ?? ''}）`
  if (mediaTypes?.length) return mediaTypes.map((type) => MEDIA_LABELS[`${permission}:${type}`] ?? type).join(' / ')
  return PERMISSION_LABELS[permission] ?? permission
}

/** Under these the user's answer is kept: a yes to one program, file or device is no consent to others. */
export function decisionKeys(asker: string, { permission, mediaTypes, externalURL, filePath }: Wish): string[] {
  const subjects = mediaTypes?.length ? mediaTypes : [filePath ?? schemeOf(externalURL ?? '')]
  return subjects.map((subject) => `${asker}::${permission}:${subject}`)
}
