/*
 * Tracks the registered pages, limits how often they may report, and tells the statistics client
 * which of them the user sees. Registering a page creates a record that changes in place: a
 * navigation gives it a new id and reports a page view, and destruction removes it. Window events,
 * navigations and outside calls feed one queue of updates, which derive visibility from the
 * records, the windows and the two lock flags. The client is read from the shared state at each
 * use, so pages can be registered before there is one.
 */
import { randomUUID } from 'node:crypto'
import type { BrowserWindow, WebContents } from 'electron'
import type { PageRequest } from '../pages'
import { addressOf, isMainFrame } from '../pages'
import { logFailure } from './logFailure'
import type { StatisticsState } from './state'
import { isExpectedPage, type StatisticsRole } from './surfacePages'

/**
 * A full budget allows a burst of 100 reports, and one token comes back every 10 ms, so a page can
 * sustain 100 reports a second.
 */
const MAX_TOKENS = 100
const MAX_PENDING = 32
const MS_PER_TOKEN = 10

export interface StatisticsSurface {
  contents: WebContents
  role: StatisticsRole
  window: BrowserWindow
  visible: () => boolean
  /** New at every navigation. */
  id: string
  navigation: number
  /** Track reports that aren't finished. */
  pending: number
  tokens: number
  budgetAt: number
  /** The key that the page last gave itself. */
  page: string | undefined
}

const windowEvents = ['show', 'hide', 'focus', 'blur', 'minimize', 'restore'] as const

export const pageKeyOf = ({ page, role }: StatisticsSurface): string => page ?? `desktop.${role}`

export const isAtExpectedPage = ({ contents, role }: StatisticsSurface): boolean =>
  isExpectedPage(role, addressOf(contents))

/** Takes one report from the surface's budget; false when it reports too much. */
export function spendToken(surface: StatisticsSurface, now = performance.now()): boolean {
  // With 0 tokens left and 25 ms gone, this gives 2.5; spending one leaves 1.5. Fractions are
  // kept, so frequent calls lose no refill.
  surface.tokens = Math.min(MAX_TOKENS, surface.tokens + (now - surface.budgetAt) / MS_PER_TOKEN)
  surface.budgetAt = now
  if (surface.tokens < 1 || surface.pending >= MAX_PENDING) return false
  surface.tokens -= 1
  return true
}

/** The pages that may report, and which of them the user sees. */
export class StatisticsSurfaces {
  isScreenLocked = false
  isAsleep = false
  private readonly surfaces = new Map<WebContents, StatisticsSurface>()
  private readonly followedWindows = new WeakSet<BrowserWindow>()
  private foregroundUpdates: Promise<void> = Promise.resolve()

  constructor(private readonly state: StatisticsState) {}

  list(): StatisticsSurface[] {
    return [...this.surfaces.values()]
  }

  /** The surface of a request from the main frame of a registered page that is where it belongs. */
  find(request: PageRequest): StatisticsSurface | undefined {
    const surface = this.surfaces.get(request.sender)
    // The address is checked at each request, since a registered page may have navigated
    // elsewhere.
    return surface && isMainFrame(request) && isAtExpectedPage(surface) ? surface : undefined
  }

  register(contents: WebContents, role: StatisticsRole, window: BrowserWindow, visible: () => boolean): void {
    if (this.surfaces.has(contents)) return
    const surface: StatisticsSurface = {
      contents,
      role,
      window,
      visible,
      id: randomUUID(),
      navigation: 0,
      pending: 0,
      tokens: MAX_TOKENS,
      budgetAt: performance.now(),
      page: undefined,
    }
    this.surfaces.set(contents, surface)
    this.follow(window)
    contents.on('did-navigate', () => this.renew(surface))
    // Frames within the page fire this too; they leave the surface as it is.
    contents.on('did-navigate-in-page', (_event, _url, isMainFrame) => isMainFrame && this.renew(surface))
    contents.once('destroyed', () => {
      this.surfaces.delete(contents)
      this.leave(surface)
      void this.scheduleForegroundUpdate()
    })
  }

  async reportPageView(surface: StatisticsSurface): Promise<{ status?: string } | undefined> {
    return this.state.client?.trackSurfacePageView(surface.id, pageKeyOf(surface), String(surface.navigation))
  }

  isInForeground(surface: StatisticsSurface): boolean {
    const { window } = surface
    // isDestroyed has to come before the other window calls, which throw on a destroyed window.
    return (
      !this.isScreenLocked &&
      !this.isAsleep &&
      isAtExpectedPage(surface) &&
      !window.isDestroyed() &&
      window.isVisible() &&
      !window.isMinimized() &&
      window.isFocused() &&
      surface.visible()
    )
  }

  async updateSurfaceVisibility(): Promise<void> {
    const { client, canCollect } = this.state
    if (!client || !canCollect) return
    // Taken before the first await, so that all calls below describe the same moment.
    const surfaces = this.list().map((surface) => ({ id: surface.id, isVisible: this.isInForeground(surface) }))
    await client.setForeground(surfaces.some(({ isVisible }) => isVisible))
    for (const { id, isVisible } of surfaces) await client.setSurfaceVisible(id, isVisible)
  }

  /** One update after the other, so that the module never sees an older foreground last. */
  scheduleForegroundUpdate(): Promise<void> {
    // Without the catch, one rejected update would make the chain skip all later ones.
    this.foregroundUpdates = this.foregroundUpdates.then(() => this.updateSurfaceVisibility()).catch(logFailure)
    return this.foregroundUpdates
  }

  /** Once for each window, however many tabs it holds. */
  private follow(window: BrowserWindow): void {
    if (this.followedWindows.has(window)) return
    this.followedWindows.add(window)
    // `on` is typed for each event alone
    const events = window as unknown as NodeJS.EventEmitter
    for (const name of windowEvents) events.on(name, () => void this.scheduleForegroundUpdate())
  }

  private leave({ id }: StatisticsSurface): void {
    this.state.client?.setSurfaceVisible(id, false, true).catch(logFailure)
  }

  private renew(surface: StatisticsSurface): void {
    // Has to precede the assignment, which overwrites the id that the client must see leave.
    this.leave(surface)
    Object.assign(surface, { id: randomUUID(), navigation: surface.navigation + 1, page: undefined })
    // A page that went elsewhere reports no view, but the update below still runs and takes it out
    // of the foreground.
    const reported = isAtExpectedPage(surface) ? this.reportPageView(surface) : Promise.resolve()
    void reported.catch(logFailure).then(() => this.scheduleForegroundUpdate())
  }
}
