/*
 * Tests how `TypedTexts` hands texts from page to page and what a later start finds in the file.
 * Page ids are plain numbers, and a restart is played by making a second instance on the same
 * file. Before each test page 1 holds one text in the room `chat`.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { TypedTexts } from './TypedTexts'

let folder: string
let texts: TypedTexts
const start = (): TypedTexts => new TypedTexts(join(folder, 'texts.json'))
const typed = (room: string, text: string) => ({ room, place: 'me/', text })
/**
 * The change keeps `head` characters of the former text and puts `middle` after them: 务 with a
 * head of 1 turns 任 into 任务.
 */
const written = (middle: string, head = 0) => ({ place: 'me/', change: [{ head, tail: 0, middle }] })

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'typed-'))
  texts = start()
  texts.take(1)
  texts.keep(1, 'chat', [written('问题')])
})
afterEach(async () => {
  // A save may still be writing into the folder, which must not be removed under it.
  await texts.whenSaved()
  rmSync(folder, { recursive: true })
})

test('a text is with one page at a time, whatever its former page still sends', () => {
  expect(texts.take(2)).toEqual([])
  expect(texts.take(1)).toEqual([typed('chat', '问题')])
  texts.release(1)
  expect(texts.take(2)).toEqual([typed('chat', '问题')])
  // Page 1 has released its texts, so this late message is dropped, and its next `take` finds
  // nothing while page 2 holds the text.
  texts.keep(1, 'chat', [written('问题')])
  expect(texts.take(1)).toEqual([])
})

test('the next start has the newest texts of every room, also of those that nobody has shown', async () => {
  texts.keep(1, 'work', [written('任')])
  texts.keep(1, 'work', [written('务', 1)])
  await texts.whenSaved()
  texts = start()
  texts.take(7)
  texts.keep(7, 'chat', [written('改过')])
  await Promise.resolve() // the first save is running
  // The running save has already collected its texts with 改过 in them. This change must therefore
  // queue a second save, or the emptied room would come back at the next start.
  texts.keep(7, 'chat', [])
  await texts.whenSaved()
  expect(start().take(1)).toEqual([typed('work', '任务')])
})

test('a damaged entry costs itself alone', () => {
  const stored = { texts: [null, { ...typed('work', '任务'), place: 7 }, typed('chat', '问题')] }
  writeFileSync(join(folder, 'other.json'), JSON.stringify(stored))
  expect(new TypedTexts(join(folder, 'other.json')).take(1)).toEqual([typed('chat', '问题')])
})

test('what was deleted is gone, though its page goes on telling of it until it is loaded again', async () => {
  texts.keep(1, 'work', [written('任务')])
  texts.forget(({ room }) => room === 'chat')
  texts.keep(1, 'chat', [written('还在', 2)])
  await texts.whenSaved()
  expect(start().take(1)).toEqual([typed('work', '任务')])
  // Taking anew clears the list of what was forgotten, so the next text in `chat` counts again.
  texts.take(1)
  texts.keep(1, 'chat', [written('新的')])
  texts.release(1)
  texts.forget(({ room }) => room === 'work')
  expect(texts.take(2)).toEqual([typed('chat', '新的')])
})
