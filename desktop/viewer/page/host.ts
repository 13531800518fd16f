import type { PersonMessage, ViewerMessage } from '../messages'

// `randomUUID` is there at secure addresses only
const viewer = crypto.getRandomValues(new Uint32Array(4)).join('-')
const at = (path: string, query = ''): string => `${location.pathname}/${path}?viewer=${viewer}${query}`

/** What is pasted must first be read, and what the person does meanwhile comes after it. */
type Told = PersonMessage | Promise<PersonMessage | undefined>

let waiting: Told[] = []
/** Files that take long. What is typed overtakes them, but nothing that may send it or lead elsewhere. */
const late = new Set<Promise<PersonMessage>>()
let sending = false

/** Messages leave one after another, so that nothing overtakes; a moving pointer counts only where it is now. */
export function tell(message: Told): void {
  if ('type' in message && mayEnd(message)) {
    waiting.push(...late)
    late.clear()
  }
  const last = waiting.at(-1)
  if (last && isSameMovement(last, message)) void waiting.pop()
  waiting.push(message)
  if (!sending) void sendAll()
}

export function tellLate(message: Promise<PersonMessage>): void {
  late.add(message)
  const end = (): void => {
    if (late.delete(message)) tell(message)
  }
  message.then(end, end)
}

const mayEnd = (message: PersonMessage): boolean =>
  (message.type === 'key' && message.event.key === 'Enter') ||
  (message.type === 'mouse' && message.event.type === 'mousePressed')

const isSameMovement = (before: Told, now: Told): boolean =>
  'type' in before &&
  'type' in now &&
  ((before.type === 'mouse' &&
    now.type === 'mouse' &&
    before.page === now.page &&
    before.event.type === 'mouseMoved' &&
    now.event.type === 'mouseMoved') ||
    (before.type === 'bounds' && now.type === 'bounds' && before.id === now.id))

async function sendAll(): Promise<void> {
  sending = true
  while (waiting.length > 0) {
    const told = waiting
    waiting = []
    // a folder can't be read
    const read = await Promise.allSettled(told.map(async (one) => one))
    const messages = read.flatMap((one) => (one.status === 'fulfilled' && one.value) || [])
    // a lost connection is shown by the stream of pictures, which ends too
    await fetch(at('messages'), { method: 'POST', body: JSON.stringify(messages) }).catch(() => {})
  }
  sending = false
}

/** Brings chosen files to the machine of the application; answers their paths there. */
export const upload = (files: Iterable<File>): Promise<string[]> =>
  Promise.all(
    Array.from(files, async (file) => {
      const answer = await fetch(at('files', `&name=${encodeURIComponent(file.name)}`), { method: 'PUT', body: file })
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
