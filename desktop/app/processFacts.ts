/** What the real shell adds to Node's own facts about the process. */
export const SHELL_VERSIONS = { electron: '45.8.2', chrome: '156.0.0.0' }

export function describeProcess(resourcesPath: string): void {
  Object.defineProperty(process, 'versions', { value: { ...process.versions, ...SHELL_VERSIONS } })
  Object.assign(process, { type: 'browser', resourcesPath, defaultApp: true })
}
