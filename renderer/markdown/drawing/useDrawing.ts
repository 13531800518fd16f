import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, type RefObject } from 'react'
import { activeH } from '../outline'
import { assignHeadingIds } from '../headingIds'
import type { TextRules } from '../text/rules'
import { LiveAnswer } from './LiveAnswer'

interface DrawingOptions {
  /** Must stay the same object while nothing in it changes: a new one draws anew. */
  rules: TextRules
  /** Receives the HTML of a finished answer; that of a growing one would be worth nothing a moment later. */
  onDrawn?: (html: string) => void
}

/** Keeps an element showing the text, with headings that the outline of a report can scroll to. */
export function useDrawing(
  box: RefObject<HTMLElement | null>,
  text: string,
  complete: boolean,
  { rules, onDrawn }: DrawingOptions,
): void {
  const answer = useRef<LiveAnswer>(null)

  const scrollToChapter = useEffectEvent(() => {
    const id = getDefaultStore().get(activeH)
    if (!box.current || !id) return
    const headings = [...box.current.querySelectorAll('h1, h2, h3, h4, h5, h6')]
    headings.find((heading) => heading.id === id)?.scrollIntoView({ behavior: 'smooth', block: 'start' })
  })
  const handleDrawn = useEffectEvent((isComplete: boolean) => {
    if (!isComplete || !box.current) return
    assignHeadingIds(box.current.querySelectorAll('h1, h2, h3, h4, h5, h6'))
    scrollToChapter()
    if (text) onDrawn?.(box.current.innerHTML)
  })

  useLayoutEffect(() => {
    if (!box.current) return
    const live = new LiveAnswer(box.current, rules, (isComplete) => handleDrawn(isComplete))
    answer.current = live
    return () => live.dispose()
  }, [box, rules])
  useLayoutEffect(() => answer.current?.set(text, complete), [text, complete, rules])
  useEffect(() => getDefaultStore().sub(activeH, () => scrollToChapter()), [])
}
