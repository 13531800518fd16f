/**
 * Runs inside a shown web page, before its own scripts. It travels as text: nothing from outside may be used in it. What it
 * tells goes through a port that the page can't reach, and only for presses of the user's: so the page can tell nothing.
 */
export function followLinksInside(): void {
  const { port1: port, port2 } = new MessageChannel()
  // the page may put functions of its own in the place of these
  const { apply } = Reflect
  // oxlint-disable-next-line unbound-method -- it gets its port below
  const { postMessage } = MessagePort.prototype
  const tell = (message: object): void => {
    apply(postMessage, port, [message])
  }
  parent.postMessage('port', '*', [port2])

  // a press that began before belongs to what stood here
  let isDrawn = false
  requestAnimationFrame(() => requestAnimationFrame(() => (isDrawn = true)))

  document.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest('a[href]') : null
    const address = link?.getAttribute('href') ?? ''
    if (!link || event.defaultPrevented || address.startsWith('javascript:')) return
    event.preventDefault()
    // the frame has no address of its own, against which a place in the page could be found
    if (address.startsWith('#')) document.getElementById(decodeURIComponent(address.slice(1)))?.scrollIntoView()
    else if (event.isTrusted && isDrawn) tell({ open: address })
  })
  document.addEventListener('keydown', (event) => {
    const { key, code, ctrlKey, metaKey, shiftKey, defaultPrevented } = event
    if (event.isTrusted && isDrawn && !defaultPrevented && (key === 'Escape' || ctrlKey || metaKey))
      tell({ press: { key, code, ctrlKey, metaKey, shiftKey } })
  })
}

/** Runs alone in an empty frame, to which the page comes in pieces, and null behind the last. */
export function becomePageInside(): void {
  const pieces: string[] = []
  window.addEventListener('message', ({ data }: MessageEvent<string | null>) => {
    if (data !== null) {
      pieces.push(data)
      return
    }
    // this listener goes with the old document
    document.open()
    // at once: after each piece the browser would lay out a long page anew
    document.write(pieces.join(''))
    document.close()
  })
}
