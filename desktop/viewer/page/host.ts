import { mayBeShortcut } from '../../inside/shortcuts'
import type { PersonMessage, ViewerMessage } from '../messages'

// `randomUUID` is there at secure addresses only
const viewer = crypto.getRandomValues(new Uint32Array(4)).join('-')
const at = (path: string, query = ''): string => `${location.pathname}/${path}?viewer=${viewer}${query}`

/** What the person has done. A paste takes its place at once, and gets its message when all of it has been uploaded. */
interface Act {
  message?: PersonMessage
  /** Letters needn't wait for it any longer. */
  isLate?: boolean
}

/** All that hasn't left yet. */
let acts: Act[] = []
/** An input method has begun a word. A picture in its middle would tear it apart. */
let isComposing = false
let sending = false

/** Messages leave one after another, so that nothing overtakes; a moving pointer counts only where it is now. */
export function tell(message: PersonMessage): void {
  const last = acts.at(-1)?.message
  if (last && isSameMovement(last, message)) void acts.pop()
  acts.push({ message })
  void sendAll()
}

/** @param patience how many milliseconds letters wait for it; all else waits until it is there. Rejected when it fails */
export async function tellLater(message: Promise<PersonMessage>, patience?: number): Promise<void> {
  const act: Act = {}
  acts.push(act)
  const endPatience = (): void => {
    act.isLate = true
    void sendAll()
  }
  if (patience !== undefined) setTimeout(endPatience, patience)
  try {
    act.message = await message
  } catch (error) {
    const place = acts.indexOf(act)
    // a question that waited for its picture doesn't go without it
    acts = acts.filter((one, index) => index < place || (one !== act && !(one.message && maySend(one.message))))
    throw error
  } finally {
    void sendAll()
  }
}

const maySend = (message: PersonMessage): boolean =>
  (message.type === 'key' && message.event.key === 'Enter') ||
  (message.type === 'mouse' && message.event.type === 'mousePressed')

const isSameMovement = (before: PersonMessage, now: PersonMessage): boolean =>
  (before.type === 'mouse' &&
    now.type === 'mouse' &&
    before.page === now.page &&
    before.event.type === 'mouseMoved' &&
    now.event.type === 'mouseMoved') ||
  (before.type === 'bounds' && now.type === 'bounds' && before.id === now.id)

async function sendAll(): Promise<void> {
  if (sending) return
  sending = true
  for (let messages = takeReady(); messages.length > 0; messages = takeReady())
    // a lost connection is shown by the stream of pictures, which ends too
    await fetch(at('messages'), { method: 'POST', body: JSON.stringify(messages) }).catch(() => {})
  sending = false
}

function takeReady(): PersonMessage[] {
  const ready: PersonMessage[] = []
  for (let next = takeNext(); next; next = takeNext()) ready.push(next)
  return ready
}

/** What is typed overtakes a paste that is late, nothing else does. */
function takeNext(): PersonMessage | undefined {
  for (const [index, { message, isLate }] of acts.entries()) {
    if (message && (index === 0 || isHarmless(message)) && !(isLate && isComposing)) {
      acts.splice(index, 1)
      if ('text' in message) isComposing = message.type === 'compose' && message.text !== ''
      return message
    }
    if (!isLate) return undefined
  }
  return undefined
}

/** It only writes or looks: it sends nothing, and leads nowhere else. */
function isHarmless(message: PersonMessage): boolean {
  if (message.type === 'mouse') return message.event.type !== 'mousePressed'
  if (message.type !== 'key') return ['text', 'compose', 'cursor'].includes(message.type)
  const { type, key = '', text, modifiers = 0 } = message.event
  if (type === 'keyUp' || /^(?:Shift|Control|Meta)$/.test(key)) return true
  return Boolean(text) && key !== 'Enter' && !mayBeShortcut({ key, modifiers })
}

/** Brings chosen files to the machine of the application; answers their paths there. */
export const upload = (files: Iterable<File>): Promise<string[]> =>
  Promise.all(
    Array.from(files, async (file) => {
      const answer = await fetch(at('files', `&name=${encodeURIComponent(file.name)}`), { method: 'PUT', body: file })
      if (!answer.ok) throw new Error(`${file.name} could not be kept`)
      return answer.text()
    }),
  )

/** The browser connects again by itself when the application comes back. */
export function connect(onMessage: (message: ViewerMessage) => void, onConnected: (connected: boolean) => void): void {
  const stream = new EventSource(at('messages'))
  stream.onopen = () => onConnected(true)
  stream.onerror = () => onConnected(false)
  stream.onmessage = ({ data }) => onMessage(JSON.parse(data as string) as ViewerMessage)
}
