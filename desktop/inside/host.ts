import { bindingName, receiverName, type HostMessage, type PageMessage, type PageParameters } from './parameters'
import { pack, unpack } from './values'

/** A page that stands still waits in a pause of the debugger; a tool that forbids pauses must not hang it for good. */
const LARGEST_NUMBER_OF_PAUSES = 100_000

type Answer = Extract<HostMessage, { id: number }>
type Notice = Exclude<HostMessage, Answer>

/** The bridge world's conversation with the host. */
export class Host {
  private readonly listeners: ((notice: Notice) => void)[] = []
  private readonly post: (text: string) => void
  private readonly waiting = new Map<number, (answer: Answer) => void>()
  private lastId = 0
  /** Set while the page stands still for an answer. */
  private awaited: number | undefined
  private held: HostMessage[] = []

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

  /**
   * Stands still until the host has answered. The host sees the pause, puts the answer into this world and lets the page
   * go on. No page dialog is used: a tool that closes dialogs by itself would take the answer away.
   */
  askNow(describe: (id: number) => PageMessage): unknown {
    const id = ++this.lastId
    let answer: Answer | undefined
    this.waiting.set(id, (received) => {
      answer = received
    })
    this.awaited = id
    this.tell(describe(id))
    for (let pauses = 0; !answer && pauses < LARGEST_NUMBER_OF_PAUSES; pauses++) {
      // oxlint-disable-next-line no-debugger
      debugger
    }
    this.awaited = undefined
    if (this.held.length > 0) setTimeout(() => this.deliverHeld())
    if (answer?.type !== 'answer') throw new Error('A synchronous request got no answer')
    return answer.value
  }

  private receive(message: HostMessage): void {
    // what arrives while the page stands still waits until its script has ended, as in the real shell
    if (this.awaited !== undefined && (!('id' in message) || message.id !== this.awaited)) this.held.push(message)
    else this.deliver(message)
  }

  private deliverHeld(): void {
    for (const message of this.held.splice(0)) this.deliver(message)
  }

  private deliver(message: HostMessage): void {
    if ('id' in message) {
      this.waiting.get(message.id)?.(message)
      this.waiting.delete(message.id)
    } else for (const listener of this.listeners) listener(message)
  }
}
