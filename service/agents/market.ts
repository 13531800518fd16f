/*
 * Answers the requests of the agent market: pages by category, search, recommendations, and the
 * agents a user has made or taken. Lists come from `catalogue`, and `toItem` turns each agent into
 * the form the client shows, adding what depends on the user. What a user has taken is kept per
 * account in `chosen` as an ordered list of ids, read through `chosenOf`, so that a first visit
 * already finds some favourites.
 */
import { agents, type BotMarketItem } from '../../shared/service/agents'
import type { Account } from '../account/accounts'
import { listOf } from '../conversations/routes'
import type { Call } from '../http/Call'
import { answers } from '../http/routes'
import { keptMap } from '../keeping/kept'
import { type Agent, catalogue, CATEGORIES, findAgent } from './catalogue'
import { CHARACTERS } from './characters'

/** The user's own agents, one in each state of the audit. */
const OWN_STATES = [-9, 1, 2]
const FAVORITES = 6

/** Who has taken which agents from the market, and in what order. */
const chosen = keptMap<Account, string[]>('chosen agents')

/**
 * On the first call an account gets the first six agents of the catalogue, and the list is stored
 * at once so that later changes build on it. An emptied list stays empty, since only a missing one
 * is filled.
 */
const chosenOf = (call: Call) => {
  const account = call.requireAccount()
  const list = chosen.get(account) ?? catalogue.slice(0, FAVORITES).map(({ botId }) => String(botId))
  chosen.set(account, list)
  return list
}

/**
 * Needs an account even for public lists, because it asks what the user has taken. `marketBotId`
 * is 0 for an agent already taken and its number otherwise; `chatId` is there only if the user has
 * a conversation with the agent.
 */
function toItem(call: Call, agent: Agent): BotMarketItem {
  const { botId, bot_name, description, tags, popularity, createdAt, creator } = agent
  const conversation = listOf(call).find((known) => String(known.botId) === String(botId))
  return {
    realBotId: botId,
    creator,
    tags,
    bot: {
      botId,
      botName: bot_name,
      botDesc: description,
      avatar: `${call.origin}/pictures/badge-${botId}.svg`,
      creator,
      tags,
      hotNum: popularity,
      createTime: new Date(createdAt).toISOString(),
      botStatus: 2,
      marketBotId: chosenOf(call).includes(String(botId)) ? 0 : botId,
      ...(conversation && { chatId: conversation.id }),
    },
  }
}

/**
 * Characters fill `personality` where agents fill `bot`; `hotNum` falls by 400 a place, so it
 * would reach 0 with the ninth.
 */
const characterItems = ({ origin }: Call): BotMarketItem[] =>
  CHARACTERS.map(({ personalityId, agent_name, description, creator, marketStatus }, index) => ({
    creator,
    tags: ['角色'],
    personality: {
      personalityId,
      agentName: agent_name,
      description,
      imageUrl: `${origin}/pictures/avatar-${index}.svg`,
      cover: `${origin}/pictures/scene-${personalityId}.svg`,
      hotNum: 3_200 - index * 400,
      marketId: personalityId,
      marketStatus,
    },
  }))

function pageOf(call: Call, list: Agent[]) {
  // A missing, zero or unreadable size becomes 45.
  const size = Number(call.text('pageSize')) || 45
  // Pages count from 1: page 2 of 45 starts at index 45. A page past the end is empty while
  // `total` still tells the whole length.
  const from = (Number(call.text('pageIndex') || 1) - 1) * size
  return { total: list.length, pageList: list.slice(from, from + size).map((agent) => toItem(call, agent)) }
}

const ofCategory = (call: Call) => {
  // `botType` goes before `type`; without a usable number in them the whole catalogue is meant.
  const type = Number(call.text('botType') || call.text('type'))
  return type ? catalogue.filter(({ category }) => category === type) : catalogue
}

const section = (call: Call, title: string, list: Agent[]) => ({
  title,
  botDetails: list.map((agent) => ({
    ...toItem(call, agent),
    botCover: `${call.origin}/pictures/scene-${agent.botId}.svg`,
  })),
})

export const marketRoutes = [
  answers(agents.market, (call) => pageOf(call, ofCategory(call))),
  answers(agents.activities, (call) => pageOf(call, ofCategory(call))),
  answers(agents.search, (call) => {
    const wanted = call.text('searchValue').trim()
    // Looks in name and description joined, exactly as typed, so case counts; a blank search finds
    // every agent.
    const found = catalogue.filter(({ bot_name, description }) => `${bot_name}${description}`.includes(wanted))
    // characters are recommended only on the first page
    const recommend = call.text('pageIndex') === '1' ? characterItems(call) : []
    return { searchResult: pageOf(call, found).pageList, recommend }
  }),
  answers(agents.recommended, (call) => [
    { ...section(call, '', catalogue.slice(0, 3)), category: 'top', refKey: '' },
    { title: '为你推荐', botDetails: characterItems(call), category: 'characters', refKey: '' },
    ...Object.entries(CATEGORIES).map(([key, title]) => {
      // At most six of each category, in catalogue order; a category without agents still gets its
      // section.
      const list = catalogue.filter(({ category }) => category === Number(key)).slice(0, 6)
      return { ...section(call, title, list), category: title, refKey: key }
    }),
  ]),
  answers(agents.recommendedOfType, (call) => [section(call, '本周常用', ofCategory(call).slice(0, 3))]),
  answers(agents.recommendedActivities, (call) => [section(call, '正在进行', ofCategory(call).slice(0, 3))]),
  answers(agents.own, (call) => {
    call.requireAccount()
    // Three agents from a fixed place stand in for the user's own. `OWN` alone fills these places,
    // so even the smallest catalogue has them.
    const made = catalogue.slice(20, 20 + OWN_STATES.length)
    // `toItem` gives them all the same `botStatus`, which is then replaced by a state from
    // `OWN_STATES`.
    const { total, pageList } = pageOf(call, made)
    return {
      total,
      pageList: pageList.map((item, index) => ({ ...item, bot: { ...item.bot, botStatus: OWN_STATES[index] } })),
    }
  }),
  answers(agents.favorites, (call) => pageOf(call, chosenAgents(call))),
  answers(agents.ordered, (call) => chosenAgents(call).map((agent) => toItem(call, agent))),
  answers(agents.addFromMarket, (call) => {
    const id = call.text('marketBotId')
    // Adding twice changes nothing. The push goes into the stored list itself, so `chosenOf` has
    // to hand out that list and not a copy.
    if (!chosenOf(call).includes(id)) chosenOf(call).push(id)
  }),
  answers(agents.saveOrder, (call) => {
    // The sent order replaces the whole list: an id left out of it is no longer taken. Ids are
    // made text, as the other handlers compare them so.
    chosen.set(call.requireAccount(), call.all('sortList').map(String))
  }),
  answers(agents.remove, (call) => {
    // An id that is not in the list leaves it as it was.
    const left = chosenOf(call).filter((id) => id !== call.text('relateId'))
    chosen.set(call.requireAccount(), left)
  }),
  answers(agents.shareKey, (call) => ({ shareAgentKey: `agent-${call.text('relateId')}` })),
]

/**
 * Keeps the user's order and skips ids that the current catalogue lacks, as can happen after it is
 * made smaller. Standing below the routes is fine, since their handlers run only after the module
 * has loaded.
 */
const chosenAgents = (call: Call) => chosenOf(call).flatMap((id) => findAgent(id) ?? [])
