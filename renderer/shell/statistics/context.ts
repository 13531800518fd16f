/** What the host lets this page report, and which page of the product it shows. */
import type { StatisticsContext } from '../../../shared/channels/statistics'
import '../../../shared/bridgeObjects'

let context: StatisticsContext | undefined
/** Raised whenever an answer under way would be about an older page or session. */
let revision = 0
/** Key of the last page view that the host accepted. */
let visit = ''
let businessPage: string | undefined
let refreshing: Promise<void> | undefined

export const currentContext = (): StatisticsContext | undefined => context
export const isStatisticsReady = (): boolean => context?.canCollect === true
export const getStatisticsGeneration = (): number => context?.generation ?? -1

async function refresh(): Promise<void> {
  const bridge = window.rerovuZuzutopStatistics
  if (!bridge) return
  const asked = revision
  try {
    const answer = await bridge.context()
    if (asked === revision) {
      context = answer ?? undefined
      if (answer?.canCollect) await reportView(answer, asked)
    }
  } catch {
    // the host doesn't answer: nothing may be reported
    if (asked === revision) context = undefined
  }
  if (asked !== revision) await refresh()
}

async function reportView({ generation, surfaceId }: StatisticsContext, asked: number): Promise<void> {
  const bridge = window.rerovuZuzutopStatistics
  const page = businessPage
  const view = `${generation}:${surfaceId}:${location.hash}:${page ?? ''}`
  if (!bridge || view === visit) return
  const accepted = await bridge.pageView(generation, view, page).catch(() => false)
  if (!accepted || asked !== revision) return
  visit = view
  if (page === 'desktop.chat') {
    bridge.track(generation, 'GENERAL_CHAT_PAGE_VIEW', { scene: 'general_chat' }).catch(() => {})
  }
}

/** Asks the host anew and reports a page view when one is due. Callers during a refresh share it. */
export function refreshDesktopStatisticsContext(): Promise<void> {
  refreshing ??= refresh().finally(() => (refreshing = undefined))
  return refreshing
}

/** Announces what the page shows now, for example "desktop.chat". */
export function reportDesktopPage(key: string): void {
  if (key === businessPage) return
  businessPage = key
  revision += 1
  visit = ''
  void refreshDesktopStatisticsContext()
}

/** The signed-in session changed: what the page knew belongs to the old one. */
export function forgetSession(): void {
  revision += 1
  context = undefined
  visit = ''
}
