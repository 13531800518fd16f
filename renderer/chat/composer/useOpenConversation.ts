import { getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useRef, type RefObject } from 'react'
import type { Id } from '../../../shared/service/endpoint'
import { chatUploadFilesOwnerAtom, type NormalPictureSet, uploadedNoramalPicFileAtom } from '../../uploads'
import { currentChatId } from '../../conversationList'
import { userInfo } from '../../shell/state/account'
import { keepTextsForReload, textsBeforeReload } from '../../shell/state/textsAcrossReloads'
import { takeFocus } from '../../shell/utilities'
import type { QuestionSender } from './QuestionSender'
import { writeQuestion } from './questionText'

const { get, set } = getDefaultStore()

/** What the user had typed and not sent when leaving, with its pictures, by account and conversation. */
const unsent = new Map<string, { text: string; pictures?: NormalPictureSet }>(
  [...textsBeforeReload('chat')].map(([place, text]) => [place, { text }]),
)
const placeOf = (chatId: Id): string => `${get(userInfo)?.uid ?? ''}/${chatId}`

/** Of the composer that is about to change its conversation. */
let carried = ''

/** What was typed goes along into the conversation that begins now. */
export function takeTextAlong(input: HTMLTextAreaElement | null): void {
  if (!get(currentChatId)) return // it stays where it is
  const waiting = unsent.get(placeOf(''))
  carried = [waiting?.text, input?.value].filter(Boolean).join('\n')
  if (waiting) waiting.text = ''
  writeQuestion(input, '') // else it would wait in the old one, too
}

/** Another conversation begins with an empty composer; what was typed waits for the user's return. */
export function useOpenConversation(input: RefObject<HTMLTextAreaElement | null>, sender: QuestionSender): void {
  const chatId = useAtomValue(currentChatId)
  const seen = useRef<Id | null>(null)
  const pictures = useAtomValue(uploadedNoramalPicFileAtom)
  const held = useRef(pictures)

  useEffect(() => {
    const element = input.current
    if (!element) return
    const before = seen.current
    seen.current = chatId
    const place = placeOf(chatId)
    if (wasJustCreated(chatId, before, sender)) unsent.delete(placeOf(''))
    else {
      writeQuestion(element, carried)
      carried = ''
    }
    // the page empties the composer as well when it opens a conversation
    const restoring = setTimeout(() => {
      const kept = unsent.get(place)
      unsent.delete(place)
      if (kept?.text && !element.value) writeQuestion(element, kept.text)
      if (kept?.pictures?.fileUrl) set(uploadedNoramalPicFileAtom, kept.pictures)
      if (!sender.isAnswering) takeFocus(element)
    })
    return () => {
      clearTimeout(restoring)
      sender.cancel()
      const text = element.value
      if (text || held.current.fileUrl) unsent.set(place, { text, pictures: held.current })
    }
  }, [chatId, input, sender])

  useEffect(
    () =>
      keepTextsForReload('chat', () => [
        ...[...unsent].map(([place, { text }]): [string, string] => [place, text]),
        [placeOf(chatId), input.current?.value ?? ''],
      ]),
    [chatId, input],
  )

  // after the above, which has to find the pictures of the conversation that is left
  useEffect(() => {
    held.current = pictures
  }, [pictures])
}

/** For the question that has just been sent, or for files that were uploaded before there was a conversation. */
const wasJustCreated = (chatId: Id, before: Id | null, sender: QuestionSender): boolean =>
  !before && chatId !== '' && (sender.isAnswering || String(get(chatUploadFilesOwnerAtom)) === String(chatId))
