/** Hears an event before the page does, also after `document.open()`, which takes all listeners off the window. */
export function listenForGood<Name extends keyof WindowEventMap>(
  name: Name,
  listener: (event: WindowEventMap[Name]) => void,
): void {
  // a listener that is still there isn't added twice
  const listen = (): void => addEventListener(name, listener, { capture: true })
  listen()
  new MutationObserver(listen).observe(document, { childList: true })
}
