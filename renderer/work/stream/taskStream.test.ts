/*
 * Checks which events a row of frames gives, with FrameReader and the parsing beneath it run
 * together. `read` hands all frames of a case to one new reader, so a case can test what carries
 * over between frames, such as the ping count and the error mark, without touching the next case.
 */
import { expect, test, vi } from 'vitest'
import { FrameReader } from './FrameReader'
import type { TaskHelperEvent } from './taskEvents'

/**
 * The event name stays empty, so the kind has to come from the frame's own `type`. Strings go in
 * as they are, since `[DONE]` and `[error]` don't arrive as JSON.
 */
function read(...frames: (object | string)[]): TaskHelperEvent[] {
  const reader = new FrameReader()
  return frames.flatMap((frame) =>
    reader.read({ event: '', data: typeof frame === 'string' ? frame : JSON.stringify(frame) }),
  )
}
const message = (data: object) => ({ type: 'message', data })
const ping = { type: 'ping', data: {} }
const intro = { stage_intro: ' Plan ', stage_intro_message_id: 'm1' }

// Of five pings the third is told. In the second case the message is frame 3 and sets the count
// back, so the next told ping is frame 6. Code 123 lies outside the error range and is an error
// only because of the marker before it, while 80021001 and 80021499, the two ends of the range,
// need no marker. 80021500 is one too high, and as that message has no content either, nothing is
// told.
test.each<[string, (object | string)[], object[]]>([
  ['five pings', [ping, ping, ping, ping, ping], [{ type: 'ping', frameId: 3 }]],
  [
    'an answer begins a new row of pings',
    [ping, ping, message({ content: 'a' }), ping, ping, ping],
    [
      { type: 'assistant_content', content: 'a' },
      { type: 'ping', frameId: 6 },
    ],
  ],
  ['an announced error', ['[error]', { code: 123, msg: 'x' }], [{ type: 'error', reason: '123', content: 'x' }]],
  ['an announcement without an error', ['[error]', message({ content: 'a' })], [{ type: 'assistant_content' }]],
  ['an error by its code', [{ code: 80_021_001 }], [{ type: 'error', content: '任务助理响应失败，请稍后重试。' }]],
  [
    'an error inside JSON text',
    [{ type: 'message', data: '{"code":"80021499","desc":"d"}' }],
    [{ type: 'error', reason: '80021499', content: 'd' }],
  ],
  ['a code above the range', [message({ code: 80_021_500 })], []],
  ['the end as text', ['[DONE]'], [{ type: 'done', done: {} }]],
  ['a stage alone', [message({ metadata: intro })], [{ type: 'stage_intro', metadata: intro }]],
  [
    'thinking comes before the answer',
    [message({ role: 'assistant', reasoning: 'r', content: 'c' })],
    [
      { type: 'assistant_reasoning', reasoning: 'r' },
      { type: 'assistant_content', content: 'c' },
    ],
  ],
  [
    'an end without words',
    [message({ role: 'assistant', finish_reason: 'stop' })],
    [{ type: 'assistant_content', content: '', metadata: { finishReason: 'stop' } }],
  ],
  [
    'a finished tool',
    [{ type: 'tool', data: { phase: ' Completed ', id: 'c1', name: 'web', result: { a: 1 } } }],
    [{ type: 'tool', phase: 'result', toolCallId: 'c1', content: '{\n  "a": 1\n}' }],
  ],
  ['a tool without a call', [{ type: 'tool', data: { name: 'web' } }], []],
  [
    'several calls',
    [message({ role: 'tool_calls', toolCalls: [{ id: 'a', function: { name: 'x', arguments: '1' } }, { id: 'b' }] })],
    [
      { phase: 'start', toolCallId: 'a', toolName: 'x', content: '1' },
      { toolCallId: 'b', content: '' },
    ],
  ],
])('%s', (_what, frames, events) => {
  const told = read(...frames)
  expect(told).toMatchObject(events)
  expect(told).toHaveLength(events.length)
})

test('events of a frame with an id can be known again', () => {
  // One frame with both a stage and an answer: its two events share the frame's id and differ by
  // their index, stage first.
  const data = JSON.stringify(message({ content: 'a', metadata: intro }))
  expect(new FrameReader().read({ event: '', data, id: '7' })).toMatchObject([
    { type: 'stage_intro', eventId: '7', eventIndex: 0 },
    { type: 'assistant_content', eventId: '7', eventIndex: 1 },
  ])
})

test('an unknown kind is only noted', () => {
  // Keeps the expected warning out of the test's output and records it for the check below.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(read({ type: 'weather' })).toEqual([])
  expect(warn).toHaveBeenCalledWith('[taskHelper] 未知事件类型:', 'weather')
})
