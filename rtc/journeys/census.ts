/**
 * Runs in a page before anything else and counts what is running there: timers, frames that are asked for, sockets,
 * connections, audio contexts, captured tracks. Workers are counted by the browser.
 */
export function takeCensus() {
  const running: Record<string, Set<unknown>> = {}
  const of = (kind: string) => (running[kind] ??= new Set())

  const timers = (start: 'setInterval' | 'setTimeout' | 'requestAnimationFrame', stops: string[]) => {
    const page = globalThis as unknown as Record<string, (...args: unknown[]) => number>
    const begin = page[start]!
    const isOnce = start !== 'setInterval'
    page[start] = (work, ...rest) => {
      const id: number = begin.call(
        globalThis,
        (...args: unknown[]) => {
          // A one-shot leaves the count before its work runs, so work that throws or takes a
          // census doesn't find it still there.
          if (isOnce) of(start).delete(id)
          return (work as (...given: unknown[]) => unknown)(...args)
        },
        ...rest,
      )
      of(start).add(id)
      return id
    }
    for (const stop of stops) {
      const end = page[stop]!
      page[stop] = (id) => {
        of(start).delete(id)
        return end.call(globalThis, id)
      }
    }
  }
  // Timeouts and intervals share one pool of ids, and either clear function ends both kinds. Each
  // is therefore wrapped twice, once per kind, and deleting an id that a set doesn't hold changes
  // nothing.
  timers('setInterval', ['clearInterval', 'clearTimeout'])
  timers('setTimeout', ['clearTimeout', 'clearInterval'])
  timers('requestAnimationFrame', ['cancelAnimationFrame'])

  const makers = globalThis as unknown as Record<string, new (...args: unknown[]) => { [end: string]: unknown }>
  for (const [name, end] of [
    ['WebSocket', 'close'],
    ['RTCPeerConnection', 'close'],
    ['AudioContext', 'close'],
  ] as const) {
    const Original = makers[name]!
    // A subclass, so that instanceof and constants such as WebSocket.OPEN go on working.
    makers[name] = class extends Original {
      constructor(...args: unknown[]) {
        super(...args)
        of(name).add(this)
        const stop = this[end] as (...given: unknown[]) => unknown
        // Shadows the inherited close on this one object. Only a call from the page takes it off
        // the count: a socket that the server closes stays counted until the page closes it too.
        this[end] = (...given: unknown[]) => {
          of(name).delete(this)
          return stop.apply(this, given)
        }
      }
    }
  }

  const { mediaDevices } = navigator
  const capture = mediaDevices.getUserMedia.bind(mediaDevices)
  mediaDevices.getUserMedia = async (wish) => {
    const stream = await capture(wish)
    for (const track of stream.getTracks()) of('capture').add(track)
    return stream
  }

  globalThis.census = () => {
    // track.stop() raises no "ended" event, so the tracks are looked through at each census
    // instead.
    for (const track of of('capture') as Set<MediaStreamTrack>)
      if (track.readyState === 'ended') of('capture').delete(track)
    // Kinds with nothing left are dropped, so a quiet page gives {}.
    const counts = Object.entries(running).map(([kind, all]) => [kind, all.size] as const)
    return Object.fromEntries(counts.filter(([, count]) => count > 0))
  }
}

declare global {
  /** What runs in the page, by kind. */
  var census: () => Record<string, number>
}
