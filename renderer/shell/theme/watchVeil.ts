import type { Veil } from '../../../shared/channels/workbench'

const isVeil = (mask: Element): boolean =>
  mask instanceof HTMLElement && mask.style.display !== 'none' && !/-leave\b/.test(mask.className)

function findVeil(): Veil | undefined {
  if (document.querySelector('.ant-image-preview-mask')) return 'picture'
  return [...document.querySelectorAll('.ant-modal-mask')].some(isVeil) ? 'dialog' : undefined
}

/** Tells what veils the page, now and at each change. What lies beside the page can then be veiled, too. */
export function watchVeil(callback: (veil: Veil | undefined) => void): () => void {
  let veil: Veil | undefined
  const look = (): void => {
    const now = findVeil()
    if (now !== veil) callback((veil = now))
  }
  // a closed dialog may stay in the page, hidden, and so may the place of a viewer
  const layers = new MutationObserver(look)
  const roots = new MutationObserver(() => {
    for (const root of document.querySelectorAll('body > * .ant-modal-root, body > .ant-modal-root'))
      layers.observe(root, { subtree: true, childList: true, attributeFilter: ['style', 'class'] })
    for (const place of document.querySelectorAll('body > :has(> .ant-image-preview)'))
      layers.observe(place, { childList: true })
    look()
  })
  roots.observe(document.body, { childList: true })
  return () => {
    roots.disconnect()
    layers.disconnect()
  }
}
