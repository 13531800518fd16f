/*
 * Keeps one sender for as long as the component is mounted and hands it the current `chat` in a
 * layout effect after each render.
 */
import { useLayoutEffect, useState } from 'react'
import type { AskWindowProps } from './props'
import { QuestionSender } from './QuestionSender'

export function useQuestionSender(chat: AskWindowProps): { sender: QuestionSender; isBusy: boolean } {
  const [isBusy, setIsBusy] = useState(false)
  const [sender] = useState(() => new QuestionSender(chat, setIsBusy))
  useLayoutEffect(() => sender.follow(chat))
  return { sender, isBusy }
}
