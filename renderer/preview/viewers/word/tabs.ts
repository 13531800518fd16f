import type { Steps } from '../office/Turn'
import { type TabStop, tabStops, USUAL_STOP } from './elements'
import css from './word.module.css'

const LEADERS: Record<string, string> = { dot: 'dotted', middleDot: 'dotted', hyphen: 'dashed', underscore: 'solid' }

/** Those that nothing changes any more. */
const done = new WeakSet<Element>()

/** Gives the tabs of laid out paragraphs their widths. Each moves what follows it. */
export function* setTabs(block: HTMLElement): Steps<void> {
  for (const paragraph of [block, ...block.querySelectorAll<HTMLElement>('p')]) {
    const stops = tabStops.get(paragraph)
    if (!stops) continue
    // stops are counted from where the text around begins, whatever the paragraph's own margin
    const left = paragraph.getBoundingClientRect().left - Number.parseFloat(paragraph.style.marginLeft || '0')
    const end = paragraph.parentElement!.clientWidth
    const tabs = [...paragraph.querySelectorAll<HTMLElement>(`.${css.tab}`)]
    for (const [index, tab] of tabs.entries()) {
      if (done.has(tab)) continue
      yield
      const at = tab.getBoundingClientRect().left - left
      const next = (Math.floor(at / USUAL_STOP + 0.05) + 1) * USUAL_STOP
      const stop: TabStop = stops.find((one) => one.at > at + 1) ?? { at: next, kind: 'left', leader: 'none' }
      const share = { right: 1, end: 1, decimal: 1, center: 0.5 }[stop.kind] ?? 0
      const text = share && widthBetween(paragraph, tab, tabs[index + 1])
      tab.style.width = `${Math.max(2, Math.floor(Math.min(stop.at, end - 1) - at - text * share))}px`
      const leader = LEADERS[stop.leader]
      if (leader) tab.style.borderBottom = `1px ${leader}`
      // text may still come behind the last one
      if (index < tabs.length - 1) done.add(tab)
    }
  }
}

function widthBetween(paragraph: HTMLElement, tab: HTMLElement, next?: HTMLElement): number {
  const range = document.createRange()
  range.setStartAfter(tab)
  if (next) range.setEndBefore(next)
  else range.setEndAfter(paragraph.lastChild!)
  return range.getBoundingClientRect().width
}
