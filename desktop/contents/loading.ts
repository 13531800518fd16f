/*
 * Turns one navigation into a promise that the events of the contents settle. The listeners are
 * registered before the address goes to `page.open` or, where that returns undefined, to
 * `Page.navigate`. `started` and `failure` carry what one event has shown over to the next, and
 * the first outcome removes all listeners.
 */
import type { WebContents } from './webContents'
import { ABORTED, FAILED, INVALID_URL, netError, type NetError } from './netError'

type Listener = (event: object, ...values: never[]) => void

/**
 * Resolves when the address is loaded. Only what follows this load's own start counts, since the previous page may still
 * be reporting.
 */
export function loadAddress(contents: WebContents, url: string, referrer?: string): Promise<void> {
  const loaded = new Promise<void>((resolve, reject) => {
    let started = false
    let failure: (NetError & { url: string }) | undefined

    const finish = (): void => {
      // A later load may have put its own address here meanwhile, which must stay.
      if (contents.state.pendingUrl === url) contents.state.pendingUrl = ''
      for (const [name, listener] of Object.entries(listeners)) contents.off(name, listener as () => void)
    }
    const succeed = (): void => {
      finish()
      resolve()
    }
    const fail = ({ code, name }: NetError, address: string): void => {
      finish()
      const details = { errno: code, code: name, url: address }
      reject(Object.assign(new Error(`${name} (${code}) loading '${address}'`), details))
    }
    const listeners: Record<string, Listener> = {
      'did-start-navigation': (_event, address: string, sameDocument: boolean, mainFrame: boolean) => {
        if (!mainFrame || sameDocument) return
        // A second start in the main frame means that another navigation has taken over: the
        // promise rejects with -3 and the newer address, not with `url`.
        if (started) fail(ABORTED, address)
        started = true
      },
      'did-fail-load': (_event, code: number, name: string, address: string, mainFrame: boolean) => {
        // Only noted here, and the first failure is kept; the finish or the stop of loading then
        // rejects with it.
        if (mainFrame && started) failure ??= { code, name, url: address }
      },
      'did-finish-load': () => {
        if (!started) return
        if (failure) fail(failure, failure.url)
        else succeed()
      },
      // another place in the same document
      'did-navigate-in-page': (_event, _address: string, mainFrame: boolean) => {
        if (mainFrame && !started) succeed()
      },
      'did-stop-loading': () => {
        // A finish has already removed this listener, so it runs only when loading stops without
        // one. With no failure noted, the code is -2.
        if (started) fail(failure ?? FAILED, failure?.url ?? url)
      },
      destroyed: () => fail(FAILED, url),
    }
    for (const [name, listener] of Object.entries(listeners)) contents.on(name, listener as () => void)

    contents.state.pendingUrl = url
    const opening = contents.page.open(url)
    if (opening) void opening.catch(() => fail(FAILED, url))
    else
      contents.page.send('Page.navigate', { url, referrer }).then(
        ({ errorText }) => {
          // Once the navigation has started, the events alone decide.
          if (errorText && !started) fail(netError(errorText), url)
        },
        () => fail(INVALID_URL, url),
      )
  })
  // the host need not wait for it
  loaded.catch(() => {})
  return loaded
}
