/** The lists of agents, page by page. */
import type { BotMarketItem } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { getBotMarketList, getBotSearch, getCustomBotList, getFavoriteList } from './agentsApi'
import { isBlockedMarketItem, PAGE_INFO_ORIGIN, PAGE_SIZE } from './market'

/** Which list is wanted. */
export type AgentQuery =
  | { kind: 'category'; type: Id }
  | { kind: 'search'; text: string }
  | { kind: 'favorites' }
  | { kind: 'own' }

export interface AgentPage {
  items: BotMarketItem[]
  hasMore: boolean
  /** Characters that fit a search. */
  recommended?: BotMarketItem[]
}

export const withoutBlocked = (items: readonly BotMarketItem[] = []): BotMarketItem[] =>
  items.filter((item) => !isBlockedMarketItem(item))

/** Sections without those that can't be opened; a section that has no others goes, too. */
export const withoutEmpty = <S extends { botDetails?: BotMarketItem[] }>(sections: readonly S[] = []): S[] =>
  sections
    .map((section) => ({ ...section, botDetails: withoutBlocked(section.botDetails) }))
    .filter(({ botDetails }) => botDetails.length > 0)

/** @param pageIndex from 1 */
export async function loadAgentPage(query: AgentQuery, pageIndex: number): Promise<AgentPage> {
  const paging = { ...PAGE_INFO_ORIGIN, pageIndex }
  if (query.kind === 'search') {
    const answer = await getBotSearch({ ...paging, searchValue: query.text })
    const found = withoutBlocked(answer?.searchResult)
    const recommended = withoutBlocked(answer?.recommend)
    // the answer doesn't tell how many there are
    const hasMore = (answer?.searchResult?.length ?? 0) >= PAGE_SIZE
    const items = pageIndex === 1 ? interleave(found, recommended) : found
    return { items, recommended, hasMore }
  }
  if (query.kind === 'category') {
    const answer = await getBotMarketList({ ...paging, botType: Number(query.type) ? query.type : '' })
    return { items: withoutBlocked(answer?.pageList), hasMore: pageIndex <= (answer?.total ?? 0) / PAGE_SIZE }
  }
  const answer = await (query.kind === 'own'
    ? getCustomBotList({ ...paging, marketBotId: 0 })
    : getFavoriteList(paging))
  const list = answer?.pageList ?? []
  return { items: withoutBlocked(list), hasMore: list.length >= PAGE_SIZE }
}

const GROUP = 5

/** A recommended one after every fifth that was found. */
export function interleave<T>(found: readonly T[], recommended: readonly T[]): T[] {
  return found.flatMap((item, index) => {
    const next = (index + 1) % GROUP === 0 ? recommended[(index + 1) / GROUP - 1] : undefined
    return next === undefined ? [item] : [item, next]
  })
}

export const keyOf = ({ bot, realBotId, personality }: BotMarketItem): string =>
  personality?.personalityId ? `character/${personality.personalityId}` : `agent/${bot?.botId ?? realBotId}`

/** The market moves while one reads on: what came before doesn't come again. */
export function append(items: readonly BotMarketItem[], more: readonly BotMarketItem[]): BotMarketItem[] {
  const known = new Set(items.map(keyOf))
  return [...items, ...more.filter((item) => !known.has(keyOf(item)))]
}
