/**
 * One end of the line between a page's own world and the bridge script's world. Both see the same private EventTarget;
 * its events are synchronous, so that a bridge function answers at once. The browser clones an event's details from world
 * to world, and makes them null when they hold a function or a promise: those travel as numbers.
 */
type AnyFunction = (...values: unknown[]) => unknown
type End = 'page' | 'bridge'
type Outcome = { ok: true; value: unknown } | { ok: false; error: string }
type Marked =
  | { lineType: 'function' | 'promise'; id: number }
  | { lineType: 'error'; message: string }
  // the mark keeps a page from passing its own look-alikes
  | { lineType: 'object'; value: Record<string, unknown> }

// taken now, since the page may replace them later
const { CustomEvent, Promise, Object, Error, Map, WeakMap, WeakRef, FinalizationRegistry, Array } = globalThis

export class Line {
  private lastId = 0
  private readonly functions = new Map<number, AnyFunction>()
  private readonly functionIds = new WeakMap<AnyFunction, number>()
  private readonly foreignFunctions = new Map<number, WeakRef<AnyFunction>>()
  /** Lets the other world forget its functions that nobody here can call any more. */
  private readonly dropped = new FinalizationRegistry<number>((id) => {
    // it may have been handed over anew in the meantime
    if (this.foreignFunctions.get(id)?.deref()) return
    this.foreignFunctions.delete(id)
    this.tell('forget', id)
  })
  private readonly promises = new Map<number, (outcome: Outcome) => void>()
  private outcome: Outcome | undefined

  constructor(
    private readonly port: EventTarget,
    private readonly here: End,
    private readonly there: End,
  ) {
    this.on('call', (call: { id: number; values: unknown[] } | null) => {
      // null: an argument could not be cloned; without an answer the caller throws
      if (call) this.tell('answer', this.run(call.id, call.values))
    })
    this.on('answer', (outcome: Outcome) => {
      this.outcome = outcome
    })
    this.on('settle', ({ id, outcome }: { id: number; outcome: Outcome }) => {
      this.promises.get(id)?.(outcome)
      this.promises.delete(id)
    })
    this.on('forget', (id: number) => {
      const forgotten = this.functions.get(id)
      if (!forgotten) return
      this.functions.delete(id)
      this.functionIds.delete(forgotten)
    })
  }

  on<Details>(name: string, listener: (details: Details) => void): void {
    this.port.addEventListener(`${this.here}:${name}`, (event) => listener((event as CustomEvent<Details>).detail))
  }

  tell(name: string, detail: unknown): void {
    this.port.dispatchEvent(new CustomEvent(`${this.there}:${name}`, { detail }))
  }

  encode(value: unknown): unknown {
    if (typeof value === 'function') return { lineType: 'function', id: this.idOf(value as AnyFunction) }
    if (typeof value === 'symbol') throw new Error('An object could not be cloned.')
    if (value === null || typeof value !== 'object') return value
    if (typeof (value as PromiseLike<unknown>).then === 'function') return this.encodePromise(value as Promise<unknown>)
    if (Array.isArray(value)) return value.map((entry) => this.encode(entry))
    const tag = Object.prototype.toString.call(value)
    if (tag === '[object Error]') return { lineType: 'error', message: messageOf(value) }
    // dates, maps, files, typed arrays: the event clones them
    if (tag !== '[object Object]') return value
    const object = Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, this.encode(entry)]))
    return 'lineType' in object ? { lineType: 'object', value: object } : object
  }

  decode(value: unknown, freeze = false): unknown {
    if (value === null || typeof value !== 'object') return value
    if (Array.isArray(value)) {
      const list = value.map((entry) => this.decode(entry, freeze))
      return freeze ? Object.freeze(list) : list
    }
    if (Object.prototype.toString.call(value) !== '[object Object]') return value
    return 'lineType' in value ? this.decodeMarked(value as Marked, freeze) : this.decodeObject(value, freeze)
  }

  private decodeObject(value: object, freeze: boolean): object {
    const object = Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, this.decode(entry, freeze)]))
    return freeze ? Object.freeze(object) : object
  }

  private decodeMarked(marked: Marked, freeze: boolean): unknown {
    switch (marked.lineType) {
      case 'function':
        return this.foreignFunction(marked.id)
      case 'promise':
        return new Promise((resolve, reject) =>
          this.promises.set(marked.id, (outcome) =>
            outcome.ok ? resolve(this.decode(outcome.value)) : reject(new Error(outcome.error)),
          ),
        )
      case 'error':
        return new Error(marked.message)
      case 'object':
        return this.decodeObject(marked.value, freeze)
    }
  }

  private idOf(value: AnyFunction): number {
    const known = this.functionIds.get(value)
    if (known) return known
    const id = ++this.lastId
    this.functionIds.set(value, id)
    this.functions.set(id, value)
    return id
  }

  private encodePromise(promise: Promise<unknown>): Marked {
    const id = ++this.lastId
    promise.then(
      (value) => this.tell('settle', { id, outcome: this.outcomeOf(() => value) }),
      (error: unknown) => this.tell('settle', { id, outcome: { ok: false, error: messageOf(error) } }),
    )
    return { lineType: 'promise', id }
  }

  /** The same function of the other world is always the same function here, so that listeners can be removed. */
  private foreignFunction(id: number): AnyFunction {
    const known = this.foreignFunctions.get(id)?.deref()
    if (known) return known
    const call = (...values: unknown[]): unknown => {
      const encoded = values.map((value) => this.encode(value))
      this.outcome = undefined
      this.tell('call', { id, values: encoded })
      const outcome = this.outcome as Outcome | undefined
      this.outcome = undefined
      if (!outcome) throw new Error('An object could not be cloned.')
      if (outcome.ok) return this.decode(outcome.value)
      throw new Error(outcome.error)
    }
    this.foreignFunctions.set(id, new WeakRef(call))
    this.dropped.register(call, id)
    return call
  }

  private run(id: number, values: unknown[]): Outcome {
    return this.outcomeOf(() => this.functions.get(id)?.(...values.map((value) => this.decode(value))))
  }

  private outcomeOf(work: () => unknown): Outcome {
    try {
      return { ok: true, value: this.encode(work()) }
    } catch (error) {
      return { ok: false, error: messageOf(error) }
    }
  }
}

const messageOf = (error: unknown): string =>
  error !== null && typeof error === 'object' && 'message' in error ? String(error.message) : String(error)
