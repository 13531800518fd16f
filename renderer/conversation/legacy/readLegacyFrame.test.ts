/*
 * Feeds whole streams of frames through the reader and compares the answer that comes out. Small
 * helpers build the frames as the service would send them: fenced blocks in Base64, marks and
 * tagged blocks as plain text. Most streams start from an empty answer, those of reports from one
 * created with `isReport`. Besides the single kinds of frame, the tests cut blocks short and stop
 * streams early, to hold the reader to its main promise: a broken block costs nothing but itself.
 */
import { encode } from 'js-base64'
import { expect, test, vi } from 'vitest'
import { getBase64DecodeStr } from '../answerBlocks'
import { createLegacyAnswer, type LegacyAnswer } from './legacyAnswer'
import { readLegacyFrame } from './readLegacyFrame'
import { goesOnAlone } from './reportFrame'

// Hoisted above the imports, so that `window` is already there when the imported modules are
// loaded.
vi.hoisted(() => vi.stubGlobal('window', {}))

/**
 * Each frame gets the answer that the one before it left, as in a live stream.
 */
const read = (...frames: string[]): LegacyAnswer => frames.reduce(readLegacyFrame, createLegacyAnswer())
const fence = (name: string, content: object): string => encode(`\`\`\`${name}\n${JSON.stringify(content)}\n\`\`\``)
/**
 * The group's name is read from the first entry of `plugins.text`; `call` only makes one call
 * differ from another.
 */
const tool = (name: string, call: number) =>
  fence('allTool', { call, plugins: { text: [{ name, deskToolName: `工具${name}` }] } })

const answered = { kind: 'answered', sid: 's' } as const
const GONE = '该智能体已下架，请换个智能体试试'

// Only the fields named in a row are compared. The refusal shows why pieces are joined before they
// are parsed: its key is split into "200" and "02" and has to come out as 20002, while "late"
// arrives after the end and changes nothing. In the spoken answer "-_8" is "+/8" in the usual
// alphabet, which is the two bytes fb and ff.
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
  ['a new wording', [encode('旧'), `<replace>${encode('新')}`, encode('的')], { text: '新的' }],
  ['a report that can be opened', ['{"id":5}<button>', 's<sid>'], { reportButton: { id: 5 }, end: answered }],
  ['a gone agent', ['[botwebclose]', encode('好')], { text: '', end: { kind: 'refused', key: 0, message: GONE } }],
  ['a plugin to authorise', ['[needAuthError]12', '{"descr":"d"}', '<end>'], { unauthorised: '12' }],
  ['thoughts', ['<thinking_content>想', '<thinking_content>一想'], { thinking: { text: '想一想', thinking_cost: 0 } }],
  ['memories', [encode('```memorySource\n住在杭州```')], { memory: { memorySource: '\n住在杭州' } }],
  ['how far it is', [encode('```taskCompletion\n0.456```')], { progress: 45, text: '' }],
  [
    'a choice for the user',
    [encode('选一个'), encode('<workflow_option>{"content":"c","option":["a"]}')],
    { workflowEvent: { type: 'option', content: 'c', option: ['a'], message: '选一个' } },
  ],
  [
    'broken blocks, which it does without',
    [
      encode('一'),
      ...['deep_status', 'searchSource', 'zdmSource'].map((name) => encode(`\`\`\`${name}\n{`)),
      '<deep_r7>{',
      encode('二'),
    ],
    { text: '一二', traces: [], periods: [], steps: null },
  ],
])('%s', (_what, frames, expected) => expect(read(...frames)).toMatchObject(expected))

test('calls of the same tool stand together, and an unreadable one loses none', () => {
  const { tools } = read(tool('a', 1), tool('b', 2), encode('```allTool\n{'), tool('a', 3))
  // Groups stand in the order of their first calls. The cut block between them gives no group, and
  // the last call still finds the group of "a", which then has two.
  expect(tools.map(({ name, deskToolName, tools: calls }) => [name, deskToolName, calls.length])).toEqual([
    ['a', '工具a', 2],
    ['b', '工具b', 1],
  ])
})

// A period lasts until a frame with the status "end". The third frame closes the thoughts, so the
// fourth opens period 2; having no status, it leaves that open for the fifth to close.
test('deep thinking comes in periods, each with its thoughts or its tools', () => {
  const step = (stage: string, data: object) => `<deep_r7>${JSON.stringify({ stage, data })}`
  const { periods, traceId } = read(
    step('thinking', { type: 't', status: 'start', content: '先' }),
    step('thinking', { status: 'ing', content: '查' }),
    step('thinking', { status: 'end', thinkElapsedTime: 3 }),
    step('plugin', { type: 'p', protocol: 'search-source', content: [{ data: [{ title: '天气' }] }] }),
    step('plugin', { protocol: 'long-context-trace', content: 'trace', status: 'end' }),
  )
  // The trace id belongs to the whole answer, not to the period whose frame brought it.
  expect(traceId).toBe('trace')
  expect(periods).toMatchObject([
    { seq: 1, category: 't', status: 2, detail: { reason: '先查', thinkElapsedTime: 3 } },
    { seq: 2, category: 'p', status: 2, detail: { traceSource: expect.stringContaining('天气') } },
  ])
})

// The frame of the limit has a code but no type, so the report keeps the type "text" and no
// refusal ends it. Its message is added to what was written, and "done" ends the answer as usual.
test('a deep report gathers its text, and its limit for the day is an answer, too', () => {
  const frames = [
    { type: 'text', data: '第一' },
    { type: 'text', data: '章' },
    { code: 20002, message: '，今天到此为止' },
    { type: 'done', sid: 's', data: {} },
  ]
  // Frames of a report are plain JSON, without Base64.
  const answer = frames
    .map((frame) => JSON.stringify(frame))
    .reduce(readLegacyFrame, createLegacyAnswer({ isReport: true }))
  expect(answer).toMatchObject({ text: '第一章，今天到此为止', end: answered })
  // The text stands in two places, in the answer and in the report's live content, and both have
  // to agree.
  expect(answer.report?.live.curAnsMainContent).toBe(answer.text)
})

// What counts is a frame of thinking, learning or content that has a type. A question back to the
// user leaves none of these, so that report still needs its reader.
test.each([
  ['asks back', { type: 'deep_report_confirm', data: { confirm: { content: '写给谁？' } } }, false],
  ['has an outline', { type: 'deep_report_outline', data: { outline: { thinking: '先', status: 1 } } }, true],
  ['was taken up again while it read', { type: 'deep_report_learning', data: { learning: {} } }, true],
])('a report that %s may be left: %s', (_how, frame, expected) => {
  const answer = readLegacyFrame(createLegacyAnswer({ isReport: true }), JSON.stringify(frame))
  expect(goesOnAlone(answer)).toBe(expected)
})

test('whatever block breaks, wherever the stream is cut: the text that came stays', () => {
  // Broken blocks are reported by warnings, and the many cuts below would flood the output with
  // them.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Well-formed JSON, but not the shape that the blocks expect: a reader must cope with strange
  // content as well as with cut text.
  const block = (name: string) => encode(`\`\`\`${name}\n{"a":[1,{"b":2}]}\n\`\`\``)
  const named = [
    'allTool',
    'searchSource',
    'zdmSource',
    'deep_status',
    'memorySource',
    'taskCompletion',
    'temporary_jump',
  ]
  const tagged = [
    '<deep_r7>{"stage":"plugin","data":{"protocol":"all-tool","content":"{"}}',
    '<workflow_direct>{"content":1}',
  ]
  const blocks = [...named.map(block), ...tagged]
  const frames = [encode('一'), ...blocks, encode('二'), '<end>', 's<sid>']
  // The outer loop stops the stream after each frame in turn; the inner one sends the whole stream
  // with one block cut.
  for (const [index, frame] of frames.entries()) {
    expect(read(...frames.slice(0, index + 1)).text).toMatch(/^一二?$/)
    // Leaves out the first piece of text and the last three frames: the second piece, "<end>" and
    // the id. With nine blocks there are 13 frames, and the blocks are those at 1 to 9.
    const isBlock = index > 0 && index < frames.length - 3
    if (!isBlock) continue
    const whole = getBase64DecodeStr(frame)
    // The longest marks, such as "<workflow_direct>", have 17 characters. Cuts from 20 on leave
    // every mark whole, so the block is still known as one; a shorter cut could pass for text.
    for (let end = 20; end < whole.length; end += 3) {
      // The block is cut first and encoded afterwards, so the Base64 stays valid and only the
      // content is broken.
      const broken = frames.with(index, encode(whole.slice(0, end)))
      expect(read(...broken)).toMatchObject({ text: '一二', end: answered })
    }
  }
  warn.mockRestore()
})

test('a broken piece of sound is left out', () => {
  const sound = (audio: string) => encode(`\`\`\`multi_audio_stream\n${audio}\n\`\`\``)
  // "%" can't be decoded and adds no bytes, so the two good pieces join without a gap: two bytes
  // each, four in all. The id ends a spoken answer even without "<end>" before it.
  expect(read(sound('-_8'), sound('%'), sound('-_8'), 's<sid>')).toMatchObject({
    audio: '\xfb\xff\xfb\xff',
    end: answered,
  })
})
