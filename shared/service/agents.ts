import { endpoint, type Id } from './endpoint'

/** The agent of a conversation. */
export interface AgentDetails {
  /** Empty for plain conversations. */
  channel?: string
  /** From 2 on an agent's answers are workflows. */
  version?: number
  bot_name?: string
  /** Its picture. */
  avatar?: string
  description?: string
  /** Whether it remembers what was said before. */
  supportContext?: boolean
  /** The plugin with which it answers. */
  pluginId?: string
  /** The picture behind its conversation. */
  pc_background?: string
  [field: string]: unknown
}

/** One entry of the market and of the user's own lists: an agent or an AI character. */
export interface BotMarketItem {
  bot?: {
    botId?: number
    botName?: string
    botDesc?: string
    avatar?: string
    /** Its maker's name. */
    creator?: string
    tags?: string[]
    hotNum?: number
    createTime?: string
    /** The audit's state. */
    botStatus?: number
    /** Not 0 for a market agent that must still be added to the user's own. */
    marketBotId?: number
    /** A conversation that the user already has with the agent. */
    chatId?: Id
  }
  /** Outside the category view: the agent to converse with; 0 for none. */
  realBotId?: number
  personality?: {
    personalityId?: Id
    agentName?: string
    description?: string
    imageUrl?: string
    cover?: string
    hotNum?: number
    marketId?: Id
    marketStatus?: number
  }
  creator?: string
  tags?: string[]
  /** The large picture of the top group. */
  botCover?: string
}

export interface MarketPaging {
  searchValue: string
  /** From 1. */
  pageIndex: number
  pageSize: number
  /** A category; empty for all. */
  botType: Id
}
type MarketRequest = MarketPaging & { showType?: '2' }

export interface AgentPage {
  pageList?: BotMarketItem[]
  /** Number of agents on all pages. */
  total: number
}

/** What the service recommends above a list. */
export interface RecommendedSection {
  title: string
  botDetails?: BotMarketItem[]
}

export interface FeaturedSection extends RecommendedSection {
  /** "top" for the top group. */
  category: string
  /** The market category that it stands for. */
  refKey: string
}

export interface StoryRole {
  id: Id
  name: string
  imageUrl?: string
  /** The conversation that the role was chosen for. */
  childChatId?: Id
}

/** A saved book. */
export interface StoryBookRecord {
  id: Id
  name: string
  /** Its cover. */
  url: string
}

export interface StoryPage {
  id: Id
  /** Of the answer that it was. */
  sid: string
  message: string
  /** Its picture. */
  url: string
}

interface RelatedAgent {
  relateId: Id
  relateType: 0
}

/** The identity travels in the header `UserCookie`. */
interface Recommending {
  body: { uid: number }
  answer: unknown
}

export const agents = {
  ofConversation: endpoint<{ query: { chatId: Id }; answer: AgentDetails }>('GET', 'zidezeze/bot/getBotInfo'),
  /** Clears what the agent has gathered in the conversation. */
  clearParameters: endpoint<{ body: { botId: Id } }>('POST', 'zidezeze/u/bot/v2/clear-parameter'),
  market: endpoint<{ body: MarketRequest; answer: AgentPage }>('POST', 'zidezeze/bot/page'),
  activities: endpoint<{ body: MarketRequest; answer: AgentPage }>('POST', 'zidezeze/bot/activity/page'),
  search: endpoint<{ body: MarketRequest; answer: { searchResult?: BotMarketItem[]; recommend?: BotMarketItem[] } }>(
    'POST',
    'zidezeze/bot/search',
  ),
  recommended: endpoint<{ answer: FeaturedSection[] }>('GET', 'zidezeze/bot/home/get'),
  forUser: endpoint<Recommending>('POST', 'rec/agent_rec'),
  /** The same at an origin that holds "dev" or "localhost". */
  forUserInDevelopment: endpoint<Recommending>('POST', 'agent_rec'),
  /** Above the list of one category. */
  recommendedOfType: endpoint<{ query: { type: Id }; answer: RecommendedSection[] }>(
    'GET',
    'zidezeze/bot/type/recommend',
  ),
  recommendedActivities: endpoint<{ query: { type: Id }; answer: RecommendedSection[] }>(
    'GET',
    'zidezeze/bot/type/activity/recommend',
  ),
  /** `marketBotId` 0 asks for those that the user made. */
  own: endpoint<{ body: MarketPaging & { marketBotId?: 0 }; answer: AgentPage }>('POST', 'zidezeze/bot/my-list'),
  favorites: endpoint<{ body: MarketPaging; answer: AgentPage }>('POST', 'zidezeze/bot/favorite/list'),
  addFromMarket: endpoint<{ body: { marketBotId: Id } }>('POST', 'zidezeze/bot/add-bot'),
  ordered: endpoint<{ answer: BotMarketItem[] }>('POST', 'zidezeze/agent/index'),
  saveOrder: endpoint<{ body: { sortList: Id[] } }>('POST', 'zidezeze/agent/sort'),
  remove: endpoint<{ body: RelatedAgent }>('POST', 'zidezeze/agent/remove'),
  shareKey: endpoint<{ body: RelatedAgent; answer: { shareAgentKey: string } }>('POST', 'zidezeze/agent/getShareKey'),
  /** Background documents of the conversation. */
  documents: endpoint<{ query: { chatId: Id }; answer: { id: Id; systemName: string }[] }>(
    'GET',
    'zidezeze/u/customSystem/list',
  ),
  saveDocument: endpoint<{ body: { chatId: Id; systemMessage: string; systemName: string } }>(
    'POST',
    'zidezeze/u/customSystem/save',
  ),
}

/** The partner's chat page, with the sign-in that the address brings along as `accessToken`. */
export const partnerSignIn = endpoint<{ path: { key: string }; answer: string }>(
  'GET',
  'zidezeze-app/oauth/send-redirect/:key',
)

/** Agents that tell a picture story. */
export const stories = {
  roles: endpoint<{ answer: StoryRole[] }>('GET', 'zidezeze-chat/u/bot/story/roles'),
  saveRoles: endpoint<{ body: { storyRoles: StoryRole[]; chatId: Id; childChatId: Id } }>(
    'POST',
    'zidezeze-chat/u/bot/story/save-roles',
  ),
  rolesOfBook: endpoint<{ query: { chatId: Id }; answer: StoryRole[] }>('GET', 'zidezeze-chat/u/bot/story/book-roles'),
  /** `role`: names joined by "、"; `edit`: the picture is drawn again. */
  draw: endpoint<{
    body: { role: string; text: string; chatId: Id; sid: string; edit: boolean }
    answer: { url: string; error?: string }
  }>('POST', 'zidezeze-chat/u/bot/story/draw'),
  shareKey: endpoint<{ query: { bookId: Id }; answer: string }>('GET', 'zidezeze-chat/u/bot/story/share_key'),
  /** Answers the new book's id. */
  saveBook: endpoint<{
    body: { storyBook: { chatId: Id; name: string; url: string }; list: { message: string; url: string }[] }
    answer: Id
  }>('POST', 'zidezeze-chat/u/bot/story/save-book'),
  books: endpoint<{ answer: StoryBookRecord[] }>('GET', 'zidezeze-chat/u/bot/story/books'),
  /** The pages, in order. */
  book: endpoint<{ query: { bookId: Id }; answer: StoryPage[] }>('GET', 'zidezeze-chat/u/bot/story/get-book'),
  renameBook: endpoint<{ body: { bookId: Id; name: string } }>('POST', 'zidezeze-chat/u/bot/story/update-book'),
  removeBook: endpoint<{ body: { bookId: Id } }>('POST', 'zidezeze-chat/u/bot/story/delete-book'),
}
