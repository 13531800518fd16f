/**
 * What was typed on the desk and not sent outlives its page. The host keeps it on the disk (`main/typedTexts/`), and gives
 * it back when this tab is loaded again, or to the next desk when the tab or the application has ended.
 */
import type { TypedText } from '../../../shared/channels/typedTexts'
import { changeOf } from '../../../shared/textChange'
import { ask, onPush, tell } from '../host'

/** A crash loses what was typed in this many milliseconds. */
const DELAY = 1000
/** Earlier versions kept the texts in `localStorage`, under this prefix and the name of the room. */
const FORMER_ENTRY = 'typed/'

/** The place must name the account. An empty text isn't kept. */
export type PlacedText = [place: string, text: string]

/** What no composer or editor of this page shows at present. */
let waiting: TypedText[] = []
/** By room: what the host was told last. */
const sent = new Map<string, TypedText[]>()
const rooms = new Map<string, KeptTexts>()

/** The texts of one room. */
export class KeptTexts {
  private readonly held = new Set<PlacedText>()
  private timer: ReturnType<typeof setTimeout> | undefined

  /** @param read all that stands in the room now */
  constructor(
    private readonly room: string,
    private readonly read: () => PlacedText[],
  ) {
    rooms.set(room, this)
  }

  /** What earlier pages have left for the place; two desks may have left a text each. From now on `read` must tell of it. */
  take(place: string): string[] {
    const found = waiting.filter((one) => one.room === this.room && one.place === place)
    waiting = waiting.filter((one) => !found.includes(one))
    return found.map(({ text }) => text)
  }

  /** The text waits until `take` asks for it again. */
  putBack(place: string, text: string): void {
    if (text) waiting.push({ room: this.room, place, text })
  }

  /** Keeps a question that has left its composer and hasn't gone yet. The returned function ends that. */
  hold(place: string, text: string): () => void {
    const placed: PlacedText = [place, text]
    this.held.add(placed)
    this.writeAtOnce()
    return () => {
      if (this.held.delete(placed)) this.writeAtOnce()
    }
  }

  /**
   * Cheap enough for every key. Further changes don't put the writing off.
   * @param prepare does in small steps what would make `read` slow
   */
  writeSoon(prepare = async (): Promise<void> => {}): void {
    this.timer ??= setTimeout(() => void prepare().finally(() => this.write()), DELAY)
  }

  /** For a text that was sent or saved, which must not come back. The caller may finish its change first. */
  writeAtOnce(): void {
    queueMicrotask(() => this.write())
  }

  write(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    const { room } = this
    try {
      const shown = [...this.held, ...this.read()].flatMap(([place, text]) => (text ? { room, place, text } : []))
      send(room, shown)
    } catch (error) {
      reportError(error) // the other rooms keep theirs
    }
  }
}

function send(room: string, shown: TypedText[]): void {
  const former = sent.get(room) ?? []
  const all = [...waiting.filter((one) => one.room === room), ...shown]
  const texts = all.map(({ place, text }, index) => ({ place, change: changeOf(former[index]?.text ?? '', text) }))
  tell('typed:keep', { room, texts })
  sent.set(room, all)
}

let loading: Promise<void> | undefined
/** The desk waits for it before it is shown. */
export const loadKeptTexts = (): Promise<void> => (loading ??= load())

async function load(): Promise<void> {
  try {
    waiting = await ask('typed:take')
  } catch (error) {
    console.warn('What was typed before this page was loaded can’t be had', error)
    return
  }
  sent.clear() // the host has dropped whatever came before
  takeOverFormerEntries()
  // for reloads and moves to another address: by the time of `pagehide` the host may no longer listen to this page
  window.addEventListener('beforeunload', writeAll)
  onPush('typed:write', () => {
    writeAll()
    tell('typed:written')
  })
}

function writeAll(): void {
  for (const room of rooms.values()) room.write()
}

function takeOverFormerEntries(): void {
  for (const entry of Object.keys(localStorage).filter((key) => key.startsWith(FORMER_ENTRY))) {
    const room = entry.slice(FORMER_ENTRY.length)
    try {
      const texts = JSON.parse(localStorage.getItem(entry) ?? '[]') as PlacedText[]
      waiting.push(...texts.map(([place, text]) => ({ room, place, text })))
      send(room, [])
    } catch (error) {
      console.warn('What an earlier version has kept can’t be read', error)
    }
    localStorage.removeItem(entry)
  }
}

/** Another version of the application may have written them in another form: what can be read of them comes back. */
export function bringBack(restore: (kept: string) => void, texts: readonly string[]): void {
  for (const kept of texts) {
    try {
      restore(kept)
    } catch (error) {
      console.warn('A text that was kept for this page can’t be read whole', error)
    }
  }
}
