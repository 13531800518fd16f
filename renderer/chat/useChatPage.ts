/*
 * Makes one ChatPage for the life of the component and ties it to what happens around it: the
 * desk's props, pushes from the host, the stores and the session. Layout effects run before the
 * others, so the page has followed the desk by the time an incoming question or prompt is handled.
 * A question waits until the bot's details and the history are there; a prompt for the composer
 * doesn't wait.
 */
import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { loadDeviceGuard, openDraft, useChat, gatherQuestion } from '../conversation'
import { isBotMode, onceIdle, useBotStore } from '../conversationList'
import { onPush } from '../shell/host'
import { joinTexts } from '../shell/utilities/unsentText'
import { followTranslations } from './actions/translate'
import { ChatPage } from './ChatPage'
import type { ChatWindowProps } from './chatWindowProps'
import { followCompanion, greetAiCharacter, onNameLoaded } from './companion'
import { followChoice } from './followChoice'
import { handleSendBtnClick } from './handleSendBtnClick'
import { showNewest } from './history/getHistory'
import { useListEntry } from './useListEntry'

/** The page's state with all that moves it from outside. */
export function useChatPage(desk: ChatWindowProps): ChatPage {
  // The desk given here is only the first; later ones arrive through follow.
  const [page] = useState(() => new ChatPage(desk))
  // Without a dependency list this runs after every render, so the page follows each new set of
  // props.
  useLayoutEffect(() => page.follow(desk))
  useLayoutEffect(() => followChoice(page), [page])
  useLayoutEffect(() => onPush('tab:home-activated', () => void page.refreshList()), [page])
  useEffect(
    () =>
      onPush('desk:conversations-changed', (_deleted, asked) => {
        // Only a push that names the open conversation reloads it, and not before it is idle.
        if (asked && asked === page.session.state.chatId) onceIdle(() => showNewest(page))
      }),
    [page],
  )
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

/** A question, or a text for the composer. */
function useDeskWishes(page: ChatPage, { incomingQuestion, newPrompt }: ChatWindowProps): void {
  const taken = useRef(0)
  const takeQuestion = useEffectEvent(async () => {
    if (!incomingQuestion || incomingQuestion.id === taken.current) return
    const { id, text, ask } = incomingQuestion
    // Marked before the first await: if isReady changes while the question is under way, the
    // effect runs again and would otherwise send it twice.
    taken.current = id
    // nobody else has it: it joins what is being written here
    const giveBack = (): void => openDraft().setText(joinTexts(text, openDraft().now.text))
    if (ask) await ask(page)
    else if (!(await handleSendBtnClick(page, { ...gatherQuestion(text), giveBack }))) giveBack()
    page.desk.onIncomingConsumed()
  })
  // who is asked, and what was said before, must be known
  const isWithAgent = useAtomValue(isBotMode)
  // Outside bot mode there is nothing to wait for.
  const isKnown = useBotStore(({ botDetailInfo }) => !isWithAgent || botDetailInfo !== null)
  const isLoaded = useChat(page.session, ({ history }) => !history.loading)
  const isReady = isKnown && isLoaded
  useEffect(() => {
    if (isReady) void takeQuestion()
  }, [incomingQuestion, isReady])

  useEffect(() => {
    if (!newPrompt) return
    // A prompt goes behind the draft, while a question given back goes before it.
    page.writePrompt(joinTexts(openDraft().now.text, newPrompt))
    page.desk.setParentPrompt()
  }, [page, newPrompt])
}
