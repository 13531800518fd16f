/** Pixels from the bottom that still count as being there. */
const NEAR = 48

const LEAVING_KEYS = new Set(['ArrowUp', 'PageUp', 'Home'])

/** Keeps a scroll area at its bottom while its content grows, until the reader goes up; at the bottom it goes on. */
export function createAutoScroller(area: HTMLElement, content: Element): { stop: () => void } {
  const listening = new AbortController()
  const { signal } = listening
  let isFollowing = true
  const leave = (): void => void (isFollowing = false)
  area.addEventListener('wheel', ({ deltaY }) => deltaY < 0 && leave(), { signal, passive: true })
  area.addEventListener('touchstart', leave, { signal, passive: true })
  // the scroll bar belongs to the area itself
  area.addEventListener('pointerdown', ({ target }) => target === area && leave(), { signal })
  area.addEventListener('keydown', ({ key }) => LEAVING_KEYS.has(key) && leave(), { signal })
  area.addEventListener(
    'scrollend',
    () => (isFollowing ||= area.scrollHeight - area.scrollTop - area.clientHeight <= NEAR),
    { signal },
  )
  const growth = new ResizeObserver(() => {
    if (isFollowing) area.scrollTo({ top: area.scrollHeight, behavior: 'instant' })
  })
  growth.observe(content)
  return {
    stop: () => {
      listening.abort()
      growth.disconnect()
    },
  }
}
