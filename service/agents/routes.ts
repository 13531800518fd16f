import { agents } from '../../shared/service/agents'
import { characters, type NicknameRecord } from '../../shared/service/characters'
import type { Account } from '../account/accounts'
import { conversationNamed, listOf } from '../conversations/routes'
import { type Conversation, makeConversation } from '../conversations/store'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { agentOf } from './agents'
import { CHARACTERS, findCharacter } from './characters'

const nicknames = new WeakMap<Account, NicknameRecord>()

export const agentRoutes = [
  answers(agents.ofConversation, (call) => agentOf(conversationNamed(call, 'chatId')) ?? {}),
  answers(agents.documents, () => []),
  answers(agents.saveDocument, () => {}),
  answers(agents.clearParameters, () => {}),
]

export const characterRoutes = [
  answers(characters.add, (call) => startWith(call, call.text('personalityId'))),
  answers(characters.addShared, (call) => startWith(call, call.text('key'))),
  answers(characters.details, (call) => detailsOf(call, call.text('personalityId'))),
  answers(characters.shareKey, (call) => ({ key: detailsOf(call, call.text('personalityId')).personalityId })),
  answers(characters.needsGreeting, (call) => {
    const conversation = conversationNamed(call, 'chatId')
    return conversation.personalityId !== undefined && (conversation.topics.at(-1)?.turns.length ?? 0) === 0
  }),
  answers(characters.nickname, (call) => nicknames.get(call.requireAccount()) ?? { nickname: '', nextDate: '' }),
  answers(characters.setNickname, (call) => {
    const nickname = call.text('nickname').trim()
    if (!nickname) throw new Refusal('请输入昵称')
    nicknames.set(call.requireAccount(), { nickname, nextDate: '' })
  }),
]

function detailsOf({ origin }: Call, personalityId: string) {
  const character = findCharacter(personalityId)
  if (!character) throw new Refusal('这个角色已下架')
  const { greeting: _greeting, ...details } = character
  return { ...details, image_url: `${origin}/pictures/avatar-${CHARACTERS.indexOf(character)}.svg` }
}

/** A character has one conversation with each user, which goes on. */
function startWith(call: Call, personalityId: string) {
  detailsOf(call, personalityId)
  const list = listOf(call)
  let conversation: Conversation | undefined = list.find((known) => known.personalityId === personalityId)
  if (!conversation) {
    conversation = makeConversation(findCharacter(personalityId)?.agent_name)
    conversation.personalityId = personalityId
    list.push(conversation)
  }
  return { id: conversation.id, personalityId }
}
