/*
 * Checks the limits of the toolbar's width and of the prompt's length.
 */
import { expect, test } from 'vitest'
import { hasRoomForSelection, toolbarWidth } from './skillRules'

const skills = (...names: string[]) => names.map((name, id) => ({ id, uid: 1, name, icon: '' }))
const long = '一二三四五六七八'

test.each([
  [skills(long, long, long), 250],
  [skills(long, long, long, long), 430],
  [skills(long, long, long, '一二三四五六七', long), 400],
])('the toolbar of %j is %i wide', (list, width) => expect(toolbarWidth(list, 400)).toBe(width))

// The mark has 11 characters: 90 + 11 = 101 is over the limit of 100, while replacing one selected
// character gives exactly 100.
test('a prompt takes the mark for the selected text as long as it doesn’t grow too long', () => {
  const prompt = '字'.repeat(90)
  expect([hasRoomForSelection(prompt, 0, 0), hasRoomForSelection(prompt, 0, 1)]).toEqual([false, true])
})
