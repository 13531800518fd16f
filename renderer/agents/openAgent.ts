import type { BotMarketItem } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { createConversation, lastConversationWith, refreshMixedConversations } from '../conversationList'
import { hasOpened } from '../shell/hasOpened'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import { addBotFromMarket } from './agentsApi'
import { judgeBotSpecialJump } from './specialAgents'
import { agentTexts } from './texts'

/** A character's record is that of the market. */
const ON_MARKET = [2, 4]

let opening = false

/**
 * Opens an agent or a character on the desk, or the place that it stands for.
 * @param isCategory in a category's list an agent's own record names it
 */
export async function handleMarketItemClick(item: BotMarketItem, isCategory = false): Promise<void> {
  const { bot, realBotId } = item
  if (judgeBotSpecialJump(bot?.botId ?? realBotId)) return
  if (opening) return
  opening = true
  try {
    // the market doesn't hear of conversations that begin or are deleted while it is open
    const last = await lastConversationWith([bot?.botId, realBotId])
    if (last) await showAgent({ id: last.id, botId: last.botId, title: bot?.botName })
    else await openMarketItem(item, isCategory)
  } catch (error) {
    tellFailure(error, '创建失败')
  } finally {
    opening = false
  }
}

async function openMarketItem(item: BotMarketItem, isCategory: boolean): Promise<void> {
  const { bot, realBotId, personality } = item
  const botId = isCategory ? (bot?.botId ?? realBotId) : realBotId || bot?.botId
  if (botId) {
    const created = await createConversation({ botId })
    void takeOver(bot?.marketBotId)
    await showAgent({ id: created.id, botId: created.botId, title: bot?.botName })
  } else if (personality?.personalityId) {
    const isMarket = ON_MARKET.includes(Number(personality.marketStatus))
    const { id: chatId, personalityId } = await createConversation(
      isMarket ? { marketId: personality.marketId } : { personalityId: personality.personalityId },
    )
    void popups.message.success(agentTexts.added)
    refreshMixedConversations().catch((error: unknown) => console.warn('The list was not loaded', error))
    await hasOpened(ask('open:character-chat', { chatId, personalityId }), FAILED)
  }
}

/** A market agent joins the user's own. Its conversation opens all the same. */
async function takeOver(marketBotId: Id | undefined): Promise<void> {
  try {
    if (marketBotId) await addBotFromMarket(marketBotId)
    await refreshMixedConversations()
  } catch (error) {
    tellFailure(error, '添加失败')
  }
}

const FAILED = '没能打开对话，请重试'

const showAgent = (agent: { id: Id; botId?: Id; title?: string }): Promise<boolean> =>
  hasOpened(ask('open:conversation', { ...agent, __originRoute: 'botcenter' }), FAILED)
