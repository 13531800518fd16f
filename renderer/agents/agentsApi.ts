import { characters } from '../../shared/service/characters'
import { agents, partnerSignIn, stories, type MarketPaging } from '../../shared/service/agents'
import type { BodyOf, Id } from '../../shared/service/endpoint'
import { asItCame } from '../../shared/nulls'
import { persistedLocale } from '../shell/texts/locale'
import { call } from '../shell/api/call'
import { configuration } from '../shell/configuration'

/** The category of activities, which the service keeps apart. */
export const ACTIVITIES = 25

const inLanguage = (paging: MarketPaging) => ({
  ...paging,
  showType: persistedLocale === 'en' ? ('2' as const) : undefined,
})

/** The agent of a conversation. */
export const getBotDetailInfo = (chatId: Id) => call(agents.ofConversation, { query: { chatId } })

/** Clears what the agent has gathered in the conversation. */
export const clearParameter = (botId: Id) => call(agents.clearParameters, { body: { botId } })

export const getActivityBotMarketList = (paging: MarketPaging) => call(agents.activities, { body: inLanguage(paging) })

/** A page of the market; activities have a list of their own. */
export const getBotMarketList = (paging: MarketPaging) =>
  Number(paging.botType) === ACTIVITIES
    ? getActivityBotMarketList(paging)
    : call(agents.market, { body: inLanguage(paging) })

export const getBotSearch = (paging: MarketPaging) => call(agents.search, { body: paging })

/** Sections of the market's front page. */
export const getBotRecommendByClassify = () => call(agents.recommended)

/** Sections above the list of one category. */
export const getRecommendedOfType = (type: Id) =>
  call(Number(type) === ACTIVITIES ? agents.recommendedActivities : agents.recommendedOfType, { query: { type } })

/** The partner's chat page, which signs the user in by its `accessToken`. */
export const maiyadaoLogin = () => call(partnerSignIn, { path: { key: configuration.partners.chatKey } })

export const getCustomBotList = (body: BodyOf<typeof agents.own>) => call(agents.own, { body })

export const getFavoriteList = (body: MarketPaging) => call(agents.favorites, { body })

/** Adds a market agent to the user's own. */
export const addBotFromMarket = (marketBotId: Id) => call(agents.addFromMarket, { body: { marketBotId } })

/** The user's agents in their saved order. */
export const getAgentIndexList = () => call(agents.ordered)

export const saveAgendIndexSort = (sortList: Id[]) => call(agents.saveOrder, { body: { sortList } })

export const deleteAgent = (relateId: Id) => call(agents.remove, { body: { relateId, relateType: 0 } })

export const getAgentShareKey = (relateId: Id) => call(agents.shareKey, { body: { relateId, relateType: 0 } })

/** Background documents of a conversation with an agent. */
export const getAllBotTxtUploadList = (chatId: Id) => call(agents.documents, { query: { chatId } })

export const saveBotTxtUpload = (body: BodyOf<typeof agents.saveDocument>) => call(agents.saveDocument, { body })

export const getStoryRoles = () => call(stories.roles)

export const saveStoryRoles = (body: BodyOf<typeof stories.saveRoles>) =>
  call(stories.saveRoles, { body: { ...body, storyRoles: body.storyRoles.map(asItCame) } })

/** The roles of the conversation's story book. */
export const getBookRoles = (chatId: Id) => call(stories.rolesOfBook, { query: { chatId } })

/** Draws the picture for a passage. */
export const getStoryDraw = (body: BodyOf<typeof stories.draw>) => call(stories.draw, { body })

export const getPersonalityDetail = (personalityId: Id) => call(characters.details, { body: { personalityId } })

/** What characters call the user. */
export const getPersonalityNickname = () => call(characters.nickname)

/** Whether the character still has to begin the conversation. */
export const getNeedGreet = (chatId: Id) => call(characters.needsGreeting, { query: { chatId } })

export const setNickname = (nickname: string) => call(characters.setNickname, { body: { nickname } })

/** For a link that leads friends to the character. */
export const getAiFriendShareKey = (personalityId: Id) => call(characters.shareKey, { body: { personalityId } })

/** What the character makes of the user's career. */
export const requestSpecialPrompt = (body: BodyOf<typeof characters.careerReport>) =>
  call(characters.careerReport, { body })
