/** Agents and AI characters: whose conversation is open, what is known of them, and who speaks first. */
import { getDefaultStore } from 'jotai'
import { getBotDetailInfo, getNeedGreet, getPersonalityDetail, getPersonalityNickname } from '../agents'
import { currentBotId, currentChatId, useAiCharacterStore, useBotStore } from '../conversationList'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'
import { gatherSettings } from './composer/gatherQuestion'

const { get, sub } = getDefaultStore()

/** Keeps the details of the open conversation's agent or character, until the returned function is called. */
export function followCompanion(): () => void {
  let shown = ''
  const follow = (): void => {
    const { isAiMode, personalityId } = useAiCharacterStore.getState()
    const [chatId, botId] = [get(currentChatId), get(currentBotId)]
    const next = `${chatId}/${botId}/${isAiMode ? personalityId : ''}`
    if (next === shown) return
    shown = next
    const isCurrent = (): boolean => shown === next
    useBotStore.getState().setBotDetailInfo(null)
    const loads = [
      ...(botId && chatId ? [loadAgent(isCurrent)] : []),
      ...(isAiMode && personalityId ? [loadCharacter(isCurrent)] : []),
    ]
    for (const load of loads) load.catch((error: unknown) => console.warn('The details were not loaded', error))
  }
  // a choice changes several of them, one after the other
  const followSoon = (): void => queueMicrotask(follow)
  follow()
  const ends = [
    sub(currentChatId, followSoon),
    sub(currentBotId, followSoon),
    useAiCharacterStore.subscribe(followSoon),
  ]
  return () => {
    for (const end of ends) end()
  }
}

async function loadAgent(isCurrent: () => boolean): Promise<void> {
  const details = await getBotDetailInfo(get(currentChatId)).catch((error: unknown) => {
    console.warn('The details were not loaded', error)
    return undefined
  })
  const channel = details?.channel === 'welfareStoryBook' ? 'pictureBook' : details?.channel
  if (isCurrent()) useBotStore.getState().setBotDetailInfo({ ...details, channel })
}

async function loadCharacter(isCurrent: () => boolean): Promise<void> {
  useAiCharacterStore.setState({ personalityNickname: null })
  const { personalityId, setPersonalityDetail, setPersonalityNickname } = useAiCharacterStore.getState()
  const [details, nickname] = await Promise.allSettled([getPersonalityDetail(personalityId), getPersonalityNickname()])
  if (!isCurrent()) return
  if (details.status === 'fulfilled' && details.value) setPersonalityDetail(details.value)
  else void popups.message.error('获取详细信息失败')
  if (nickname.status === 'fulfilled' && nickname.value) setPersonalityNickname(nickname.value)
}

/** A character begins a new conversation. */
export async function greetAiCharacter(page: ChatPage): Promise<void> {
  const { chatId, mergedList, answerComplete, pending } = page.session.state
  const { character } = gatherSettings()
  if (!character || mergedList.length > 0 || !answerComplete || pending) return
  const isDue = await getNeedGreet(chatId).catch(() => false)
  if (!isDue || chatId !== page.session.state.chatId || page.session.state.pending) return
  page.ask({ ...gatherSettings(), text: '', character: { ...character, isGreeting: true } })
}
