/*
 * Checks the text services against fake chat functions and generators, without a real connection.
 * Most rewriting and completion tests share one helper that plays scripted answers as stream
 * events; the tests of streams and converters make their own chunks. Each test builds its own
 * service, so no history or cache passes from one to the next.
 */
import { expect, test, vi } from 'vitest'
import type { ChatStreamEvent } from '../../../shared/service/editor'
import { CompletionService } from './CompletionService'
import { HistoryConverter, StreamConverter } from './MessageConverters'
import { RewriteService } from './RewriteService'
import { StreamingService } from './StreamingService'

interface Hooks {
  onEvent: (event: ChatStreamEvent) => void
}

/** Answers with these texts in turn; an error is refused. */
function answering(...answers: (string | Error)[]) {
  // Only the third argument is used, so a service that passes two needs a filler before the hooks.
  return vi.fn((...[, , hooks]: [unknown, unknown, Hooks]) => {
    // Once the answers are used up, an empty text comes: no message event, only the end.
    const answer = answers.shift() ?? ''
    if (answer instanceof Error) hooks.onEvent({ event: 'error', errorMsg: answer.message })
    else for (const content of answer) hooks.onEvent({ event: 'message', content })
    // The end follows a refusal as well; the rewriting must fail all the same.
    hooks.onEvent({ event: 'message_end' })
    return Promise.resolve()
  })
}

test('a completion is asked for once in a while, and remembered for a minute', async () => {
  vi.useFakeTimers({ now: 10_000 })
  const sendSimpleMessage = answering('下文', '别的')
  const completions = new CompletionService({ sendSimpleMessage })
  const context = { beforeCursor: '上文', afterCursor: '' }
  const ask = () => completions.completeText(context, 1)
  expect(await ask()).toBe('下文')
  // At 10 200 the second asking comes too soon and is expected to get an empty text.
  vi.advanceTimersByTime(200)
  expect(await ask()).toBe('')
  // At 10 600 the same context gets the remembered text, and the chat isn't asked again.
  vi.advanceTimersByTime(400)
  expect(await ask()).toBe('下文')
  expect(sendSimpleMessage).toHaveBeenCalledTimes(1)
  // At 70 600 the minute is over, so the second scripted answer is fetched.
  vi.advanceTimersByTime(60_000)
  expect(await ask()).toBe('别的')
  // The stream test further down waits for real timeouts.
  vi.useRealTimers()
})

test('suggestions are cut apart, and no more than wanted', async () => {
  // Covers separators with spaces, with line breaks and two in a row: blank parts must vanish, and
  // the fourth suggestion exceeds the limit of 3.
  const completions = new CompletionService({ sendSimpleMessage: answering('一 --- 二---\n---三---四') })
  const context = { beforeCursor: '', afterCursor: '' }
  expect(await completions.getCompletionSuggestions(context, 1, 3)).toEqual(['一', '二', '三'])
})

// Answers, expected outcome and success rate. In the first row only 'b' fails and stays as it was,
// 2 of 3. In the second all fail, and the first message is the one that counts.
test.each([
  [['甲', new Error('忙'), '丙'], ['甲', 'b', '丙'], 200 / 3],
  [[new Error('忙'), new Error('还忙'), new Error('忙')], '忙', 0],
])('of several texts those stay that fail, unless all do', async (answers, expected, rate) => {
  const send = answering(...answers)
  // The last 0 is the pause between texts, which would otherwise take a second each.
  const rewrites = new RewriteService({ sendRewriteRequest: (passage, hooks) => send(passage, 0, hooks) }, 0)
  // A rejection becomes its message, so that one comparison serves both rows.
  const result = await rewrites.rewriteMultiple(['a', 'b', 'c'], 1).catch((error: Error) => error.message)
  expect(result).toEqual(expected)
  expect(rewrites.getSuccessRate()).toBeCloseTo(rate)
})

test('an answer whose stream closes before its end is no text', async () => {
  const rewrites = new RewriteService({
    // The promise resolves without an end event, so the half answer must be rejected, not
    // returned.
    sendRewriteRequest: async (_passage, { onEvent }) => onEvent({ event: 'message', content: '半' }),
  })
  await expect(rewrites.rewriteText('a', 1)).rejects.toThrow('网络请求失败')
})

test('a stream is told in batches in which every piece occurs once', async () => {
  async function* chunks() {
    // The first piece stays below the default 50 characters; with the second the batch has 61 and
    // is due.
    for (const delta of ['一', '二'.repeat(60), '三']) {
      yield { choices: [{ delta: { content: delta } }] }
      // Gives the batch timer a chance to run between the pieces.
      await new Promise((resolve) => setTimeout(resolve, 1))
    }
    yield { done: true }
    // Must not show up in the text, since reading stops at the chunk before.
    yield '四'
  }
  const batches: string[] = []
  const options = { debounceMs: 0, onProgress: ({ delta }: { delta: string }) => void batches.push(delta) }
  const text = await new StreamingService().processStream(chunks(), 'generic', options)
  // Nothing lost and nothing doubled; how many batches there were is left open.
  expect(batches.join('')).toBe(text)
  expect(text).toBe(`一${'二'.repeat(60)}三`)
})

test('messages have one form, whether they were streamed or stored', () => {
  const stream = new StreamConverter()
  const take = (data: ChatStreamEvent) =>
    stream.processStreamEvent({ event: data.event, chatId: 1, messageId: 'a', data })
  take({ event: 'message', content: '一' })
  expect(take({ event: 'message', content: '二' })).toMatchObject({ content: '一二', status: 'streaming' })
  // An error empties the content, and the next message starts afresh instead of going on from
  // '一二'.
  expect(take({ event: 'error' })).toMatchObject({ content: '', status: 'error', error: { message: '未知错误' } })
  expect(take({ event: 'message', content: '三' }).content).toBe('三')
  // Newest first and in seconds; expected are the oldest first, milliseconds, and ids as strings.
  const stored = [5, 3].map((createTime) => ({ msgId: createTime, chatId: 1, msgType: 1, createTime }))
  const messages = new HistoryConverter().convertHistoryData({ historyList: stored })
  expect(messages.map(({ id, type, timestamp }) => [id, type, timestamp])).toEqual([
    ['3', 'user', 3_000],
    ['5', 'user', 5_000],
  ])
})
