/** Runs inside a shown web page, before its own scripts. It travels as text: nothing from outside may be used in it. */
export function followLinksInside(): void {
  document.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest('a[href]') : null
    const address = link?.getAttribute('href') ?? ''
    if (!link || event.defaultPrevented || address.startsWith('javascript:')) return
    event.preventDefault()
    // the frame has no address of its own, against which a place in the page could be found
    if (address.startsWith('#')) document.getElementById(decodeURIComponent(address.slice(1)))?.scrollIntoView()
    else parent.postMessage({ open: address }, '*')
  })
  document.addEventListener('keydown', ({ key, code, ctrlKey, metaKey, shiftKey, defaultPrevented }) => {
    if (!defaultPrevented && (key === 'Escape' || ctrlKey || metaKey))
      parent.postMessage({ press: { key, code, ctrlKey, metaKey, shiftKey } }, '*')
  })
}
