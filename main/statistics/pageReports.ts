/** Answers the pages. Whatever a page may not report is refused quietly: false, nothing, or the route "v2". */
import type { ChatRouteDecision, StatisticsContext } from '../../shared/channels/statistics'
import { HOST_EVENTS } from '../../shared/statistics/events'
import { sanitizeStatisticsProperties } from '../../shared/statistics/sanitizeStatisticsProperties'
import type { PageRequest } from '../pages'
import type { HostReports } from './HostReports'
import { logFailure } from './logFailure'
import { rememberSession, type StatisticsState } from './state'
import { isAccepted } from './statisticsModule'
import { pageKeyOf, spendToken, type StatisticsSurface, type StatisticsSurfaces } from './StatisticsSurfaces'
import { isAllowedPageKey } from './surfacePages'

const MAX_PAYLOAD_BYTES = 4096
/** Counted together with the experiment that chose its route. */
const EXPOSING_EVENT = 'GENERAL_CHAT_SEND_ACCEPTED'

type Payload = Record<string, unknown>

/**
 * The returned handlers share one path: admit checks the request and spends a token, the handler
 * does its work, and orElse turns a thrown error into the refusal. context alone skips admit,
 * because a page learns the current generation from it.
 */
export function createPageReports(
  state: StatisticsState,
  surfaces: StatisticsSurfaces,
  reports: HostReports,
  client: { platform: 'windows' | 'macos' | undefined; clientType: StatisticsContext['businessClientType'] },
) {
  function admit(request: PageRequest, payload: unknown): { surface: StatisticsSurface; payload: Payload } | undefined {
    const surface = state.canCollect ? surfaces.find(request) : undefined
    if (!surface || payload === null || typeof payload !== 'object' || Array.isArray(payload)) return undefined
    // The token is spent last, so a report with an old generation or too large a payload costs the
    // page nothing.
    const isAdmitted = (payload as Payload).generation === state.generation && isSmall(payload) && spendToken(surface)
    return isAdmitted ? { surface, payload: payload as Payload } : undefined
  }

  async function track(surface: StatisticsSurface, payload: Payload): Promise<boolean> {
    const { name, requestHandle: handle } = payload
    const { client, router } = state
    if (!client || typeof name !== 'string' || HOST_EVENTS.has(name)) return false
    const properties = sanitizeStatisticsProperties(name, payload.properties)
    // A handle must belong to this surface; without a router no handle is accepted. A report
    // without a handle passes.
    if (!properties || (handle !== undefined && !router?.owns(surface.id, handle))) return false

    // Taken before the first await. Identity or consent can change during each wait below, and the
    // captured client would then belong to the former session.
    const isSameSession = rememberSession(state)
    const isExposing = name === EXPOSING_EVENT
    // the module must see the present foreground before the send is counted
    if (isExposing) await surfaces.scheduleForegroundUpdate()
    if (!isSameSession()) return false
    const experimentContext = await router?.context(surface.id, handle, isExposing)
    if (!isSameSession()) return false
    const extra = experimentContext && { experimentContext }
    const result = await client.trackSurface(surface.id, name, properties, extra)
    return isSameSession() && isAccepted(result)
  }

  async function trackPending(request: PageRequest, report: unknown): Promise<boolean> {
    const { surface, payload } = admit(request, report) ?? {}
    if (!surface || !payload) return false
    // No await lies between the check in spendToken and this line, so parallel reports can't
    // exceed the limit on pending ones.
    surface.pending++
    try {
      return await track(surface, payload)
    } finally {
      // Also lowered when track throws; otherwise 32 failures would use up the limit and block the
      // page's reports for good.
      surface.pending--
    }
  }

  function context(request: PageRequest): StatisticsContext | null {
    const surface = surfaces.find(request)
    if (!surface || !client.platform) return null
    reports.trackAppLaunch().catch(logFailure)
    reports.trackLoginSuccess().catch(logFailure)
    return {
      owner: 'desktop',
      generation: state.generation,
      surfaceId: surface.id,
      pageKey: pageKeyOf(surface),
      platform: client.platform,
      businessClientType: client.clientType,
      canCollect: state.canCollect,
      accountReady: Boolean(state.client?.getExperimentIdentity().subjectId),
    }
  }

  async function pageView(request: PageRequest, view: unknown): Promise<boolean> {
    const { surface, payload } = admit(request, view) ?? {}
    if (!surface || !payload || !state.client) return false
    const { navigationId, pageKey } = payload
    // The page's navigationId only has to be well formed; what gets sent is the surface's own
    // count.
    if (typeof navigationId !== 'string' || navigationId.length > 256) return false
    if (pageKey !== undefined) {
      if (!isAllowedPageKey(surface.role, pageKey)) return false
      // Stored before reportPageView, which reads it through pageKeyOf. A view without a key keeps
      // the former one.
      surface.page = pageKey
    }
    const isSameSession = rememberSession(state)
    const result = await surfaces.reportPageView(surface)
    await surfaces.updateSurfaceVisibility()
    // An answer without a status counts as enqueued.
    return isSameSession() && state.canCollect && (result?.status ?? 'enqueued') === 'enqueued'
  }

  async function interaction(request: PageRequest, report: unknown): Promise<boolean> {
    const surface = admit(request, report)?.surface
    // An interaction counts only on a page that the user sees at this moment; a refusal here has
    // already cost a token.
    if (!surface || !state.client || !surfaces.isInForeground(surface)) return false
    return state.client.recordSurfaceInteraction(surface.id)
  }

  async function chatDecision(request: PageRequest, question: unknown): Promise<ChatRouteDecision> {
    const { surface, payload } = admit(request, question) ?? {}
    const chatKey = payload?.chatKey
    // A request that wasn't admitted has no role and thus gets v2 as well.
    if (surface?.role !== 'main_chat' || !state.router || !isChatKey(chatKey)) return { route: 'v2' }
    return state.router.decide(surface.id, chatKey)
  }

  return {
    context: orElse(null, context),
    track: orElse(false, trackPending),
    pageView: orElse(false, pageView),
    interaction: orElse(false, interaction),
    chatDecision: orElse({ route: 'v2' }, chatDecision),
  }
}

const isChatKey = (key: unknown): key is string => typeof key === 'string' && /^[A-Za-z0-9_.:-]{1,128}$/.test(key)

/** A page that waits for its answer isn't troubled with a failure of the statistics module. */
const orElse =
  <Result>(refusal: Result, work: (request: PageRequest, payload: unknown) => Result | Promise<Result>) =>
  async (request: PageRequest, payload?: unknown): Promise<Result> => {
    try {
      // The await keeps a rejection inside this try; returning the bare promise would pass it on
      // to the page.
      return await work(request, payload)
    } catch (error) {
      logFailure(error)
      return refusal
    }
  }

function isSmall(payload: object): boolean {
  try {
    // Bytes, not characters: 1,366 three-byte characters already make 4,098 and are too many.
    return Buffer.byteLength(JSON.stringify(payload)) <= MAX_PAYLOAD_BYTES
  } catch {
    // Cyclic values and BigInts can't be serialized and are refused like a payload that is too
    // large.
    return false
  }
}
