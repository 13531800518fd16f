/*
 * Feeds endCalmly texts that break off at awkward places and checks what would be shown.
 */
import { expect, test } from 'vitest'
import { endCalmly } from './unfinished'

// In the row with two formulas the ended $x$ stays and only the begun one goes.
test.each([
  ['**注意', '**注意**'],
  ['前 **', '前 '],
  ['**a** b', '**a** b'],
  ['用 `npm run', '用 `npm run`'],
  ['用 `', '用 '],
  ['设 $x^2 + ', '设 '],
  ['设 $x$ 与 \\(a', '设 $x$ 与 '],
  ['即 $3\\text{Fe} + 2\\text{O}_2 \\xrightarrow{\\text{点燃}} \\te', '即 '],
  ['即 $\\ce{2H2 + O2 ->[点', '即 '],
  ['价格 $5，比 x_1 高', '价格 $5，比 x_1 高'],
  ['如果 a <b 且', '如果 a <b 且'],
  ['换行<br', '换行'],
  ['看[说明](https://a.te', '看说明'],
  ['看 ![图](https://a.te', '看 '],
  ['结论[^1', '结论'],
  ['标题\n-', '标题'],
  ['列表：\n1.', '列表：'],
  ['表：\n| a | b |\n|--', '表：'],
])('%j shows %j', (text, shown) => expect(endCalmly(text)).toBe(shown))
