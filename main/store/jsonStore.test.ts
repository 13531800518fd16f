/*
 * Runs the store against real files in a temporary folder that is made before each test and
 * removed after it. Where the file's content matters, a second store on the same path reads it,
 * since a store loads its file once and would answer from memory afterwards.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { JsonStore } from './jsonStore'

vi.spyOn(console, 'error').mockImplementation(() => {})

let folder: string
let file: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'))
  file = join(folder, 'store.json')
})
afterEach(() => rmSync(folder, { recursive: true }))

test('a file cut off at any byte is set aside, and the store goes on', () => {
  new JsonStore(file).set('name', '名')
  const whole = readFileSync(file)
  // The text ends with its closing brace, so every shorter piece is invalid JSON, the empty one
  // included. The name takes three bytes in UTF-8, so some cuts fall inside the character.
  for (let length = 0; length < whole.length; length++) {
    writeFileSync(file, whole.subarray(0, length))
    const store = new JsonStore(file)
    expect(store.get('name')).toBeUndefined()
    store.set('again', length)
    expect(new JsonStore(file).get('again')).toBe(length)
  }
  expect(readdirSync(folder).some((name) => name.includes('damaged'))).toBe(true)
})

test.each(['[1]', 'null', '"text"', '{"a":1}}'])('%s is no store', (text) => {
  writeFileSync(file, text)
  // "0" is the key under which the array and the text would show up if their entries were taken
  // for a store's.
  expect(new JsonStore(file).has('0')).toBe(false)
})

test('a value that no file can hold is refused', () => {
  const store = new JsonStore(file)
  store.set('a', 1)
  const heard = vi.fn()
  store.watch('a', heard)
  const circle: { self?: unknown } = {}
  circle.self = circle
  // The conversion to JSON throws before the change begins, so the old value stays and no listener
  // is called.
  expect(() => store.set('a', circle)).toThrow()
  expect([store.get('a'), heard.mock.calls]).toEqual([1, []])
})

test('what cannot be written holds for this run, is told, and is written when it can be', () => {
  const tell = vi.spyOn(JsonStore, 'onUnsaved')
  const place = join(folder, 'place')
  // With a file in the folder's place, reading fails in a way that counts as an empty store, while
  // writing fails for good.
  writeFileSync(place, 'a file where a folder should be')
  const store = new JsonStore(join(place, 'store.json'))
  store.set('a', 1)
  expect([store.get('a'), tell.mock.calls.length]).toEqual([1, 1])
  rmSync(place)
  // Each save writes the whole map, so this change takes the unsaved "a" to the file along with
  // "b".
  store.set('b', 2)
  expect(new JsonStore(join(place, 'store.json')).get('a')).toBe(1)
  expect(tell).toHaveBeenCalledOnce()
})

test.skipIf(process.platform === 'win32')('nobody else on the machine can read the store', () => {
  const inside = join(folder, 'new/deep/store.json')
  new JsonStore(inside).set('ssoSessionId', 'secret')
  // The mask drops the bits for the file type and keeps the permissions. Both new folders are
  // looked at, because each missing parent is made in a step of its own.
  const modes = ['new', 'new/deep', 'new/deep/store.json'].map((name) => statSync(join(folder, name)).mode & 0o777)
  expect(modes).toEqual([0o700, 0o700, 0o600])
})

test('keys are literal, values are copies, and a watch hears real changes only', () => {
  const store = new JsonStore(file)
  const heard = vi.fn()
  store.watch('a.b', heard)
  store.set('a.b', { list: [1] })
  store.set('a.b', { list: [1] })
  store.set('a', 'other')
  ;(store.get('a.b') as { list: number[] }).list.push(2)
  expect(store.get('a.b')).toEqual({ list: [1] })
  // "toString" would be found if keys were looked up on a plain object, which inherits it.
  expect([store.has('toString'), store.delete('a.b'), store.delete('a.b')]).toEqual([false, true, false])
  expect(heard.mock.calls).toEqual([
    [{ list: [1] }, undefined],
    [undefined, { list: [1] }],
  ])
})
