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

/**
 * Runs inside of a page whose text the desk hands over, before its own scripts. Without an identity it has no storages, and
 * would end at the first word about them: it gets some that are forgotten with it. Nor may it hold back who leaves it.
 */
function standAlone(): void {
  const createStorage = (): Storage => {
    const entries: Record<string, string> = Object.create(null)
    const methods: Omit<Storage, 'length'> = {
      getItem: (key: string) => entries[key] ?? null,
      setItem: (key: string, value: unknown) => void (entries[key] = String(value)),
      removeItem: (key: string) => void Reflect.deleteProperty(entries, key),
      clear: () => Object.keys(entries).forEach(methods.removeItem),
      key: (index: number) => Object.keys(entries)[index] ?? null,
    }
    return new Proxy(entries as unknown as Storage, {
      get: (_entries, key) =>
        key === 'length' ? Object.keys(entries).length : (methods[key as 'key'] ?? entries[key as string]),
      set: (_entries, key, value) => Reflect.set(entries, key, String(value)),
    })
  }
  for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { value: createStorage() })
  let cookies = ''
  Object.defineProperty(document, 'cookie', {
    get: () => cookies,
    set: (cookie: unknown) => {
      const [entry = ''] = String(cookie).split(';')
      const others = cookies.split('; ').filter((one) => one && one.split('=')[0] !== entry.split('=')[0])
      cookies = [...others, entry].join('; ')
    },
  })
  // the first to hear it
  window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation())
}

/** What a page may do whose text the desk hands over: nothing that reaches the desk. */
export const HANDED_OVER = 'allow-scripts allow-forms allow-modals'

/** With the comments before it, each of which is read once: what looks ahead is never tried again in another way. */
const DOCTYPE = /^\s*(?:(?=(<!--[^]*?-->\s*))\1)*<!doctype[^>]*>/i

/**
 * The page with what must run before its own scripts. Its own first line decides how it is laid out: it stays the first.
 * @param more functions that use nothing from outside
 */
export function withFirstScripts(html: string, ...more: (() => void)[]): string {
  const [doctype = ''] = DOCTYPE.exec(html) ?? []
  const scripts = [standAlone, ...more].map((run) => `<script>(${run.toString()})()</script>`)
  return doctype + scripts.join('') + html.slice(doctype.length)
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
