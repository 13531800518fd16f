import { encode } from 'js-base64'
import { expect, test } from 'vitest'
import { createLegacyAnswer, type LegacyAnswer, readLegacyFrame } from './readLegacyFrame'

const read = (...frames: string[]): LegacyAnswer => frames.reduce(readLegacyFrame, createLegacyAnswer())
const fence = (name: string, content: object): string => encode(`\`\`\`${name}\n${JSON.stringify(content)}\n\`\`\``)
const tool = (name: string, call: number) =>
  fence('allTool', { call, plugins: { text: [{ name, deskToolName: `工具${name}` }] } })

test.each<[string, string[], Partial<LegacyAnswer>]>([
  ['pieces', [encode('# 黄'), encode('山\n')], { text: '# 黄山\n', end: null }],
  ['an id', [encode('好'), '<end>', 'sid-7<sid>'], { text: '好', end: { kind: 'answered', sid: 'sid-7' } }],
  ['a picture in the text', [fence('multi_image_url', {})], { text: '```multi_image_url\n{}\n```', media: null }],
  ['a video', [fence('multi_video', { a: 1 })], { text: '', media: { type: 'multi_video', data: { a: 1 } } }],
  ['a video after text', [encode('看'), fence('multi_video', {})], { media: null }],
  [
    'a refusal in pieces',
    [encode('好'), '[error]', '{"key":200', '02,"descr":"次数已用完"}', '<end>', 'late'],
    { text: '好', end: { kind: 'refused', key: 20002, message: '次数已用完' } },
  ],
  [
    'a demand for a captcha',
    ['[geeError]', '{"descr":"请验证"}', '<end>'],
    { end: { kind: 'refused', key: NaN, message: '请验证' } },
  ],
  ['a broken refusal', ['[error]', 'oops', '<end>'], { end: { kind: 'refused', key: NaN, message: '' } }],
  ['a forbidden conversation', ['<kx>', encode('好')], { isForbidden: true, text: '好' }],
  ['a failed plugin run', ['{"key":42009,"descr":"log-1"}'], { logId: 'log-1' }],
  [
    'a spoken answer',
    [
      fence('multi_audio_instruction', { content: '你好' }),
      encode(`\`\`\`multi_audio_stream\n-_8\n\`\`\``),
      '<end>',
      's<sid>',
    ],
    { text: '你好', audio: '\xfb\xff', end: { kind: 'answered', sid: 's' } },
  ],
])('%s', (_what, frames, expected) => expect(read(...frames)).toMatchObject(expected))

test('calls of the same tool stand together, and an unreadable one loses none', () => {
  const { tools } = read(tool('a', 1), tool('b', 2), encode('```allTool\n{'), tool('a', 3))
  expect(tools.map(({ name, deskToolName, tools: calls }) => [name, deskToolName, calls.length])).toEqual([
    ['a', '工具a', 2],
    ['b', '工具b', 1],
  ])
})
