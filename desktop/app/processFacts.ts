/** What the real shell adds to Node's own facts about the process. */
export const SHELL_VERSIONS = { electron: '45.8.2', chrome: '156.0.0.0' }

export function describeProcess(resourcesPath: string): void {
  Object.defineProperty(process, 'versions', { value: { ...process.versions, ...SHELL_VERSIONS } })
  // the stand-in's own desktop places windows as X11 does, whatever the machine's does
  delete process.env.WAYLAND_DISPLAY
  delete process.env.XDG_SESSION_TYPE
  Object.assign(process, { type: 'browser', resourcesPath, defaultApp: true })
}
