import { getDefaultStore, useAtomValue } from 'jotai'
import { type RefObject, useEffect, useLayoutEffect } from 'react'
import { openDraftAtom } from '../../conversation'
import { takeFocus } from '../../shell/utilities'
import { useTypedAhead } from '../../shell/ui/composer/typedAhead'
import type { QuestionSender } from './QuestionSender'

/** The text area shows the draft of the open conversation. What is typed gets there by `QuestionInput`. */
export function useOpenDraft(input: RefObject<HTMLTextAreaElement | null>, sender: QuestionSender): void {
  const draft = useAtomValue(openDraftAtom)
  useLayoutEffect(() => {
    const element = input.current
    if (!element) return
    setText(element, draft.now.text)
    const end = getDefaultStore().sub(draft.content, () => showText(element, draft.now.text))
    return () => {
      end()
      sender.cancel()
    }
  }, [draft, input, sender])
  useTypedAhead(input, draft, (text) => void (input.current && sender.submit(text)))
  useEffect(() => {
    if (input.current && !sender.isAnswering) takeFocus(input.current)
  }, [draft, input, sender])
}

function setText(element: HTMLTextAreaElement, text: string): void {
  element.value = text
}

/** A text that wasn't typed. The user goes on with it, and can undo it where it took the place of another one. */
function showText(element: HTMLTextAreaElement, text: string): void {
  if (element.value === text) return
  if (text) element.focus()
  // where it can't have the focus, the command would write elsewhere
  if (text && element.value && document.activeElement === element) {
    element.select()
    document.execCommand('insertText', false, text)
  }
  if (element.value !== text) setText(element, text)
  element.scrollTop = 0
}
