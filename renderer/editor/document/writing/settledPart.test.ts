/*
 * Checks how much of a growing Markdown text settledPart calls settled. Each row holds the reason,
 * a text and the beginning expected with a limit of 30 characters; an empty one means nothing is
 * settled yet.
 */
import { expect, test } from 'vitest'
import { settledPart } from './settledPart'

test.each([
  ['a paragraph may still grow', '一\n\n二', '一\n\n'],
  ['a list goes on after a blank line', '- 一\n\n- 二\n\n1', ''],
  ['a mark may become an item', '一\n\n-', ''],
  ['nothing ends inside of code', '一\n\n```\n二\n\n三\n\n四', ''],
  ['code that begins behind the mark of an item', '- ```\n一\n\n二\n  ```\n\n三', '- ```\n一\n\n二\n  ```\n\n'],
  ['behind code', '```\n一\n\n二\n```\n\n三', '```\n一\n\n二\n```\n\n'],
  ['the last heading within the limit', `# 一\n\n二\n\n# 三\n\n${'四'.repeat(40)}\n\n五`, '# 一\n\n二\n\n# 三\n\n'],
])('%s', (_why, text, settled) => {
  expect(text.slice(0, settledPart(text, 30))).toBe(settled)
})
