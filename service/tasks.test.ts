/*
 * Tests the task assistant through a running service, reading its event streams as a client would.
 * One test asks each suggested question and fetches the files that result; the other cuts a stream
 * and compares what was received with the history and with a second stream. `begin` makes the
 * conversation, and `receive` collects frames until the stream ends or breaks.
 */
import { createParser } from 'eventsource-parser'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { TaskCategoryRecord, TaskHistorySnapshot } from '../shared/service/taskAssistant'
import { startService, type TestClient } from './testClient'

const TASKS = 'dirudaredi-general-chat/u/task-assistant'
let client: TestClient

beforeAll(async () => void (client = await startService()))
// A fault that one test leaves unused must not strike the next.
beforeEach(() => client.control.clearFaults())
afterAll(() => client.stop())

interface Frame {
  id?: string
  type: string
  data: Record<string, unknown>
}

/**
 * Resolves only when the stream is over, so whoever awaits it knows that no more frames will come
 * on that connection.
 */
async function receive(response: Response, onFrame?: (frames: Frame[]) => Promise<void>): Promise<Frame[]> {
  const frames: Frame[] = []
  const parser = createParser({
    onEvent: ({ id, data }) => frames.push({ id, ...(JSON.parse(data) as Frame) }),
  })
  // One decoder serves the whole stream: with `stream: true` it holds back the bytes of a
  // character split between two chunks until the rest arrives.
  const decoder = new TextDecoder()
  try {
    for await (const chunk of response.body ?? []) {
      parser.feed(decoder.decode(chunk, { stream: true }))
      await onFrame?.(frames)
    }
  } catch {
    // a cut connection: what came counts
  }
  return frames
}

/**
 * `start` resolves with the response itself; its body still has to be read with `receive`.
 */
const begin = async () => {
  const { id: chatId } = await client.data<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})
  return { chatId, start: (text: string) => client.send(`${TASKS}/sse/chat`, { chatId, text, attachments: [] }) }
}
const historyOf = (chatId: number) =>
  client.data<TaskHistorySnapshot>(`${TASKS}/conversation/messages?chatId=${chatId}`)
/**
 * Other frames count as empty text, so only the assistant's words are joined.
 */
const textOf = (frames: Frame[]) =>
  frames.map(({ type, data }) => (type === 'message' && data.role === 'assistant' ? data.content : '')).join('')

test('every suggestion leads to a task whose main files can be had', async () => {
  const categories = await client.data<TaskCategoryRecord[]>('zidezeze/agent_menu/categories')
  // A set, so that a question found in several categories is asked once.
  const questions = new Set(categories.flatMap(({ cases = [] }) => cases.map(({ question }) => question)))
  const { chatId, start } = await begin()
  // The questions share one conversation, so each stream is read to its end before the next
  // begins.
  for (const question of questions) {
    const done = (await receive(await start(question))).at(-1)
    expect(done, question).toMatchObject({ type: 'done' })
    const artifacts = done?.data.artifacts as { storageKey: string; bytes: number }[]
    const { urls } = await client.data<{ urls: { previewUrl: string }[] }>(`${TASKS}/artifacts/presign`, {
      chatId,
      storageKeys: artifacts.map(({ storageKey }) => storageKey),
    })
    const files = await Promise.all(urls.map(async ({ previewUrl }) => (await fetch(previewUrl)).arrayBuffer()))
    // The downloaded sizes must equal the announced ones, in the same order.
    expect(files.map(({ byteLength }) => byteLength)).toEqual(artifacts.map(({ bytes }) => bytes))
    // Two empty lists would pass the comparison above, so at least one file is demanded.
    expect(files.length, question).toBeGreaterThan(0)
  }
})

test('a task goes on without its reader: the history shows how far it is, and the stream comes again from its start', async () => {
  await client.control.setSpeed(20)
  const { chatId, start } = await begin()
  // Must be set before the task starts: the fault applies to one request and ends its stream after
  // 30 frames.
  await client.control.fail({ path: `${TASKS}/sse/chat`, times: 1, cutAfterFrames: 30 })
  const first = await receive(await start('写一份调研报告'))
  // Asked right after the cut, while the task is still at work without a reader.
  const halfWay = await historyOf(chatId)
  expect([halfWay.chatting, halfWay.messages?.[0]?.content]).toEqual([true, '写一份调研报告'])

  // Reading this stream to its end also waits for the task, so the history fetched next must show
  // it as finished.
  const again = await receive(await client.send(`${TASKS}/sse/chat/reconnect?chatId=${chatId}`))
  expect(first).toHaveLength(30)
  // Frames are compared with their ids, so the repetition has to keep the same numbering as well
  // as the same content.
  expect(again.slice(0, 30)).toEqual(first)
  const { messages, chatting } = await historyOf(chatId)
  // The user's question is left out, since `textOf` gathers only the assistant's part.
  const stored = messages?.flatMap(({ role, content }) => (role === 'assistant' ? [content] : []))
  expect([chatting, stored?.join('')]).toEqual([false, textOf(again)])
})
