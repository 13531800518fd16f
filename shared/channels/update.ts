export interface UpdateInfo {
  upgradeRequired?: boolean
  updateManagedBySystem?: boolean
  latestVersion?: string
  version?: string
  upgradeLink?: string
  /** 5 forces the update. */
  upgradeLevel?: number
  upgradeNote?: string
  productName?: string
  downloadedPath?: string
  /** The update button on the title bar, in window pixels. */
  buttonPosition?: { x: number; y: number; right: number; width: number; height: number }
}

export type InstallFailure = {
  code: 'PACKAGE_NOT_FOUND' | 'INSTALL_FAILED' | 'INSTALL_LAUNCH_FAILED'
  message: string
}
export type InstallResult = { ok: true } | ({ ok: false } & InstallFailure)

export interface UpdateNotices {
  'update:download': (info: UpdateInfo) => void
  'update:create-window': (info: UpdateInfo) => void
  'update:show': (info: UpdateInfo) => void
  'update:cancel-download': () => void
  /** The path of the package. */
  'update:install': (path: string) => void
  'update:hide-window': () => void
  /** The update window's page listens. */
  'update:ready': () => void
}
/** All but the first are about the version that the update window shows. */
export interface UpdatePushes {
  'update:package-ready': (ready: { updateInfo?: UpdateInfo; downloadedPath?: string }) => void
  'update:info': (info: UpdateInfo) => void
  /** Whole percent. */
  'update:progress': (percent: number) => void
  'update:download-failed': () => void
  'update:downloaded': (path: string) => void
  'update:install-started': () => void
  'update:install-failed': (result: InstallResult) => void
}
