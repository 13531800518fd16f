import { EventEmitter } from 'node:events'
import { warnOfSilence } from './silentEvents'

/** What listeners get first. */
export class ShellEvent {
  defaultPrevented = false

  preventDefault(): void {
    this.defaultPrevented = true
  }
}

export const shellEvent = <Details extends object>(details?: Details): ShellEvent & Details =>
  Object.assign(new ShellEvent(), details)

/** Names that JavaScript itself or its tools look for on any object. */
const ASKED_OF_ANY_OBJECT = new Set(['__esModule', 'default', 'then', 'toJSON', 'domain'])

export const missing = (owner: string, member: string): Error =>
  new Error(`The stand-in for the desktop shell has no ${owner}.${member} yet: desktop/README.md says how to add it.`)

export const throwLater = (error: unknown): void =>
  void setImmediate(() => {
    throw error
  })

/** The names of an object's class and those above it. The bundler may have put a line before them. */
function classesOf(object: object): string[] {
  const names: string[] = []
  for (let level = object.constructor; level.name; level = Object.getPrototypeOf(level) as typeof level)
    names.push(level.name.replace(/^_/, ''))
  return names
}

/**
 * Base of the objects that the host gets. Reading a member that the stand-in lacks throws, so that a gap shows where it
 * is, not as a strange effect later.
 */
export class ShellObject extends EventEmitter {
  constructor() {
    super()
    this.setMaxListeners(0)
  }

  /** As from the real shell: a listener's error reaches the host's last handler, not the one who tells the event. */
  override emit(event: string | symbol, ...values: unknown[]): boolean {
    try {
      return super.emit(event, ...values)
    } catch (error) {
      throwLater(error)
      return true
    }
  }

  override on(event: string | symbol, listener: (...values: never[]) => void): this {
    warnOfSilence(classesOf(this), event)
    return super.on(event, listener as () => void)
  }
}

// A lookup comes here only when neither the object nor its class has the member.
Object.setPrototypeOf(
  ShellObject.prototype,
  new Proxy(EventEmitter.prototype, {
    getPrototypeOf: () => EventEmitter.prototype,
    get(target, name, object: object) {
      if (typeof name === 'string' && !(name in target) && !ASKED_OF_ANY_OBJECT.has(name))
        throw missing(classesOf(object)[0] ?? 'object', name)
      return Reflect.get(target, name, object) as unknown
    },
  }),
)

/** As in the real shell, a destroyed object refuses every call but the question whether it is destroyed. */
export function refuseCalls(destroyed: ShellObject): void {
  const value = (): never => {
    throw new TypeError('Object has been destroyed')
  }
  for (let level: object = destroyed; level !== ShellObject.prototype; level = Object.getPrototypeOf(level) as object)
    for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(level)))
      if (typeof member.value === 'function' && name !== 'isDestroyed' && name !== 'constructor')
        Object.defineProperty(destroyed, name, { value })
}

/** The same for a module: an object of functions. */
export const guarded = <Module extends object>(name: string, module: Module): Module =>
  new Proxy(module, {
    get(target, member, self) {
      if (typeof member === 'string' && !(member in target) && !ASKED_OF_ANY_OBJECT.has(member))
        throw missing(name, member)
      return Reflect.get(target, member, self) as unknown
    },
  })
