import type { AgentDetails } from '../../shared/service/agents'
import type { Conversation } from '../conversations/store'

/** The agent that a desk opens with `initPage=bot_deep_inference`; tests say what it is. */
const OPEN_TO_WISHES = '2442299'

const agents = new Map<string, AgentDetails>()

export function setAgent(botId: string, wish: AgentDetails) {
  agents.set(botId, { ...agents.get(botId), ...wish })
}

export function forgetAgents() {
  agents.clear()
  setAgent(OPEN_TO_WISHES, { bot_name: '深度推理', channel: '', version: 1, supportContext: true })
}
forgetAgents()

/** Nothing for conversations without an agent. */
export function agentOf({ botId }: Conversation): AgentDetails | undefined {
  if (botId === undefined) return undefined
  const known = agents.get(String(botId)) ?? {
    bot_name: `智能体 ${botId}`,
    channel: '',
    version: 1,
    supportContext: true,
  }
  return { botId, pc_background: '', ...known }
}
