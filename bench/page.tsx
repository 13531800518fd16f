/*
 * Draws the chat with the application's own components and offers methods on window.bench that
 * fill it and time it. The texts, frames and conversations are built while the module loads, so
 * that making them is not measured. One ChatSession is the shared state: the methods put a
 * conversation or a growing answer into it, and the drawn chat shows it. The streaming methods go
 * through inFrames, which hands out pieces by the clock and collects the frame lengths. streamTask
 * draws another screen in place of the chat, and nothing here draws the chat again, so chat
 * measurements must come before it or on a fresh page.
 */
import { App, ConfigProvider } from 'antd'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import type { ChatQuestionRecord, NewLineTurn } from '../renderer/conversation/records'
import { ChatSession, emptyChat } from '../renderer/conversation/ChatSession'
import { buildAnswerRecord } from '../renderer/conversation/asking/answerRecord'
import { createLegacyAnswer, type LegacyAnswer } from '../renderer/conversation/legacy/legacyAnswer'
import { readLegacyFrame } from '../renderer/conversation/legacy/readLegacyFrame'
import { createNewLineStreamState } from '../renderer/conversation/stream/state'
import type { NewLineStreamState } from '../renderer/conversation/stream/types'
import { GeneralChatConversation } from '../renderer/chat/GeneralChatConversation'
import '../renderer/shell/theme/tokens.css'
import '../renderer/shell/theme/page.css'
import { longAnswer, pieces } from './answer'
import { olderConversation } from './older'
import { reportFrames } from './report'
import { taskAfter, TaskScreen } from './task'

const text = longAnswer()
const parts = pieces(text, 2000)
const reportParts = reportFrames(parts)
/**
 * The older protocol's stream: each piece of text in base64, then the end mark and a last frame
 * with the sid.
 */
const olderFrames = [...parts.map((part) => encode(part)), '<end>', '1<sid>']
const request: ChatQuestionRecord = { origin: 'req', id: '1', message: '写一本系统设计手册' }
const session = new ChatSession()
const stream: NewLineStreamState = { ...createNewLineStreamState(), mode: 'new_line' }
const finished: NewLineTurn = {
  key: '1',
  chatId: '1',
  request,
  response: { origin: 'resp', sid: '1', message: text },
  processItems: [],
  tools: [],
  reasoning: '',
  answer: text,
  donePayload: null,
  error: null,
  streaming: false,
  cancelled: false,
}

/**
 * btoa takes only characters up to 255, so the Chinese text is first turned into UTF-8 bytes. Each
 * byte becomes an argument of its own, which suits short pieces but would fail on a very long
 * text.
 */
function encode(part: string): string {
  return btoa(String.fromCharCode(...new TextEncoder().encode(part)))
}

/**
 * Splits before each second-level heading without consuming it, so every section but perhaps the
 * first begins with its own heading.
 */
const sections = text.split(/^(?=## )/m)
const conversation = (count: number): NewLineTurn[] =>
  Array.from({ length: count }, (_, index): NewLineTurn => {
    // The sections are used again from the start when there are more turns than sections.
    const answer = sections[index % sections.length] ?? ''
    // The count is part of the id, so the first turn is "10-0" in one conversation and "1000-0" in
    // another and no key is shared between them.
    const [id, message] = [`${count}-${index}`, `第 ${index + 1} 个问题`]
    return {
      ...finished,
      key: id,
      answer,
      request: { ...request, id, message },
      response: { origin: 'resp', sid: id, message: answer },
    }
  })
const conversations = new Map([1, 10, 1000].map((count) => [count, conversation(count)]))

const olderConversations = { plain: olderConversation(sections, false), rich: olderConversation(sections, true) }

const root = createRoot(document.querySelector('#root')!)
const draw = (screen: ReactNode): void =>
  root.render(
    <ConfigProvider>
      <App component={false}>{screen}</App>
    </ConfigProvider>,
  )
draw(<GeneralChatConversation session={session} composer={<textarea />} />)

/**
 * Resolves with the frame's timestamp, which inFrames subtracts from the one before.
 */
const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)
const answerElement = (): Element | null => document.querySelector('.result-inner')

/** Waits until the answer has stopped changing. */
async function settled(): Promise<void> {
  // Calm means 20 frames in a row with the same number of blocks. While there are no blocks the
  // count stays at zero, so this does not return before an answer has appeared.
  for (let calm = 0, last = -1; calm < 20;) {
    await nextFrame()
    const sections = [...document.querySelectorAll('.result-inner .result-section')]
    const blocks = sections.reduce((sum, section) => sum + section.childElementCount, 0)
    calm = blocks > 0 && blocks === last ? calm + 1 : 0
    last = blocks
  }
}

/** Hands on what is due at every frame. */
async function inFrames(
  milliseconds: number,
  all: readonly string[],
  show: (due: string[], done: boolean) => void,
): Promise<number[]> {
  const frames: number[] = []
  const start = await nextFrame()
  for (let last = start, shown = 0; shown < all.length;) {
    const now = await nextFrame()
    // The gap since the frame before. A frame held up by slow drawing shows here as a long one.
    frames.push(now - last)
    last = now
    // What is due follows from the time gone by, not from the number of frames. With 2,000 pieces
    // in 10,000 ms, 16 ms make 3.2, so four are due; after a frame of 100 ms about 20 more come at
    // once. The total keeps its length at most.
    const due = Math.min(all.length, Math.ceil(((now - start) / milliseconds) * all.length))
    show(all.slice(shown, due), due === all.length)
    shown = due
  }
  // Drawing may go on after the last piece. These frames are awaited but not added to the result.
  await settled()
  return frames
}

/**
 * The answer is folded frame by frame from the state it began with. That state differs for a
 * report, which is how both kinds share this function.
 */
async function streamOlder(milliseconds: number, frames: readonly string[], begun: LegacyAnswer): Promise<number[]> {
  let legacy = begun
  session.update({
    ...emptyChat,
    chatId: '1',
    answerLoading: true,
    answerComplete: false,
    mergedList: [request],
    legacy,
  })
  return inFrames(milliseconds, frames, (due, done) => {
    legacy = due.reduce(readLegacyFrame, legacy)
    // With the last frames the growing answer gives way to a finished record, placed before its
    // question as the list runs newest first.
    if (done) session.update({ ...emptyChat, chatId: '1', mergedList: [buildAnswerRecord(legacy, request), request] })
    else session.update({ legacy })
  })
}

const bench = {
  html: () => answerElement()?.innerHTML ?? '',

  /** The finished text, as it is shown when its conversation is opened again. */
  async open(): Promise<void> {
    session.update({ chatId: '1', turns: [finished] })
    await settled()
  },

  /** Milliseconds until a conversation of so many turns is on the screen. */
  async openConversation(count: number): Promise<number> {
    const start = performance.now()
    // Only the counts prepared above, 1, 10 and 1,000, have turns to show.
    session.update({ ...emptyChat, chatId: String(count), turns: conversations.get(count) })
    // The first callback runs before its frame is painted, the second only in the next frame, so
    // the time includes the first one's layout and painting.
    await nextFrame()
    await nextFrame()
    return performance.now() - start
  },

  /** The same for 500 answers of the older protocol, with and without all that stands beside them. */
  async openOlder(kind: keyof typeof olderConversations): Promise<number> {
    const start = performance.now()
    session.update({ ...emptyChat, chatId: kind, mergedList: olderConversations[kind] })
    await nextFrame()
    await nextFrame()
    return performance.now() - start
  },

  /** The text in pieces, which the chat hands on once a frame. Answers the length of every frame. */
  async stream(milliseconds: number): Promise<number[]> {
    session.update({ ...emptyChat, chatId: '1', answerLoading: true, answerComplete: false, live: { request, stream } })
    let answer = ''
    return inFrames(milliseconds, parts, (due, done) => {
      answer += due.join('')
      // Each update carries the whole answer so far, not only the new pieces, so the text to show
      // grows with every frame.
      session.update({ live: { request, stream: { ...stream, answer, done } } })
    })
  },

  /** The same by a task that has used 40 tools before. */
  async streamTask(milliseconds: number): Promise<number[]> {
    draw(<TaskScreen />)
    let answer = ''
    return inFrames(milliseconds, parts, (due, done) => {
      answer += due.join('')
      // The full length goes along with the text so far, so the task can tell how far the answer
      // has come.
      taskAfter(answer, done, text.length)
    })
  },

  /** The same in the older protocol. */
  streamOlder: (milliseconds: number): Promise<number[]> =>
    streamOlder(milliseconds, olderFrames, createLegacyAnswer()),

  /** A report of 40 chapters, for which 400 pages were found. */
  streamReport: (milliseconds: number): Promise<number[]> =>
    streamOlder(milliseconds, reportParts, createLegacyAnswer({ isReport: true })),
}

declare global {
  interface Window {
    bench: typeof bench
  }
}
// Set last, so that whoever finds it also finds the data built and the first drawing asked for.
window.bench = bench
