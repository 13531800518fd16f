import { endpoint, type Id } from './endpoint'

/** A new conversation with an AI character. */
interface CharacterChat {
  id: number
  personalityId: Id
}

export interface CharacterDetails {
  personalityId: string
  agent_name: string
  /** Its picture. */
  image_url?: string
  creator?: string
  description?: string
  /** 3: not to be shared on the market. */
  marketStatus?: number
  /** 1: it answers with films of itself. */
  vms_enable?: number
}

/** A character's verdict about the user's career. */
export interface CareerReport {
  /** 1 to 9. */
  roleEnum: number
  role: string
  comment: string
  salaryIncrease: string
  keywords: string
}

/** What characters call the user. */
export interface NicknameRecord {
  nickname: string
  /** From when on it may be changed again; empty: now. */
  nextDate: string
}

export const characters = {
  /** A character of the market is named by `marketId` alone. */
  add: endpoint<{ body: { personalityId: Id | null; marketId: Id | null }; answer: CharacterChat }>(
    'POST',
    'zidezeze/personality/addPersonality',
  ),
  addShared: endpoint<{ body: { key: string }; answer: CharacterChat }>('POST', 'zidezeze/personality/addShare'),
  details: endpoint<{ body: { personalityId: Id }; answer: CharacterDetails }>(
    'POST',
    'zidezeze/personality/personalityDetail',
  ),
  shareKey: endpoint<{ body: { personalityId: Id }; answer: { key: string } }>('POST', 'zidezeze/personality/shareKey'),
  /** Whether the character still has to begin the conversation. */
  needsGreeting: endpoint<{ query: { chatId: Id }; answer: boolean }>('GET', 'zidezeze/personality/needGreet'),
  careerReport: endpoint<{ body: { chatId: Id; personalityId: Id }; answer: { extra: CareerReport } }>(
    'POST',
    'zidezeze/api/specialPrompt',
  ),
  nickname: endpoint<{ answer: NicknameRecord }>('POST', 'zidezeze/personality/getNickname'),
  setNickname: endpoint<{ body: { nickname: string } }>('POST', 'zidezeze/personality/setNickname'),
}
