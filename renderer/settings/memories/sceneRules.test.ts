/*
 * Pins down the pure rules for memory lists: how a change alters the entries, which intent is
 * shown, how persona text is split and who wrote an entry.
 */
import { expect, test } from 'vitest'
import { changeEntries, type SceneChange, shownIntent, splitPersona, writerOf } from './sceneRules'

/**
 * The two fixtures differ in key and type: only the key of `own` carries the mark of a user's
 * entry.
 */
const tone = { key: 'tone', value: '简洁', type: 'common' }
const own = { key: 'task_memory_from_user_1', value: '三百字', type: 'extend' }

// Runs each change on the list of `tone` and `own` with 7 as the time, which makes the new key
// predictable. The rows fix that an added entry comes first with its spaces kept, that an edit
// turns the type to 'common', and that an edit based on an outdated value gives undefined.
test.each<[SceneChange, unknown]>([
  [{ kind: 'add', value: ' 新 ' }, [{ key: 'task_memory_from_user_7', value: ' 新 ', type: 'extend' }, tone, own]],
  [{ kind: 'edit', entry: own, value: '两百字' }, [tone, { ...own, value: '两百字', type: 'common' }]],
  [{ kind: 'edit', entry: { ...own, value: '旧' }, value: '两百字' }, undefined],
  [{ kind: 'delete', entries: [own] }, [tone]],
  [{ kind: 'delete', entries: [own, tone] }, []],
])('%j', (change, expected) => expect(changeEntries([tone, own], change, 7)).toEqual(expected))

test('the chosen intent is shown, with or without entries; one that is gone only while something is written for it', () => {
  const intent = (id: string, entries = [tone]) => ({ id, sceneId: '', intent: '', name: '', entries })
  const all = [intent('a'), intent('b'), intent('c', [])]
  // Builds a fresh object for the chosen intent, so a match can come only from the id.
  const shown = (chosen?: string, isWriting = false) => shownIntent(all, chosen ? intent(chosen) : undefined, isWriting)
  expect([shown('b'), shown('c'), shown(), shown('gone')]).toEqual([all[1], all[2], all[0], all[0]])
  expect(shown('gone', true)).toEqual(intent('gone', []))
})

test('a persona memory keeps the colons of its value', () =>
  expect(splitPersona('time:例如 18:05')).toEqual({ key: 'time', value: '例如 18:05' }))

test('what the user wrote is told from what the system noted', () =>
  expect([own, tone].map(({ key }) => writerOf(key))).toEqual(['用户', '系统']))
