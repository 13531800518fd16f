import { getDefaultStore } from 'jotai'
import { useEffect, type RefObject } from 'react'
import { buttonsInfo } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import { NO_CAPABILITY, TAB_INPUT_TEMPLATES } from './capabilities'
import type { QuestionSender } from './QuestionSender'
import { writeQuestion } from './questionText'

declare global {
  interface Window {
    /** The capability bar is choosing one: closing the details of another mustn't take it away. */
    forbidSetButtonsKeys?: boolean
  }
}

/** What other parts of the page ask of the composer. */
export function useComposerEvents(input: RefObject<HTMLTextAreaElement | null>, sender: QuestionSender): void {
  useEffect(() => {
    const timers = new Set<ReturnType<typeof setTimeout>>()

    /** An empty text is written only with `force`; the focus comes in any case. */
    const setComposerText = (text: string, force = false, resetScroll = false, delay = 0): void => {
      const timer = setTimeout(() => {
        timers.delete(timer)
        const element = input.current
        if (!element) return
        if (text || force) writeQuestion(element, text)
        element.focus()
        if (resetScroll) element.scrollTop = 0
      }, delay)
      timers.add(timer)
    }

    const subscriptions = [
      eventBus.on('changeInput', (text, force, resetScroll) => setComposerText(text, Boolean(force), resetScroll)),
      eventBus.on('setTextareaValue', (text) => setComposerText(text, false, false, 1000)),
      eventBus.on('restoreTabInputTemplate', (name) => setComposerText(TAB_INPUT_TEMPLATES[name] ?? '', true, true)),
      eventBus.on('changeFunctionBtnSelectionObj', (selection) => void (sender.selection = selection)),
      eventBus.on('closeDetial', () => {
        if (!window.forbidSetButtonsKeys) getDefaultStore().set(buttonsInfo, NO_CAPABILITY)
      }),
    ]
    return () => {
      for (const end of subscriptions) end()
      for (const timer of timers) clearTimeout(timer)
    }
  }, [input, sender])
}
