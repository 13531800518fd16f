import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { activeH } from '../../markdown'

/** Pixels from the bottom that still count as being there. */
const NEAR_BOTTOM = 48

export const isNearBottom = ({ scrollHeight, scrollTop, clientHeight }: Element): boolean =>
  scrollHeight - scrollTop - clientHeight <= NEAR_BOTTOM

const jump = (area: HTMLElement, top: number): void => area.scrollTo({ top, behavior: 'instant' })

/** Keeps a scroll area at its bottom while its content grows, and lets go as soon as the user scrolls up. */
export function useFollowing(followKey: unknown, onFollowingChange: (following: boolean) => void = () => {}) {
  const area = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const following = useRef(true)
  const movedAway = useRef(false)
  const jumped = useRef(false)
  const [atBottom, setAtBottom] = useState(true)

  const setFollowing = (value: boolean): void => {
    if (following.current === value) return
    following.current = value
    // whoever has just left hasn't come back yet
    if (!value) movedAway.current = false
    onFollowingChange(value)
  }

  const startAgain = useEffectEvent(() => {
    following.current = true
    movedAway.current = false
    onFollowingChange(true)
    if (area.current) jump(area.current, area.current.scrollHeight)
  })
  useLayoutEffect(() => startAgain(), [followKey])
  // what is shown next follows, wherever the reader has left this one
  const leave = useEffectEvent(() => onFollowingChange(true))
  useLayoutEffect(() => () => leave(), [])

  const handleGrowth = useEffectEvent(() => {
    const element = area.current
    if (!element) return
    // what the reader has just unfolded must not carry itself out of sight
    if (following.current && window.allowAutoScroll === false) setFollowing(isNearBottom(element))
    if (following.current) {
      const before = element.scrollTop
      jump(element, element.scrollHeight)
      jumped.current = element.scrollTop !== before
    }
    setAtBottom(isNearBottom(element))
  })
  useEffect(() => {
    if (!area.current || !content.current) return
    const observer = new ResizeObserver(() => handleGrowth())
    observer.observe(area.current)
    observer.observe(content.current)
    return () => observer.disconnect()
  }, [])

  // whoever goes to a chapter of a report leaves the end
  const leaveForChapter = useEffectEvent(() => {
    if (getDefaultStore().get(activeH)) setFollowing(false)
  })
  useEffect(() => getDefaultStore().sub(activeH, () => leaveForChapter()), [])

  const handleScroll = (): void => {
    // the event of an own jump comes a frame later, when a streaming answer may have grown again
    const isOwn = jumped.current
    jumped.current = false
    if (!area.current || isOwn) return
    const arrived = isNearBottom(area.current)
    setAtBottom(arrived)
    if (arrived && movedAway.current) setFollowing(true)
    movedAway.current = !arrived
  }

  const stop = (): void => {
    if (!following.current || !area.current) return
    setFollowing(false)
    jump(area.current, area.current.scrollTop) // a smooth scroll under way would carry the reader off
  }

  /** What lies too far up to be seen from the bottom has to stay in sight when Tab leads there. */
  const handleFocus = (target: Element): void => {
    if (!area.current || !content.current) return
    const { bottom } = content.current.getBoundingClientRect()
    if (bottom - target.getBoundingClientRect().top > area.current.clientHeight) setFollowing(false)
  }

  const returnToBottom = (): void => {
    setFollowing(true)
    const calm = matchMedia('(prefers-reduced-motion: reduce)').matches
    area.current?.scrollTo({ top: area.current.scrollHeight, behavior: calm ? 'instant' : 'smooth' })
  }

  return { area, content, atBottom, handleScroll, handleFocus, stop, returnToBottom }
}
