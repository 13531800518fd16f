import { existsSync, statfsSync } from 'node:fs'
import { ADDRESS_BAR_PAGES } from './addressBar'

const DISABLED_FEATURES = [
  'IsolateOrigins', // foreign frames stay in the page's own target, where the request hooks see them
  'site-per-process',
  'BackForwardCache', // the real shell loads a page again when its history leads back to it
  'DisableLoadExtensionCommandLineSwitch', // the proxy setting goes through an extension
  ...ADDRESS_BAR_PAGES,
]

const FLAGS = [
  '--headless=new',
  '--remote-debugging-pipe',
  '--no-startup-window',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-sync',
  '--disable-auto-reload', // of pages that couldn't be loaded
  '--disable-search-engine-choice-screen',
  '--password-store=basic',
  '--use-mock-keychain',
  '--allow-file-access-from-files', // modules from file: addresses
  '--disable-site-isolation-trials',
  `--disable-features=${DISABLED_FEATURES.join()}`,
  '--enable-blink-features=BlockingFocusWithoutUserActivation', // the host asks for it in the preferences of its pages
  '--blink-settings=allowScriptsToCloseWindows=true',
  '--disable-popup-blocking', // setWindowOpenHandler decides
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  '--use-fake-device-for-media-stream', // a microphone that beeps; the machine's own is nobody's here
]

export interface ChromiumOptions {
  program: string
  folder: string
  environment: NodeJS.ProcessEnv
  proxyExtension: string
  userAgent: string
  language: string
  /** Opens Chromium to every program on this machine; only for tools that ask for it. */
  debuggingPort?: number
  /** Switches that the host appended itself. */
  further: string[]
}

/** What a page and the browser share lies there; some containers give it 64 MB, and pages die. */
const SHARED_MEMORY = '/dev/shm'
const ENOUGH_SHARED_MEMORY = 2 ** 30

function hasLittleSharedMemory(): boolean {
  if (!existsSync(SHARED_MEMORY)) return false
  const { bavail, bsize } = statfsSync(SHARED_MEMORY)
  return bavail * bsize < ENOUGH_SHARED_MEMORY
}

export function chromiumFlags(options: ChromiumOptions): string[] {
  return [
    ...FLAGS,
    `--user-data-dir=${options.folder}`,
    `--load-extension=${options.proxyExtension}`,
    `--user-agent=${options.userAgent}`,
    `--lang=${options.language}`,
    `--accept-lang=${options.language}`,
    ...(options.debuggingPort === undefined ? [] : [`--remote-debugging-port=${options.debuggingPort}`]),
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ...(hasLittleSharedMemory() ? ['--disable-dev-shm-usage'] : []),
    ...options.further,
  ]
}
