/*
 * Table tests for both exports of taskPrompts: the prompt built for a locale, kind and topic, and
 * the check whether the values that a kind requires are there.
 */
import { expect, test } from 'vitest'
import { buildTaskPrompt, checkTaskValues } from './taskPrompts'

/**
 * An empty array counts as present, so valueFour still brings 构图上有 into the expected prompt, with
 * nothing after it.
 */
const picture = {
  valueOne: '水彩',
  valueTwo: '海边',
  valueThree: ['明亮', '温暖'],
  valueFour: [],
  valueFive: '不要文字',
}

// A topic typed as {valueOne} must come through as it is, and a kind named like a member of
// Object.prototype must find no template.
test.each([
  ['zh', '', '猫', {}, '猫'],
  ['zh', 'image_generation', '猫', {}, '画一张“猫 ”的图片给我'],
  ['zh', 'image_generation', '', {}, '画一张“”的图片给我'],
  [
    'zh',
    'image_generation',
    '猫',
    picture,
    '画一张“猫 风格为水彩 场景在海边 画面要求明亮、温暖 构图上有 不要文字”的图片给我',
  ],
  ['en', 'image_generation', 'cat', {}, 'Draw me an image of "cat", '],
  [
    'en',
    'image_generation',
    'cat',
    { valueOne: 'a forest', valueTwo: 'sketch' },
    'Draw me an image of "cat",  with a forest background and sketch style.',
  ],
  [
    'zh',
    'content_writing',
    '{valueOne}',
    { valueOne: ['诗', '歌'], valueTwo: '轻松' },
    '帮我写诗,歌，主题是{valueOne}，语气轻松',
  ],
  ['zh', 'general_write', '猫', {}, '猫'],
  ['en', 'general_write', 'cat', {}, undefined],
  ['zh', 'help_read', '猫', {}, undefined],
  ['zh', 'constructor', '猫', {}, undefined],
] as const)('%s %s "%s"', (locale, kind, topic, values, expected) =>
  expect(buildTaskPrompt(topic, structuredClone(values) as object, kind, locale)).toBe(expected),
)

// An empty string is as good as missing; kinds without a list of required values may go at once.
test.each([
  ['travel_guide', { valueOne: '3 天', valueTwo: '2 人', valueThree: '', valueFour: '自然' }, false],
  ['travel_guide', { valueOne: '3 天', valueTwo: '2 人', valueThree: '5000', valueFour: '自然' }, true],
  ['code_generation', {}, false],
  ['image_generation', {}, true],
  ['', {}, true],
  ['constructor', {}, true],
])('%s with %o may be sent: %s', (kind, values, expected) => expect(checkTaskValues(values, kind)).toBe(expected))
