/** Agents per page of the market. */
export const PAGE_SIZE = 45
export const PAGE_INFO_ORIGIN = { searchValue: '', pageIndex: 1, pageSize: PAGE_SIZE, botType: '' }

const BLOCKED_BOT_NAMES = ['有声绘本创作助手']

interface MarketItem {
  bot?: { botName?: string }
  personality?: { agentName?: string }
}
/** Agents that the market offers but the client can't run. */
export function isBlockedMarketItem({ bot, personality }: MarketItem): boolean {
  const name = bot?.botName || personality?.agentName || ''
  return BLOCKED_BOT_NAMES.includes(name.trim())
}
