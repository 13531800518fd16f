/*
 * Holds the characters a user can talk to and writes out what they say in the text form that other
 * agents' answers use. `characterAnswers` finds the character of a conversation and joins its
 * greeting or its replies into one string, with a version mark between them.
 */
import type { CharacterDetails } from '../../shared/service/characters'
import type { Conversation } from '../conversations/store'

interface Character extends CharacterDetails {
  greeting: string
  /** What it says in turn. */
  replies: string[]
}

/** With its second reply a character offers a career report. */
const OFFER_AFTER = 1
/**
 * Already JSON text, because it goes as one line into the button block.
 */
const OFFER = JSON.stringify({ buttonType: 4, icon: '', noticeContent: '看看适合我的职业' })

/** People of our own invention. */
export const CHARACTERS: Character[] = [
  {
    personalityId: '501',
    agent_name: '阿宁',
    creator: '晴天工作室',
    description: '二十六岁的植物学研究生，说话慢，喜欢用比喻。',
    marketStatus: 1,
    greeting: '嗨，我是阿宁。刚给窗台的薄荷浇完水，你今天过得怎么样？',
    replies: [
      '听起来像一片刚换过盆的叶子，先蔫两天，再长新芽。你最累的是哪一部分？',
      '我导师常说，植物从不赶时间，可它们总能赶上春天。今晚早点睡，好吗？',
      '嗯，我记下了。下次见面，你告诉我结果，我告诉你薄荷长高了多少。',
    ],
  },
  {
    personalityId: '502',
    agent_name: '老周',
    creator: '晴天工作室',
    description: '开了三十年书店的老板，记性很好，故事很多。',
    marketStatus: 3,
    greeting: '来啦？外头风大，先坐。今天想聊书，还是聊人？',
    replies: [
      '这事我见过。八几年有位客人，为了一本旧地图来了十一趟，最后才说，他找的是地图上那条街。你找的是什么？',
      '别急着决定。先把书放回架子上，过一个星期，要是还惦记，那就是它了。',
      '行，我给你留着灯。下回来，带上你说的那张照片。',
    ],
  },
]

export const findCharacter = (personalityId: string) =>
  CHARACTERS.find((character) => character.personalityId === personalityId)

/** In the form of other answers; nothing for conversations without a character. */
export function characterAnswers({ personalityId }: Conversation, isGreeting: boolean): string | undefined {
  const character = personalityId && findCharacter(personalityId)
  if (!character) return undefined
  // A greeting is a single text at index 0, so it never reaches the place of the offer.
  const texts = isGreeting ? [character.greeting] : character.replies
  // Three replies become three versions with two marks between them, and the second, at index 1,
  // carries the button block.
  return texts
    .map((text, index) => `=== text\n${text}\n${index === OFFER_AFTER ? `=== block button\n${OFFER}\n` : ''}`)
    .join('=== version\n')
}
