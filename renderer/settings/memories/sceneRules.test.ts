import { expect, test } from 'vitest'
import { changeEntries, type SceneChange, shownIntent, splitPersona, writerOf } from './sceneRules'

const tone = { key: 'tone', value: '简洁', type: 'common' }
const own = { key: 'task_memory_from_user_1', value: '三百字', type: 'extend' }

test.each<[SceneChange, unknown]>([
  [{ kind: 'add', value: ' 新 ' }, [{ key: 'task_memory_from_user_7', value: ' 新 ', type: 'extend' }, tone, own]],
  [{ kind: 'edit', entry: own, value: '两百字' }, [tone, { ...own, value: '两百字', type: 'common' }]],
  [{ kind: 'edit', entry: { ...own, value: '旧' }, value: '两百字' }, undefined],
  [{ kind: 'delete', entries: [own] }, [tone]],
  [{ kind: 'delete', entries: [own, tone] }, []],
])('%j', (change, expected) => expect(changeEntries([tone, own], change, 7)).toEqual(expected))

test('the chosen intent stays as long as it holds something', () => {
  const intent = (id: string, entries = [tone]) => ({ id, sceneId: '', intent: '', name: '', entries })
  const all = [intent('a'), intent('b'), intent('c', [])]
  expect(['b', 'c', undefined].map((chosen) => shownIntent(all, chosen)?.id)).toEqual(['b', 'a', 'a'])
})

test('a persona memory keeps the colons of its value', () =>
  expect(splitPersona('time:例如 18:05')).toEqual({ key: 'time', value: '例如 18:05' }))

test('what the user wrote is told from what the system noted', () =>
  expect([own, tone].map(({ key }) => writerOf(key))).toEqual(['用户', '系统']))
