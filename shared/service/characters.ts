import { endpoint, type Id } from './endpoint'

/** A new conversation with an AI character. */
interface CharacterChat {
  id: Id
  personalityId: Id
}

export const characters = {
  /** `marketId` names the market entry that the character comes from. */
  add: endpoint<{ body: { personalityId: Id; marketId: Id | null }; answer: CharacterChat }>(
    'POST',
    'zidezeze/personality/addPersonality',
  ),
  addShared: endpoint<{ body: { key: string }; answer: CharacterChat }>('POST', 'zidezeze/personality/addShare'),
}
