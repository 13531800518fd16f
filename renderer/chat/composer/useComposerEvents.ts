/*
 * Lets other parts of the page act on the composer through the event bus: they write or rework its
 * text, hand the sender a selection, start a new topic or drop the chosen capability. Text changes
 * wait for a timer, so they reach the text area after the emitting code has run. Subscriptions and
 * pending timers end together in the effect's cleanup.
 */
import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent, type RefObject } from 'react'
import { buttonsInfo } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import type { AskWindowProps } from './props'
import { NO_CAPABILITY, withTemplate } from './capability/capabilities'
import type { QuestionSender } from './QuestionSender'
import { writeQuestion } from './questionText'
import { resetTopic } from './resetTopic'

declare global {
  interface Window {
    /** The capability bar is choosing one: closing the details of another mustn't take it away. */
    forbidSetButtonsKeys?: boolean
  }
}

/** What other parts of the page ask of the composer. */
export function useComposerEvents(
  input: RefObject<HTMLTextAreaElement | null>,
  sender: QuestionSender,
  chat: AskWindowProps,
): void {
  // Reads the `chat` of the latest render, which is why `chat` is no dependency below and new
  // props don't renew the subscriptions.
  const startTopic = useEffectEvent(() => resetTopic(chat))
  useEffect(() => {
    const timers = new Set<ReturnType<typeof setTimeout>>()

    /** An empty text is written only with `force`; the focus comes in any case. */
    const setComposerText = (
      change: string | ((typed: string) => string),
      force: boolean,
      resetScroll: boolean,
    ): void => {
      const timer = setTimeout(() => {
        timers.delete(timer)
        const element = input.current
        if (!element) return
        // A function gets the text as it stands when the timer fires, so of two queued changes the
        // second builds on the result of the first.
        const text = typeof change === 'string' ? change : change(element.value)
        if (text || force) writeQuestion(element, text)
        element.focus()
        if (resetScroll) element.scrollTop = 0
      })
      timers.add(timer)
    }

    const subscriptions = [
      eventBus.on('changeInput', (text, force, resetScroll) => setComposerText(text, Boolean(force), resetScroll)),
      eventBus.on('restoreTabInputTemplate', (name) =>
        setComposerText((typed) => withTemplate(typed, name), true, true),
      ),
      eventBus.on('changeFunctionBtnSelectionObj', (selection) => void (sender.selection = selection)),
      eventBus.on('triggerNewDialog', () => void startTopic()),
      eventBus.on('closeDetial', () => {
        if (!window.forbidSetButtonsKeys) getDefaultStore().set(buttonsInfo, NO_CAPABILITY)
      }),
    ]
    return () => {
      for (const end of subscriptions) end()
      // A timer left running could still write into the text area after the cleanup.
      for (const timer of timers) clearTimeout(timer)
    }
  }, [input, sender])
}
