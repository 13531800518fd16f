const isVeil = (mask: Element): boolean =>
  mask instanceof HTMLElement && mask.style.display !== 'none' && !/-leave\b/.test(mask.className)

/** Tells whether a dialog veils the page, now and at each change. What lies beside the page can then be veiled, too. */
export function watchVeil(callback: (isVeiled: boolean) => void): () => void {
  let isVeiled = false
  const look = (): void => {
    const now = [...document.querySelectorAll('.ant-modal-mask')].some(isVeil)
    if (now !== isVeiled) callback((isVeiled = now))
  }
  // a closed dialog may stay in the page, hidden
  const dialogs = new MutationObserver(look)
  const roots = new MutationObserver(() => {
    for (const root of document.querySelectorAll('body > * .ant-modal-root, body > .ant-modal-root'))
      dialogs.observe(root, { subtree: true, childList: true, attributeFilter: ['style', 'class'] })
    look()
  })
  roots.observe(document.body, { childList: true })
  return () => {
    roots.disconnect()
    dialogs.disconnect()
  }
}
