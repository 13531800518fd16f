import { getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import {
  type ChatState,
  curDialogRound,
  draftOf,
  isBusy,
  loadDeviceGuard,
  openDraft,
  useChat,
  useChatStreamPhaseStore,
  gatherQuestion,
} from '../conversation'
import {
  currentChatId,
  deskModeAtom,
  isBotMode,
  isCreateNewDialogAtom,
  keepSpare,
  onConversationChange,
  useBotStore,
} from '../conversationList'
import { onPush } from '../shell/host'
import { joinTexts } from '../shell/utilities/unsentText'
import { followTranslations } from './actions/translate'
import { ChatPage } from './ChatPage'
import type { ChatWindowProps } from './chatWindowProps'
import { followCompanion, greetAiCharacter, onNameLoaded } from './companion'
import { handleSendBtnClick } from './handleSendBtnClick'
import { getHistory } from './history/getHistory'
import { keepShown, shownBefore } from './history/shownBefore'
import { mirrorChat } from './mirrorChat'
import { useListEntry } from './useListEntry'

const atoms = getDefaultStore()

/** The page's state with all that moves it from outside. */
export function useChatPage(desk: ChatWindowProps): ChatPage {
  const [page] = useState(() => new ChatPage(desk))
  useLayoutEffect(() => page.follow(desk))
  useLayoutEffect(() => followChoice(page), [page])
  useLayoutEffect(() => onPush('tab:home-activated', () => void page.refreshList()), [page])
  useListEntry(page.session)
  useEffect(() => followCompanion(), [])
  useEffect(() => onNameLoaded(() => void greetAiCharacter(page)), [page])
  useEffect(() => followTranslations(), [])
  useDeskWishes(page, desk)
  useEffect(() => {
    // a question without it goes all the same
    loadDeviceGuard().catch((error: unknown) => console.warn('The device guard did not load', error))
  }, [])
  return page
}

/** Shows whatever conversation is chosen, and leaves it with the page. */
function followChoice(page: ChatPage): () => void {
  const endMirror = mirrorChat(page.session)
  const open = (): void => {
    const chatId = String(atoms.get(currentChatId))
    // a task opens on another page, which is about to take this one's place
    const isTask = chatId !== '' && atoms.get(deskModeAtom) === 'work'
    if (isTask || chatId === page.session.state.chatId) return
    leaveConversation(page)
    openConversation(page, chatId)
  }
  const follow = (): void => {
    const { state } = page.session
    // the empty page has got its conversation: there is nothing to load
    if (!state.chatId && atoms.get(isCreateNewDialogAtom))
      page.session.update({ chatId: String(atoms.get(currentChatId)) })
    else open()
  }
  open()
  const ends = [
    atoms.sub(currentChatId, follow),
    onConversationChange(({ chatId, newSession }) => {
      if (chatId) return
      leaveConversation(page)
      if (newSession) useChatStreamPhaseStore.getState().reset()
      resetChatWindow(page, '')
    }),
  ]
  return () => {
    for (const end of ends) end()
    leaveConversation(page)
    endMirror()
  }
}

/** Shows another conversation. A new one has no id yet. */
function openConversation(page: ChatPage, chatId: string): void {
  resetChatWindow(page, chatId)
  atoms.set(curDialogRound, 0)
  if (!chatId) return
  page.session.update({ ...shownBefore(chatId) })
  void getHistory(page)
}

/** An empty page. */
function resetChatWindow({ conversation }: ChatPage, chatId: string): void {
  conversation.clear(chatId)
  atoms.set(isCreateNewDialogAtom, false)
}

function leaveConversation(page: ChatPage): void {
  const { state } = page.session
  keepShown(state)
  if (isUnused(state)) keepSpare(state.chatId)
  page.loads++
  page.conversation.leave()
}

/** Nothing was asked in it, and nothing waits there. */
const isUnused = (state: ChatState): boolean =>
  state.chatId !== '' &&
  !draftOf(state.chatId).isSetToService &&
  !state.history.loading &&
  !state.history.failed &&
  !isBusy(state) &&
  [state.turns, state.mergedList].every(({ length }) => length === 0) &&
  draftOf(state.chatId).isBlank

/** A question, or a text for the composer. */
function useDeskWishes(page: ChatPage, { incomingQuestion, newPrompt }: ChatWindowProps): void {
  const taken = useRef(0)
  const takeQuestion = useEffectEvent(async () => {
    if (!incomingQuestion || incomingQuestion.id === taken.current) return
    const { id, text, ask } = incomingQuestion
    taken.current = id
    // nobody else has it: it joins what is being written here
    const giveBack = (): void => openDraft().setText(joinTexts(text, openDraft().now.text))
    if (ask) await ask(page)
    else if (!(await handleSendBtnClick(page, { ...gatherQuestion(text), giveBack }))) giveBack()
    page.desk.onIncomingConsumed()
  })
  // who is asked, and what was said before, must be known
  const isWithAgent = useAtomValue(isBotMode)
  const isKnown = useBotStore(({ botDetailInfo }) => !isWithAgent || botDetailInfo !== null)
  const isLoaded = useChat(page.session, ({ history }) => !history.loading)
  const isReady = isKnown && isLoaded
  useEffect(() => {
    if (isReady) void takeQuestion()
  }, [incomingQuestion, isReady])

  useEffect(() => {
    if (!newPrompt) return
    page.writePrompt(joinTexts(openDraft().now.text, newPrompt))
    page.desk.setParentPrompt()
  }, [page, newPrompt])
}
