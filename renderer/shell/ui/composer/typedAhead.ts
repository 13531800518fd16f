/** What is typed while a conversation opens goes on in its composer, as soon as that is there. */
import { type RefObject, useEffectEvent, useLayoutEffect } from 'react'
import { createStore } from 'zustand/vanilla'

export interface TypedAhead {
  text: string
  /** What waited in the composer: "undo" leads back to it. */
  before: string
  /** Absent: the user is at work elsewhere. */
  selection?: readonly [start: number, end: number]
  /** The beginning of the text that was sent already. */
  sent?: string
}

export interface OpenComposer {
  /** Where its text waits while another conversation is open. */
  draft: object
  take: (typed: TypedAhead) => void
  focus: () => void
}

/** That of the conversation on the desk; null while it loads, and where nothing can be asked. */
export const openComposer = createStore<OpenComposer | null>(() => null)

/**
 * For the composer of a conversation, after the draft stands in it.
 * @param send asks a question as it was typed
 */
export function useTypedAhead(
  input: RefObject<HTMLTextAreaElement | null>,
  draft: object,
  send: (text: string) => void,
): void {
  const take = useEffectEvent(({ sent, ...typed }: TypedAhead) => {
    if (input.current) goOnTyping(input.current, typed)
    if (sent !== undefined) send(sent)
  })
  useLayoutEffect(() => {
    const composer: OpenComposer = {
      draft,
      take: (typed) => take(typed),
      focus: () => input.current?.focus({ preventScroll: true }),
    }
    openComposer.setState(composer, true)
    return () => openComposer.setState((now) => (now === composer ? null : now), true)
  }, [input, draft])
}

function goOnTyping(input: HTMLTextAreaElement, { text, before, selection }: Omit<TypedAhead, 'sent'>): void {
  if (!selection) {
    input.value = text
    input.dispatchEvent(new Event('input', { bubbles: true }))
    return
  }
  input.focus({ preventScroll: true })
  if (text !== before) {
    input.value = before
    input.select()
    // unlike a new value, this can be undone
    document.execCommand(text ? 'insertText' : 'delete', false, text)
  }
  input.setSelectionRange(...selection)
}
