/*
 * Answers the requests about an account's conversations: making, listing, renaming, restarting,
 * removing, reading back and sharing them. A handler gets the account's list through `listOf`,
 * finds what the request names, and then changes it in place or shapes it for the reply. Listing
 * splits the conversations by `isWithAgent`, so that one appears in either the plain or the mixed
 * list. Lookups that find nothing throw a `Refusal`, though `originOf` first falls back to another
 * plain conversation.
 */
import { type ChatListItem, conversations } from '../../shared/service/conversations'
import { cutName } from '../../shared/cutName'
import { agentOf } from '../agents/agents'
import { findCharacter } from '../agents/characters'
import { storedFields } from '../answers/blocks'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { findVersions, showBranch } from './branches'
import { historyTree } from './history'
import { asLocalTime } from './localTime'
import { firstConversations } from './samples'
import { share } from './sharing'
import { historyEnvelope } from './storedHistory'
import {
  type Conversation,
  conversationsOf,
  findConversation,
  makeConversation,
  makeTopic,
  setConversations,
  turnsOf,
} from './store'

const LONGEST_NAME = 100

/**
 * The samples are made only for an account that has no list at all. An empty list counts as one,
 * so removing the last conversation doesn't bring the samples back.
 */
export const listOf = (call: Call, account = call.requireAccount()) =>
  conversationsOf(account, () => firstConversations(call.origin))

/**
 * The field may hold the id of any topic in the conversation, which is why the id that `restart`
 * hands out works here.
 */
export const conversationNamed = (call: Call, field: string) => findConversation(listOf(call), call.text(field))

export const conversationRoutes: Route[] = [
  answers(conversations.create, (call) => {
    const conversation = makeConversation()
    if (call.text('botId')) conversation.botId = call.text('botId')
    listOf(call).push(conversation)
    return toListItem(call, conversation)
  }),
  answers(conversations.list, (call) =>
    latestFirst(
      call,
      listOf(call).filter((conversation) => !isWithAgent(conversation)),
    ),
  ),
  answers(conversations.mixedList, (call) => latestFirst(call, listOf(call).filter(isWithAgent))),
  answers(conversations.entry, (call) => toListItem(call, conversationNamed(call, 'chatId'))),
  answers(conversations.setServiceType, (call) => {
    conversationNamed(call, 'chatId').serviceType = call.text('serviceType')
  }),
  answers(conversations.rename, rename),
  answers(conversations.renameFromPlugin, rename),
  answers(conversations.remove, (call) => remove(call, [call.text('chatListId')])),
  answers(conversations.removeMany, (call) => remove(call, call.all('chatListIds').map(String))),
  answers(conversations.restart, (call) => {
    const topic = makeTopic()
    conversationNamed(call, 'chatId').topics.push(topic)
    return { id: topic.id }
  }),
  {
    ...conversations.history,
    // `historyEnvelope` gives finished JSON bytes with `code` and `desc` in them, so they are sent
    // as they are.
    answer: (call) => send(call, 'application/json', historyEnvelope(conversationNamed(call, 'id'), call.origin)),
  },
  answers(conversations.historyTree, (call) => {
    const id = call.text('id')
    for (const conversation of listOf(call)) {
      for (const topic of conversation.topics) {
        // Checked first, so that `showBranch` isn't called for a topic or an answer that is in
        // view already.
        const isShown = String(topic.id) === id || topic.turns.some(({ reqId }) => reqId === id)
        // anything else names another version of a question or of an answer
        if (isShown || showBranch(topic, id)) return historyTree(conversation, topic, call.origin)
      }
    }
    throw new Refusal('没有这段对话')
  }),
  answers(conversations.brothers, (call) => {
    const sid = call.text('sid')
    for (const topic of listOf(call).flatMap(({ topics }) => topics)) {
      const turn = topic.turns.find(({ reqId }) => reqId === sid)
      if (!turn) continue
      // These `answers` are ids and hide the route helper of that name inside the loop.
      const { answers, questions } = findVersions(topic)(turn)
      return { respBrotherIds: answers, reqBrotherIds: questions }
    }
    throw new Refusal('没有找到这条回答')
  }),
  answers(conversations.saveStart, (call) => {
    // Merges: a field that is sent replaces the one of that name, and the rest stay.
    Object.assign(conversationNamed(call, 'chatId').start, call.record())
  }),
  answers(conversations.readStart, (call) => {
    const { id, start } = conversationNamed(call, 'chatId')
    // `chatId` comes last, so a saved field of that name can't replace the real id.
    return { ...start, chatId: id }
  }),
  answers(conversations.shareAnswers, (call) => {
    // Ids of questions count as well as those of answers, and the turns may lie in several
    // conversations. They keep the order of the list, whatever the order of the request, and an id
    // sent twice adds nothing.
    const chosen = call.all('reqList').map(String)
    const turns = listOf(call)
      .flatMap(turnsOf)
      .filter(({ reqId, questionId }) => chosen.includes(reqId) || chosen.includes(questionId))
    if (turns.length === 0) throw new Refusal('请选择要分享的对话')
    return { code: share('分享的对话', turns) }
  }),
  answers(conversations.originHistory, (call) => {
    const origin = originOf(call)
    return turnsOf(origin).flatMap(({ reqId, question, steps, askedAt }) => [
      { message: question, createTime: asLocalTime(askedAt) },
      { reqId, message: storedFields(steps, call.origin).message, createTime: asLocalTime(askedAt) },
    ])
  }),
  answers(conversations.originChat, (call) => ({ rootChatId: originOf(call).id })),
  answers(conversations.shareRounds, (call) => {
    const conversation = conversationNamed(call, 'chatId')
    const chosen = call.all('reqList')
    const turns = turnsOf(conversation).filter(({ reqId }) => chosen.includes(reqId))
    if (turns.length === 0) throw new Refusal('请选择要分享的对话')
    return { urlKey: share(conversation.name, turns) }
  }),
]

/** The plain conversation that led to an agent; without one of that name, the newest. */
function originOf(call: Call): Conversation {
  const id = call.text('normalSid') || call.text('normalReqId')
  const plain = listOf(call).filter((conversation) => !isWithAgent(conversation))
  const found = plain.find((conversation) =>
    turnsOf(conversation).some(({ reqId, questionId }) => reqId === id || questionId === id),
  )
  const origin = found ?? plain[0]
  if (!origin) throw new Refusal('没有找到原始对话')
  return origin
}

const isWithAgent = ({ botId, personalityId }: Conversation) => botId !== undefined || personalityId !== undefined

function toListItem(call: Call, conversation: Conversation): ChatListItem {
  const { id, name, createdAt, updatedAt, botId, personalityId, isClosed, specialType } = conversation
  const agent = agentOf(conversation, call.origin)
  // The agent fields need an agent that `agentOf` finds, while `personalityId` is listed even when
  // no character has it; `agentName` is then undefined and drops out of the JSON.
  return {
    id,
    title: name,
    chatListName: name,
    createTime: asLocalTime(createdAt),
    updateTime: asLocalTime(updatedAt),
    enable: isClosed ? 0 : 1,
    ...(specialType && { specialType }),
    ...(agent && { botId, botTitle: agent.bot_name, botAvatar: agent.avatar }),
    ...(personalityId !== undefined && { personalityId, agentName: findCharacter(personalityId)?.agent_name }),
  }
}

/**
 * `toSorted` works on a copy, so the stored order stays as it is.
 */
const latestFirst = (call: Call, list: Conversation[]) =>
  list.toSorted((a, b) => b.updatedAt - a.updatedAt).map((one) => toListItem(call, one))

function rename(call: Call) {
  // The name is cut before it is checked, and both come before the lookup, so a refused name
  // changes nothing.
  const name = cutName(call.text('chatListName'), LONGEST_NAME)
  if (!name) throw new Refusal('名称不能为空')
  const conversation = conversationNamed(call, 'chatListId')
  conversation.name = name
  return toListItem(call, conversation)
}

function remove(call: Call, ids: string[]) {
  // All ids are looked up before anything is touched: one unknown id throws, and the others stay.
  // The id of a topic stands for its whole conversation.
  const gone = ids.map((id) => findConversation(listOf(call), id))
  for (const conversation of gone) for (const { run } of turnsOf(conversation)) run?.cancel()
  setConversations(
    call.requireAccount(),
    listOf(call).filter((conversation) => !gone.includes(conversation)),
  )
}
