/** Agents and AI characters: whose conversation is open, what is known of them, and who speaks first. */
import { atom, getDefaultStore } from 'jotai'
import { getBotDetailInfo, getNeedGreet, getPersonalityDetail, getPersonalityNickname } from '../agents'
import { currentBotId, currentChatId, useAiCharacterStore, useBotStore } from '../conversationList'
import { gatherSettings } from '../conversation'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'

const { get, set, sub } = getDefaultStore()

/** Loads the details of the open conversation's agent or character again; nothing as long as none are missing. */
export const missingCompanionAtom = atom<{ retry: () => void } | null>(null)

/** What characters call the user isn't known yet. */
const isNameAwaited = atom(false)
/** The user closed the question for a name; it isn't asked again. */
export const isNameRefusedAtom = atom(false)

/** A character asks for the user's name before it greets. */
const isNameDue = (): boolean => {
  const { personalityNickname: known } = useAiCharacterStore.getState()
  return get(isNameAwaited) || Boolean(known && !known.nickname && !get(isNameRefusedAtom))
}

/** Calls back when the user's name is known, or is known to be missing. */
export const onNameLoaded = (callback: () => void): (() => void) =>
  sub(isNameAwaited, () => get(isNameAwaited) || callback())

/** Keeps the details of the open conversation's agent or character, until the returned function is called. */
export function followCompanion(): () => void {
  let shown = ''
  const follow = (): void => {
    const { isAiMode, personalityId } = useAiCharacterStore.getState()
    const [chatId, botId] = [get(currentChatId), get(currentBotId)]
    const next = `${chatId}/${botId}/${isAiMode ? personalityId : ''}`
    if (next === shown) return
    shown = next
    useBotStore.getState().setBotDetailInfo(null)
    const isCurrent = (): boolean => shown === next
    const load = async (): Promise<void> => {
      set(missingCompanionAtom, null)
      try {
        if (botId && chatId) await loadAgent(isCurrent)
        if (isAiMode && personalityId) await loadCharacter(isCurrent)
      } catch (error) {
        console.warn('The details were not loaded', error)
        if (isCurrent()) set(missingCompanionAtom, { retry: () => void load() })
      }
    }
    void load()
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
    shown = ''
    // the next page would take them for those of its own agent
    useBotStore.getState().setBotDetailInfo(null)
  }
}

async function loadAgent(isCurrent: () => boolean): Promise<void> {
  const { setBotDetailInfo } = useBotStore.getState()
  try {
    const details = await getBotDetailInfo(get(currentChatId))
    const channel = details?.channel === 'welfareStoryBook' ? 'pictureBook' : details?.channel
    if (isCurrent()) setBotDetailInfo({ ...details, channel })
  } catch (error) {
    // most agents can be asked without them
    if (isCurrent()) setBotDetailInfo({})
    throw error
  }
}

async function loadCharacter(isCurrent: () => boolean): Promise<void> {
  useAiCharacterStore.setState({ personalityNickname: null })
  set(isNameAwaited, true)
  const { personalityId, setPersonalityDetail, setPersonalityNickname } = useAiCharacterStore.getState()
  const [details, nickname] = await Promise.allSettled([getPersonalityDetail(personalityId), getPersonalityNickname()])
  if (!isCurrent()) return
  if (nickname.status === 'fulfilled' && nickname.value) setPersonalityNickname(nickname.value)
  set(isNameAwaited, false)
  if (details.status === 'fulfilled' && details.value) return setPersonalityDetail(details.value)
  void popups.message.error('获取详细信息失败')
  throw new Error('The character has no details', { cause: details })
}

/** A character begins a new conversation, and a new topic in it. */
export async function greetAiCharacter(page: ChatPage, isNewTopic = false): Promise<void> {
  const { chatId, mergedList, answerComplete, pending, history } = page.session.state
  const { character } = gatherSettings()
  const isEmpty = mergedList.length === 0 && !history.loading
  if (!character || !(isEmpty || isNewTopic) || !answerComplete || pending || isNameDue()) return
  const isDue = await getNeedGreet(chatId).catch(() => false)
  if (!isDue || chatId !== page.session.state.chatId || page.session.state.pending) return
  page.ask({ ...gatherSettings(), text: '', character: { ...character, isGreeting: true } })
}
