import { expect, test } from 'vitest'
import { insertSelection, toolbarWidth } from './skillRules'

const skills = (...names: string[]) => names.map((name, id) => ({ id, uid: 1, name, icon: '' }))
const long = '一二三四五六七八'

test.each([
  [skills(long, long, long), 250],
  [skills(long, long, long, long), 430],
  [skills(long, long, long, '一二三四五六七', long), 400],
])('the toolbar of %j is %i wide', (list, width) => expect(toolbarWidth(list, 400)).toBe(width))

test('the selected text takes the place of a range, unless the prompt would grow too long', () => {
  expect(insertSelection('总结这里', 2, 4)).toBe('总结{selection}')
  expect(insertSelection('字'.repeat(90), 0, 0)).toBeUndefined()
})
