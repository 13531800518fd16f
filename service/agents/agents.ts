import type { AgentDetails } from '../../shared/service/agents'
import type { Conversation } from '../conversations/store'
import { findAgent } from './catalogue'

/** The agent that a desk opens with `initPage=bot_deep_inference`; tests say what it is. */
const OPEN_TO_WISHES = '2442299'

const wishes = new Map<string, AgentDetails>()

export function setAgent(botId: string, wish: AgentDetails) {
  wishes.set(botId, { ...wishes.get(botId), ...wish })
}

export function forgetAgents() {
  wishes.clear()
  setAgent(OPEN_TO_WISHES, { bot_name: '深度推理', channel: '', version: 1, supportContext: true })
}
forgetAgents()

/** Nothing for conversations without an agent. */
export function agentOf({ botId }: Conversation, origin = ''): AgentDetails | undefined {
  if (botId === undefined) return undefined
  const {
    answers: _answers,
    createdAt: _createdAt,
    background,
    ...known
  } = findAgent(botId) ?? { bot_name: `智能体 ${botId}` }
  return {
    channel: '',
    version: 1,
    supportContext: true,
    pc_background: background ? `${origin}/pictures/scene-${background}.svg` : '',
    ...known,
    avatar: `${origin}/pictures/badge-${botId}.svg`,
    botId,
    ...wishes.get(String(botId)),
  }
}

/** The text of an agent's own answers. */
export const answersOf = ({ botId }: Conversation): string | undefined => findAgent(botId)?.answers
