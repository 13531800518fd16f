/*
 * Covers skill links in both directions, the way skills are taken out of a text, and the refusals
 * before a send. Links that cannot be read must come back as unchanged text.
 */
import { expect, test } from 'vitest'
import { buildSkillLink, parseSkillLinks, splitTextAndSkills, validateSkillSelections } from './skills'

const plain = { title: 'A (b)', key: 'k', type: 0, id: 'k' }

// An extra such as `selectionType` brings in the escaped form marked `v=2`; without extras the
// title is written as it is.
test.each([
  ['[A%20%28b%29](skill://k?type=0&id=k&v=2&selectionType=skill)', { ...plain, selectionType: 'skill' }],
  ['[A (b)](skill://k?type=0&id=k)', plain],
])('%s is written and read', (link, skill) => {
  expect(buildSkillLink(skill)).toBe(link)
  expect(parseSkillLinks(link)).toEqual([{ type: 'skill', skill }])
})

// The first has an incomplete escape, the second a space in its key, the third another scheme.
test.each(['[%E0%A4%A](skill://k?type=0&id=k&v=2)', '[x](skill://a b?type=0&id=k)', '[x](https://a.test)'])(
  '%s stays text',
  (text) => expect(parseSkillLinks(text)).toEqual([{ type: 'text', text }]),
)

test('skills given beside a text win over those in it', () => {
  const text = 'see [x](skill://a?type=1&id=a) now'
  expect(splitTextAndSkills(text)).toEqual({ text: 'see  now', skills: [{ name: 'a', displayname: 'x' }] })
  // Both names are "b" once trimmed, and the first entry wins, so the later display name is lost.
  expect(splitTextAndSkills(text, [{ name: ' b ' }, { name: 'b', displayname: 'B' }]).skills).toEqual([{ name: 'b' }])
})

const many = (count: number, name = (index: number): string => `s${index}`) =>
  Array.from({ length: count }, (_, index) => ({ name: name(index) }))
// The sign takes three bytes in UTF-8: 86 of them make 258 and are refused, 85 make 255 and pass.
test.each([
  ['', ' ', []],
  ['每轮最多传入 64 项技能或连接器', 'q', many(65, () => 'a')],
  ['每轮最多选择 16 个技能或连接器', 'q', many(17)],
  ['', 'q', many(16)],
  ['技能或连接器名称不能为空', 'q', [{ name: ' ' }]],
  ['技能或连接器类型无效', 'q', [{ name: 'a', type: 'tool' }]],
  ['技能展示名称不能超过 256 字节', 'q', [{ name: 'a', displayname: '技'.repeat(86) }]],
  ['', 'q', [{ name: 'a', displayname: '技'.repeat(85), type: ' mcp ' }]],
])('refusal "%s"', (refusal, text, skills) =>
  expect(validateSkillSelections({ text, skills })).toBe(text.trim() ? refusal : '请补充问题正文'),
)
