/*
 * Holds the rules of the update window as a pure reducer: each event gives a new state, and
 * nothing is sent from here. A `progress` of 100 makes the window offer the install, and 0 the
 * download. Failures set `message` and `needsPackage`, which later steps clear through `solved`.
 */
import type { InstallResult, UpdateInfo } from '../../../shared/channels/update'

export interface UpdateState {
  info: UpdateInfo
  /** Whole percent. */
  progress: number
  /**
   * Empty as long as no package is known; an install can't begin then.
   */
  path: string
  installing: boolean
  /** Why the last attempt failed. */
  message: string
  /** The package is gone or was refused: only another download helps. */
  needsPackage: boolean
}

export const initialState: UpdateState = {
  info: {},
  progress: 0,
  path: '',
  installing: false,
  message: '',
  needsPackage: false,
}

/**
 * Spread last into a new state by the steps that make an earlier failure out of date.
 */
const solved = { message: '', needsPackage: false }

export type UpdateEvent =
  | { kind: 'info'; info: UpdateInfo }
  | { kind: 'progress'; percent: number }
  | { kind: 'downloaded'; path: string }
  | { kind: 'download-failed' }
  | { kind: 'download-asked' }
  | { kind: 'install-asked' }
  | { kind: 'install-started' }
  | { kind: 'install-failed'; result: InstallResult }

export function applyEvent(state: UpdateState, event: UpdateEvent): UpdateState {
  switch (event.kind) {
    case 'info': {
      const { info } = event
      const path = info.downloadedPath
      // News that carries a path counts as a finished download. `installing` lives on only for the
      // very path being installed; another package ends it, and its button can be pressed.
      if (path) return { info, path, progress: 100, installing: state.installing && path === state.path, ...solved }
      // path and progress of another version say nothing about this one
      return info.latestVersion === state.info.latestVersion ? { ...state, info } : { ...initialState, info }
    }
    case 'progress':
      return { ...state, progress: event.percent }
    case 'downloaded':
      return { ...state, path: event.path, progress: 100 }
    case 'download-failed':
      // Back to 0, so that the main button returns in place of the progress bar.
      return { ...state, progress: 0, message: '下载出现了一点小问题，请稍后重试', needsPackage: true }
    case 'download-asked':
      // `needsPackage` stays, so the button goes on reading '重新下载' until the first progress
      // arrives.
      return { ...state, message: '' }
    case 'install-asked':
      if (state.path) return { ...state, progress: 100, installing: true, ...solved }
      return { ...state, progress: 0, message: '路径无效，请重新下载', needsPackage: true }
    case 'install-started':
      return { ...state, ...solved }
    case 'install-failed':
      return { ...state, installing: false, ...failureOf(event.result) }
  }
}

/**
 * A missing package clears path and progress, which leads back to the download. Any other failure
 * keeps the path and sets 100, so the same package can be tried again.
 */
function failureOf(result: InstallResult): Partial<UpdateState> {
  // Cuts a leading warning sign, its optional variation selector and the spaces after it: '⚠️
  // 磁盘已满' becomes '磁盘已满'. An empty rest falls back to the texts below.
  const text = result.ok ? '' : result.message.replace(/^\u26a0\ufe0f?\s*/u, '') // the screen has a sign of its own
  return !result.ok && result.code === 'PACKAGE_NOT_FOUND'
    ? { message: text || '下载失败', needsPackage: true, path: '', progress: 0 }
    : { message: text || '安装失败，请重试', needsPackage: false, progress: 100 }
}
