import { bindingName, receiverName, type HostMessage, type PageMessage, type PageParameters } from './parameters'
import { pack, unpack } from './values'

/** In milliseconds. A page whose view is closed meanwhile gets no answer, and may share its process with others. */
const LONGEST_STANDSTILL = 30_000

type Answer = Extract<HostMessage, { id: number }>
type Notice = Exclude<HostMessage, Answer>

/** See `standstill.ts`. */
declare const lookForAnswer: (question: { id: number; answer?: string }) => string | undefined

/** The bridge world's conversation with the host. */
export class Host {
  private readonly listeners: ((notice: Notice) => void)[] = []
  private readonly post: (text: string) => void
  private readonly waiting = new Map<number, (answer: Answer) => void>()
  private lastId = 0

  constructor({ secret }: PageParameters) {
    const world = globalThis as unknown as Record<string, unknown>
    this.post = world[bindingName(secret)] as (text: string) => void
    delete world[bindingName(secret)]
    Object.defineProperty(globalThis, receiverName(secret), {
      value: (text: string) => this.receive(unpack(text) as HostMessage),
    })
  }

  /** Hears what the host tells without having been asked. */
  on<Type extends Notice['type']>(type: Type, listener: (notice: Extract<Notice, { type: Type }>) => void): void {
    this.listeners.push((notice) => {
      if (notice.type === type) listener(notice as Extract<Notice, { type: Type }>)
    })
  }

  tell(message: PageMessage): void {
    this.post(pack({ ...message, url: location.href, isMainFrame: window === window.top }))
  }

  ask(describe: (id: number) => PageMessage): Promise<Answer> {
    const id = ++this.lastId
    this.tell(describe(id))
    return new Promise((resolve) => this.waiting.set(id, resolve))
  }

  /** Stands still until the host has answered. What else it tells meanwhile arrives after, as in the real shell. */
  askNow(describe: (id: number) => PageMessage): unknown {
    const question = { id: ++this.lastId }
    this.tell(describe(question.id))
    const end = performance.now() + LONGEST_STANDSTILL
    let text: string | undefined
    while (text === undefined && performance.now() < end) text = lookForAnswer(question)
    if (text === undefined) throw new Error('A synchronous request got no answer')
    return unpack(text)
  }

  private receive(message: HostMessage): void {
    if ('id' in message) {
      this.waiting.get(message.id)?.(message)
      this.waiting.delete(message.id)
    } else for (const listener of this.listeners) listener(message)
  }
}
