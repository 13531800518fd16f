/** Events of the real shell that a host may wait for in vain here. */
const SILENT: Record<string, string[]> = {
  App: ['certificate-error', 'child-process-gone', 'login'],
  BaseWindow: ['app-command', 'query-session-end', 'session-end', 'system-context-menu', 'will-move', 'will-resize'],
  BrowserWindow: ['responsive', 'unresponsive'],
  Session: ['select-hid-device', 'select-serial-port', 'select-usb-device'],
  WebContents: [
    'audio-state-changed',
    'certificate-error',
    'devtools-closed',
    'devtools-opened',
    'did-change-theme-color',
    'found-in-page',
    'login',
    'media-paused',
    'media-started-playing',
    'paint',
    'select-client-certificate',
    'zoom-changed',
  ],
}

const told = new Set<string>()

/** Says once that an event never comes, when somebody begins to wait for it. */
export function warnOfSilence(classes: string[], event: string | symbol): void {
  const owner = classes.find((name) => SILENT[name]?.includes(String(event)))
  if (!owner || told.has(`${owner} ${String(event)}`)) return
  told.add(`${owner} ${String(event)}`)
  console.warn(`The stand-in for the desktop shell never emits "${String(event)}" of ${owner}`)
}
