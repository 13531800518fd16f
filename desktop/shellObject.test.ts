/*
 * Tests through a small subclass what `ShellObject` adds to an emitter: errors of listeners thrown
 * later, calls refused after destruction, and errors that name a missing member.
 */
import { EventEmitter } from 'node:events'
import { expect, test } from 'vitest'
import { guarded, refuseCalls, ShellObject } from './shellObject'

class Lamp extends ShellObject {
  lit = false
  colour: string | undefined
  light(): void {
    this.lit = true
    this.emit('lit')
  }
}

test("a listener's error doesn't reach who tells the event, but the host's last handler", async () => {
  const lamp = new Lamp()
  lamp.on('lit', () => {
    throw new Error('too bright')
  })
  // The test runner has handlers of its own, which would count the expected error as a failure.
  // They are set aside here and put back at the end.
  const former = process.listeners('uncaughtException')
  process.removeAllListeners('uncaughtException')
  const uncaught = new Promise((resolve) => process.once('uncaughtException', resolve))
  lamp.light()
  expect(await uncaught).toEqual(new Error('too bright'))
  for (const listener of former) process.on('uncaughtException', listener)
})

test('a destroyed object refuses calls, and still says that it is destroyed', () => {
  // `isDestroyed` lies on the object itself here, where `refuseCalls` looks as well, but it spares
  // that name.
  const lamp = Object.assign(new Lamp(), { isDestroyed: () => true })
  refuseCalls(lamp)
  expect(() => lamp.light()).toThrow(new TypeError('Object has been destroyed'))
  expect(lamp.isDestroyed()).toBe(true)
})

test('a missing member is named when it is read, and all else works as on any emitter', async () => {
  const lamp = new Lamp()
  let heard = 0
  lamp.on('lit', () => heard++)
  lamp.light()
  expect({ heard, lit: lamp.lit, colour: lamp.colour, emitter: lamp instanceof EventEmitter }).toEqual({
    heard: 1,
    lit: true,
    colour: undefined,
    emitter: true,
  })
  // Awaiting reads `then`, which must give undefined rather than throw.
  expect(await Promise.resolve(lamp)).toBe(lamp)
  expect(() => (lamp as unknown as { dim(): void }).dim()).toThrow(/no Lamp\.dim yet/)
  expect(() => (guarded('clipboard', {}) as { readFindText(): void }).readFindText()).toThrow(/clipboard\.readFindText/)
})
