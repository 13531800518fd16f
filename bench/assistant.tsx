/** The writing editor with its assistant, which gets its answers from here. */
import { createRoot } from 'react-dom/client'
import { ChatApiService } from '../renderer/editor/chat/ChatApiService'
import { createUserMessage } from '../renderer/editor/chat/chatMessages'
import type { EditorChatMessage } from '../renderer/editor/chat/EditorChatMessage'
import { AIEditor } from '../renderer/editor/panel/AIEditor'
import { ArticleApiService } from '../renderer/editor/service/ArticleApiService'
import '../renderer/shell/theme/tokens.css'
import '../renderer/shell/theme/page.css'
import { writeLongDocument } from '../service/vedrix/documents/long'
import { longAnswer, pieces } from './answer'

const answer = longAnswer()
const article = writeLongDocument(0)[0]!.content
/**
 * The lookahead leaves each heading in its part. The first part is only the title, which has a
 * single "#".
 */
const sections = answer.split(/^(?=## )/m)

/**
 * What the next answer consists of and how many milliseconds it takes: `ask` sets both before it
 * sends, `sendChatMessage` reads them.
 */
let streamed: readonly string[] = []
let duration = 0

const frame = (): Promise<number> => new Promise(requestAnimationFrame)
const pause = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time))

// Replaced on the prototypes, so that instances which the editor makes itself answer from here,
// too. This has to happen before the first rendering.
Object.assign(ChatApiService.prototype, {
  async getChatHistory(chatId: string) {
    // The id of a chat is its number of messages, as `open` passes it.
    return { success: true, messages: conversation(Number(chatId)) }
  },
  async sendChatMessage(_request, onEvent) {
    const start = performance.now()
    for (let count = 0; count < streamed.length;) {
      // What is due follows the clock, not the number of pauses: with 2000 pieces in 10,000 ms,
      // 200 are due after one second. After a late timer, several go out at once, and the whole
      // still takes its time.
      const due = Math.min(streamed.length, Math.ceil(((performance.now() - start) / duration) * streamed.length))
      for (; count < due; count++) onEvent({ event: 'message', messageId: 'a', content: streamed[count] })
      await pause(5)
    }
    onEvent({ event: 'terminate', messageId: 'a' })
  },
} satisfies Partial<ChatApiService>)
Object.assign(ArticleApiService.prototype, {
  getArticle: async () => ({ code: 200, message: '', data: {} }),
  saveArticle: async () => ({ code: 200, message: '', data: {} }),
} satisfies Partial<ArticleApiService>)

/**
 * Questions and answers by turns, starting with a question: 10 messages are five of each.
 */
function conversation(count: number): EditorChatMessage[] {
  return Array.from({ length: count }, (_, index): EditorChatMessage => {
    const question = createUserMessage(`第 ${index + 1} 个问题`, count)
    if (index % 2 === 0) return question
    return { ...question, role: 'assistant', content: { text: sections[index % sections.length] } }
  })
}

const root = createRoot(document.querySelector('#page')!)
let openings = 0

/** Milliseconds until the newest message is on the screen. */
async function open(count: number): Promise<number> {
  // The old messages must be gone from the page first, or the wait below would end at once.
  root.render(null)
  await pause(100)
  const start = performance.now()
  // A new key and `sid` at each opening, so that nothing of an earlier editor is taken up again.
  root.render(<AIEditor key={openings++} businessId={1} baseParam={{ chatId: `${count}`, sid: `${openings}` }} />)
  while (document.querySelectorAll('[aria-label="提问"], [aria-label="回答"]').length === 0) await frame()
  await frame()
  return performance.now() - start
}

/** Lengths of all frames until the answer is over. */
async function ask(parts: readonly string[], time: number): Promise<number[]> {
  ;[streamed, duration] = [parts, time]
  // `insertText` writes where the focus is and goes through the browser's editing as typing does.
  // The frame after it lets the page take the text before the click.
  document.querySelector<HTMLElement>('[aria-label="输入消息..."]')!.focus()
  document.execCommand('insertText', false, '写吧')
  await frame()
  document.querySelector<HTMLElement>('[aria-label="发送消息"]')!.click()
  const lengths: number[] = []
  // The button that stops an answer is there just as long as one is running, so it marks beginning
  // and end.
  const isAnswering = (): boolean => document.querySelector('[aria-label="停止输出"]') !== null
  while (!isAnswering()) await frame()
  // The first frame only sets the starting point; a length is the time between two frames.
  for (let last = await frame(); isAnswering();) {
    const now = await frame()
    lengths.push(now - last)
    last = now
  }
  return lengths
}

/**
 * Called by name from the measuring scripts; `html` is also read after each measurement.
 */
const bench = {
  open,
  stream: (time: number) => ask(pieces(answer, 2000), time),
  // The tags go as pieces of their own around the 2000 of the text.
  streamArticle: (time: number) =>
    ask(['<title>长文章</title><article>', ...pieces(article, 2000), '</article>'], time),
  html: (): string => document.querySelector('.ProseMirror.zelv-vedrix')?.innerHTML ?? '',
}
Object.assign(window, { bench })
// `measure` loads the page and asks without opening anything, so an editor must already stand
// there.
void open(2)
