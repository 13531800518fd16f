/*
 * Answers requests about agents and about characters, the personas a user can chat with. Adding a
 * character, directly or by a shared key, runs through startWith, which returns to an open
 * conversation or puts a new one into the caller's list. Both that and the details go through
 * detailsOf, so an unknown id ends in the same refusal everywhere. Nicknames are kept per account,
 * apart from the conversations, with the date from which they may change again.
 */
import { agents, partnerSignIn } from '../../shared/service/agents'
import { characters, type NicknameRecord } from '../../shared/service/characters'
import type { Account } from '../account/accounts'
import { conversationNamed, listOf } from '../conversations/routes'
import { type Conversation, makeConversation } from '../conversations/store'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { keptMap } from '../keeping/kept'
import { agentOf } from './agents'
import { bookRoutes } from './books'
import { CHARACTERS, findCharacter } from './characters'
import { marketRoutes } from './market'
import { storyRoutes } from './stories'

/** What a character makes of the user; the nine roles follow from the conversation. */
const CAREERS = ['逻辑学家', '指挥官', '提倡者', '主人公', '守卫者', '执政官', '鉴赏家', '探险家', '企业家']

/**
 * An account without a record has not chosen a nickname yet; it reads as two blank strings and may
 * set one at once.
 */
const nicknames = keptMap<Account, NicknameRecord>('nicknames')

export const agentRoutes = [
  answers(agents.ofConversation, (call) => agentOf(conversationNamed(call, 'chatId'), call.origin) ?? {}),
  answers(agents.forUser, () => []),
  answers(agents.forUserInDevelopment, () => []),
  answers(agents.documents, () => []),
  answers(agents.saveDocument, () => {}),
  answers(agents.clearParameters, () => {}),
  answers(partnerSignIn, (call) => `${call.origin}/chat/partner?accessToken=${call.requireAccount().id}`),
  ...marketRoutes,
  ...storyRoutes,
  ...bookRoutes,
]

/**
 * The share key is the personalityId itself, which is why addShared can hand its key straight to
 * startWith.
 */
export const characterRoutes = [
  answers(characters.add, (call) => startWith(call, call.text('personalityId') || call.text('marketId'))),
  answers(characters.addShared, (call) => startWith(call, call.text('key'))),
  answers(characters.details, (call) => detailsOf(call, call.text('personalityId'))),
  answers(characters.shareKey, (call) => ({ key: detailsOf(call, call.text('personalityId')).personalityId })),
  answers(characters.careerReport, (call) => {
    // The remainder runs from 0 to 8 and stays the same for a conversation. Id 20 gives 2:
    // roleEnum 3, the third career, and an increase of 14%.
    const role = conversationNamed(call, 'chatId').id % CAREERS.length
    return {
      extra: {
        roleEnum: role + 1,
        role: CAREERS[role] ?? '',
        comment: '你做决定不快，但很少后悔。别人看见的是安静，自己知道那是在把每一步想清楚。',
        salaryIncrease: `${12 + role}%`,
        keywords: '耐心 清醒 有始有终',
      },
    }
  }),
  answers(characters.needsGreeting, (call) => {
    // True only for a conversation with a character whose latest topic has no turns; having no
    // topic at all counts as empty too.
    const conversation = conversationNamed(call, 'chatId')
    return conversation.personalityId !== undefined && (conversation.topics.at(-1)?.turns.length ?? 0) === 0
  }),
  answers(characters.nickname, (call) => nicknames.get(call.requireAccount()) ?? { nickname: '', nextDate: '' }),
  answers(characters.setNickname, (call) => {
    // Trimmed before the check, so that a name of nothing but spaces is refused as well.
    const nickname = call.text('nickname').trim()
    if (!nickname) throw new Refusal('请输入昵称')
    const known = nicknames.get(call.requireAccount())
    if (known && Date.now() < Date.parse(known.nextDate)) throw new Refusal('下个月才能再改昵称')
    nicknames.set(call.requireAccount(), { nickname, nextDate: nextMonth() })
  }),
]

/**
 * The greeting and the replies are taken out, so they don't reach the page with the details. The
 * picture is numbered by the place in CHARACTERS, so reordering that list gives characters other
 * pictures.
 */
function detailsOf({ origin }: Call, personalityId: string) {
  const character = findCharacter(personalityId)
  if (!character) throw new Refusal('这个角色已下架')
  const { greeting: _greeting, replies: _replies, ...details } = character
  return { ...details, image_url: `${origin}/pictures/avatar-${CHARACTERS.indexOf(character)}.svg` }
}

/** A character has one conversation with each user, which goes on until it is ended. */
function startWith(call: Call, personalityId: string) {
  // Called only for its refusal: an unknown id must throw before the list is touched.
  detailsOf(call, personalityId)
  const list = listOf(call)
  // A closed conversation doesn't count, so adding the character again after an end begins a fresh
  // one.
  let conversation: Conversation | undefined = list.find(
    (known) => known.personalityId === personalityId && !known.isClosed,
  )
  if (!conversation) {
    conversation = makeConversation(findCharacter(personalityId)?.agent_name)
    conversation.personalityId = personalityId
    list.push(conversation)
  }
  return { id: conversation.id, personalityId }
}

/**
 * Month and day are set in one call. On 31 January, moving the month alone would ask for 31
 * February and land in March; with day 1 it is 1 February. In December the month overflows into
 * January of the next year.
 */
function nextMonth(): string {
  const date = new Date()
  date.setMonth(date.getMonth() + 1, 1)
  return date.toISOString().slice(0, 10)
}
