import { getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useRef, type RefObject } from 'react'
import type { Id } from '../../../shared/service/endpoint'
import { chatUploadFilesOwnerAtom, uploadedNoramalPicFileAtom } from '../../uploads'
import { currentChatId } from '../../conversationList'
import { userInfo } from '../../shell/state/account'
import { takeFocus } from '../../shell/utilities'
import type { QuestionSender } from './QuestionSender'
import { writeQuestion } from './questionText'

const { get, set } = getDefaultStore()

/** What the user had typed and not sent when leaving, by account and conversation. */
const unsent = new Map<string, string>()
const placeOf = (chatId: Id): string => `${get(userInfo)?.uid ?? ''}/${chatId}`

/** Another conversation begins with an empty composer; what was typed waits for the user's return. */
export function useOpenConversation(input: RefObject<HTMLTextAreaElement | null>, sender: QuestionSender): void {
  const chatId = useAtomValue(currentChatId)
  const seen = useRef<Id | null>(null)

  useEffect(() => {
    const element = input.current
    if (!element) return
    const before = seen.current
    seen.current = chatId
    const place = placeOf(chatId)
    if (!wasJustCreated(chatId, before, sender)) {
      set(uploadedNoramalPicFileAtom, {})
      writeQuestion(element, '')
    }
    // the page empties the composer as well when it opens a conversation
    const restoring = setTimeout(() => {
      const text = unsent.get(place)
      unsent.delete(place)
      if (text && !element.value) writeQuestion(element, text)
      if (!sender.isAnswering) takeFocus(element)
    })
    return () => {
      clearTimeout(restoring)
      sender.cancel()
      if (element.value) unsent.set(place, element.value)
    }
  }, [chatId, input, sender])
}

/** For the question that has just been sent, or for files that were uploaded before there was a conversation. */
const wasJustCreated = (chatId: Id, before: Id | null, sender: QuestionSender): boolean =>
  !before && chatId !== '' && (sender.isAnswering || String(get(chatUploadFilesOwnerAtom)) === String(chatId))
