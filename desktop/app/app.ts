/*
 * Keeps the life cycle, the paths and the remembered settings of the running application in one
 * shared object that follows the interface of Electron's app. Once Chromium runs, becomeReady
 * fires the events that release whenReady. An orderly end goes through quit, which asks listeners
 * and windows in turn and reaches exit only when nobody refuses; exit itself asks nobody. Many
 * calls that would change the system around it are only recorded or remembered, and the getters
 * answer from that memory.
 */
import type {
  AboutPanelOptionsOptions,
  LoginItemSettings,
  ProcessMetric,
  Rectangle,
  RelaunchOptions,
  Settings,
} from 'electron'
import { browser } from '../chromium/browser'
import { record } from '../record'
import { shellEvent, ShellObject } from '../shellObject'
import { addressOf, hasViewer, readPlace, tellAddress } from '../viewer/place'
import { commandLine } from './commandLine'
import { InstanceLock } from './instanceLock'
import { systemLanguage } from './language'
import { appFolder } from './packageFile'
import { Paths } from './paths'
import { appName, appVersion, userAgent } from './userAgent'

/** What the application must know of a window to end in order. */
interface OpenWindow {
  close(): void
  isDestroyed(): boolean
  isFocused(): boolean
  getBounds(): Rectangle
}

/**
 * Gives undefined on other systems, so a caller there has to test for the method or use ?. before
 * calling it.
 */
const onWindows = <Member>(member: Member): Member | undefined => (process.platform === 'win32' ? member : undefined)

class App extends ShellObject {
  readonly isPackaged = false
  readonly commandLine = commandLine
  readonly dock = undefined
  /** These exist on Windows only. */
  readonly setAppUserModelId = onWindows((id: string) => record('app.setAppUserModelId', id))
  readonly setUserTasks = onWindows((tasks: unknown[]) => (record('app.setUserTasks', tasks), true))
  applicationMenu: unknown = null
  badgeCount = 0
  name = appName
  userAgentFallback = userAgent
  /** All windows, in the order of their creation. */
  readonly windows: OpenWindow[] = []

  /**
   * Takes a function and not the name itself, so that a later setName still changes the default
   * data folder.
   */
  private readonly paths = new Paths(() => this.name)
  /**
   * Subscribed while the object is built, hence before any outside listener. Since it is a
   * promise, whenReady also works for those who ask after the event has passed.
   */
  private readonly readiness = new Promise<void>((resolve) => this.once('ready', resolve))
  private ready = false
  /**
   * Also true while quit is still asking, and false again after a refusal.
   */
  isQuitting = false
  private exiting = false
  private lock: InstanceLock | undefined
  private loginItem: Settings = {}

  // life
  whenReady(): Promise<void> {
    return this.readiness
  }

  isReady(): boolean {
    return this.ready
  }

  /** Called once, when Chromium runs. */
  becomeReady(): void {
    // Set before the events, so that a listener calling isReady gets true.
    this.ready = true
    this.emit('will-finish-launching')
    this.emit('ready', shellEvent(), {})
  }

  /** Asks the host and every window; any of them may refuse. */
  quit(): void {
    if (this.isQuitting) return
    // Set before anyone is asked: closing the last window leads to handleWindowClosed, which would
    // otherwise start a second quit. The next line stops at the first refusal and puts the flag
    // back to false; windows closed until then stay closed.
    this.isQuitting = true
    this.isQuitting = this.ask('before-quit') && this.closeWindows() && this.ask('will-quit')
    if (this.isQuitting) this.exit(0)
  }

  private ask(name: string): boolean {
    // The answer is read as soon as emit returns, so a listener must call preventDefault
    // synchronously; after an await it comes too late.
    const event = shellEvent()
    this.emit(name, event)
    return !event.defaultPrevented
  }

  private closeWindows(): boolean {
    // Walks over a copy, because a window that closes may leave the list during the loop.
    for (const window of this.windows.slice()) {
      window.close()
      // A window that still exists directly after close() counts as a refusal, and the windows
      // after it are not touched.
      if (!window.isDestroyed()) return false
    }
    return true
  }

  handleWindowClosed(): void {
    // Expects the closed window to have left the list already. Without a listener for the event
    // emit returns false, and the application ends by itself; with one, the listener decides.
    if (this.windows.length > 0 || this.isQuitting) return
    if (!this.emit('window-all-closed')) this.quit()
  }

  /**
   * Only the first call counts, along with its exit code. The lock is given back before Chromium
   * has ended, and finally makes the process exit even when ending Chromium fails.
   */
  exit(exitCode = 0): void {
    if (this.exiting) return
    this.exiting = true
    this.emit('quit', shellEvent(), exitCode)
    this.releaseSingleInstanceLock()
    void browser.end().finally(() => process.exit(exitCode))
  }

  relaunch(options?: RelaunchOptions): void {
    record('app.relaunch', options)
    // whoever started it, such as `npm start`, ends everything with it
    console.log('The application wants to be started again: please start it once it has ended.')
  }

  requestSingleInstanceLock(additionalData?: unknown): boolean {
    // Created once with the userData path of that moment. A host that wants another folder must
    // call setPath before its first request, as later changes don't move the lock.
    this.lock ??= new InstanceLock(this.getPath('userData'), (start) =>
      this.emit('second-instance', shellEvent(), start.arguments, start.workingDirectory, start.additionalData),
    )
    const isFirst = this.lock.take(additionalData)
    if (isFirst || !hasViewer()) return isFirst
    // whoever starts it twice has most likely lost the window; a folder that takes nothing names none
    const place = readPlace(this.getPath('sessionData'))
    // A place without a port has no address worth telling.
    if (place.port) tellAddress(addressOf(place))
    return isFirst
  }

  hasSingleInstanceLock(): boolean {
    return this.lock?.held ?? false
  }

  releaseSingleInstanceLock(): void {
    this.lock?.release()
  }

  // facts
  getAppPath(): string {
    return appFolder
  }

  getVersion(): string {
    return appVersion
  }

  getName(): string {
    return this.name
  }

  setName(name: string): void {
    this.name = name
  }

  getPath(name: string): string {
    return this.paths.get(name)
  }

  setPath(name: string, path: string): void {
    this.paths.set(name, path)
  }

  setAppLogsPath(path?: string): void {
    if (path) this.paths.set('logs', path)
  }

  getLocale(): string {
    return systemLanguage()
  }

  getSystemLocale(): string {
    return systemLanguage()
  }

  /**
   * "zh-CN" gives "CN"; a language without a country, such as "de", gives an empty string.
   */
  getLocaleCountryCode(): string {
    return systemLanguage().split('-')[1] ?? ''
  }

  getPreferredSystemLanguages(): string[] {
    return [systemLanguage()]
  }

  /** The host's own process; Chromium tells of its processes only when asked and waited for. */
  getAppMetrics(): Pick<ProcessMetric, 'pid' | 'type' | 'cpu' | 'memory' | 'creationTime'>[] {
    const { user, system } = process.cpuUsage()
    const { rss } = process.memoryUsage()
    // An average since the start, not a current load. The times are in microseconds, so dividing
    // by 1e4 gives seconds times 100: 3,000,000 µs within 60 seconds make 300 / 60 = 5 percent.
    const percentCPUUsage = (user + system) / 1e4 / process.uptime()
    // Both memory figures are in kilobytes: rss comes in bytes and is divided, maxRSS already
    // comes in kilobytes.
    return [
      {
        pid: process.pid,
        type: 'Browser',
        creationTime: Date.now() - process.uptime() * 1000,
        cpu: { percentCPUUsage, idleWakeupsPerSecond: 0 },
        memory: { workingSetSize: Math.round(rss / 1024), peakWorkingSetSize: process.resourceUsage().maxRSS },
      },
    ]
  }

  // the system around it
  focus(): void {}

  setLoginItemSettings(settings: Settings): void {
    record('app.setLoginItemSettings', settings)
    // Replaces the former settings as a whole, so a call without openAtLogin reads back as false.
    this.loginItem = settings
  }

  getLoginItemSettings(): LoginItemSettings {
    const { openAtLogin = false } = this.loginItem
    return {
      openAtLogin,
      wasOpenedAtLogin: false,
      status: openAtLogin ? 'enabled' : 'not-registered',
      executableWillLaunchAtLogin: openAtLogin,
      launchItems: [],
    }
  }

  setAsDefaultProtocolClient(protocol: string): boolean {
    record('app.setAsDefaultProtocolClient', protocol)
    return true
  }

  removeAsDefaultProtocolClient(protocol: string): boolean {
    record('app.removeAsDefaultProtocolClient', protocol)
    return true
  }

  isDefaultProtocolClient(_protocol: string): boolean {
    return false
  }

  setAboutPanelOptions(options: AboutPanelOptionsOptions): void {
    record('app.setAboutPanelOptions', options)
  }

  setBadgeCount(count = 0): boolean {
    this.badgeCount = count
    return true
  }

  getBadgeCount(): number {
    return this.badgeCount
  }

  disableHardwareAcceleration(): void {}
  enableSandbox(): void {}
  isAccessibilitySupportEnabled = (): boolean => false
}

export const app = new App()
export type { App }
