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

export interface UpdateNotices {
  'update:download': (info: UpdateInfo) => void
  'update:create-window': (info: UpdateInfo) => void
  'update:show': (info: UpdateInfo) => void
  'update:cancel-download': () => void
  'update:install': () => void
}
export interface UpdatePushes {
  'update:package-ready': (ready: { updateInfo?: UpdateInfo; downloadedPath?: string }) => void
}
