/** Tells whether an element is in sight, now and at every change. The returned function ends it. */
export function watchSight(
  element: Element,
  tell: (moment: IntersectionObserverEntry) => void,
  options?: IntersectionObserverInit,
): () => void {
  const observer = new IntersectionObserver((moments) => {
    // a busy page hears of several moments at once: the last one counts
    const now = moments.at(-1)
    if (now) tell(now)
  }, options)
  observer.observe(element)
  return () => observer.disconnect()
}
