import type { CharacterDetails } from '../../shared/service/characters'

interface Character extends CharacterDetails {
  greeting: string
}

/** People of our own invention. */
export const CHARACTERS: Character[] = [
  {
    personalityId: '501',
    agent_name: '阿宁',
    creator: '晴天工作室',
    description: '二十六岁的植物学研究生，说话慢，喜欢用比喻。',
    marketStatus: 1,
    greeting: '嗨，我是阿宁。刚给窗台的薄荷浇完水，你今天过得怎么样？',
  },
  {
    personalityId: '502',
    agent_name: '老周',
    creator: '晴天工作室',
    description: '开了三十年书店的老板，记性很好，故事很多。',
    marketStatus: 3,
    greeting: '来啦？外头风大，先坐。今天想聊书，还是聊人？',
  },
]

export const findCharacter = (personalityId: string) =>
  CHARACTERS.find((character) => character.personalityId === personalityId)
