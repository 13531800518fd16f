/*
 * Checks `Line` by encoding values at one end and decoding them at the other, then calling what
 * came out. Both ends share one port within one world, so event details pass by reference and the
 * browser's cloning between worlds isn't covered. The tests follow functions through their life:
 * called, recognised when handed over again, and let go.
 */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { Line } from './line'

/** Two ends of one line, as the bridge world and the page's world have them. */
function connect(): { bridge: Line; page: Line } {
  const port = new EventTarget()
  // The names are crossed, since each end listens under its first name and sends under its second.
  return { bridge: new Line(port, 'bridge', 'page'), page: new Line(port, 'page', 'bridge') }
}

test('the page calls functions of the bridge, which answer at once, later, or with an error', async () => {
  const { bridge, page } = connect()
  const offered = {
    add: (one: number, other: number) => one + other,
    later: async (value: string) => ({ value }),
    refuse: () => {
      throw new TypeError('not you')
    },
  }
  const received = page.decode(bridge.encode(offered), true) as typeof offered
  // `add` has id 1: the page sends a call with [1, 2], and the bridge's answer of 3 is there
  // before the dispatch returns.
  expect(received.add(1, 2)).toBe(3)
  expect(await received.later('x')).toEqual({ value: 'x' })
  // Only the message crosses: the TypeError arrives as a plain Error.
  expect(() => received.refuse()).toThrow('not you')
  expect(Object.isFrozen(received)).toBe(true)
})

test('a callback is the same function each time, so that it can be taken back', () => {
  const { bridge, page } = connect()
  const listeners = new Set<(text: string) => void>()
  const offered = {
    listen: (listener: (text: string) => void) => void listeners.add(listener),
    forget: (listener: (text: string) => void) => void listeners.delete(listener),
  }
  const received = page.decode(bridge.encode(offered)) as typeof offered
  const heard = vi.fn()
  received.listen(heard)
  for (const listener of listeners) listener('news')
  expect(heard).toHaveBeenCalledExactlyOnceWith('news')
  // `heard` still has its id from `listen`, so the bridge decodes it to the very function in the
  // set.
  received.forget(heard)
  expect(listeners.size).toBe(0)
})

test('a callback is let go with its last listener', async () => {
  setFlagsFromString('--expose-gc')
  // The flag affects only contexts created after it, hence a new one to fetch `gc` from.
  const collectGarbage = runInNewContext('gc') as () => void
  const { bridge, page } = connect()
  const listeners = new Set<() => void>()
  const received = page.decode(bridge.encode({ listen: (listener: () => void) => void listeners.add(listener) })) as {
    listen: (listener: () => void) => void
  }
  // A function of its own, so that no variable of the test keeps the listener alive.
  const held = (() => {
    const listener = (): void => {}
    received.listen(listener)
    return new WeakRef(listener)
  })()
  const isHeld = async (): Promise<boolean> => {
    // A WeakRef's target stays alive until the current job ends, and the registry's callbacks need
    // a turn too.
    await new Promise((resolve) => setTimeout(resolve))
    collectGarbage()
    return held.deref() !== undefined
  }
  // The first round would let a wrongly dropped callback be forgotten, which the second would then
  // notice.
  await isHeld()
  expect(await isHeld()).toBe(true)
  listeners.clear()
  // Takes several rounds: the bridge's function is collected, `forget` is told, and only then does
  // the page release the listener.
  await expect.poll(isHeld).toBe(false)
})

test("an object of a page can't pass for a function of the line", () => {
  const { bridge, page } = connect()
  const received = page.decode(bridge.encode((value: unknown) => typeof value)) as (value: unknown) => string
  expect(received({ lineType: 'function', id: 1 })).toBe('object')
})
