/*
 * Checks how the editor's chat asks, repeats, stops and restores answers, and what it tells the
 * document about them. The service is a fake whose stream the test feeds by hand: begin makes the
 * chat, answer sends events into the running stream, and finish ends it. Several tests make a
 * second chat with the same id, to see what remains after the first one is gone.
 */
import { expect, test, vi } from 'vitest'
import type { ChatCompletionRequest, ChatStreamEvent } from '../../../shared/service/editor'
import { AnswerStream } from '../chat/AnswerStream'
import type { SendOptions } from '../chat/ChatApiService'
import { createErrorMessage, createUserMessage } from '../chat/chatMessages'
import type { EditorChatMessage } from '../chat/EditorChatMessage'
import { BUSY, EditorChat } from './EditorChat'
import { fileIdOf, findEditorFileId } from './messageList'

/**
 * An answer's Markdown file opens as a document; the tests change the type to PDF for one that
 * must not.
 */
const FILE = { fileId: 'new', title: '文章', contentType: 'text/markdown' }

/**
 * Gives each conversation an id of its own. Messages outlive their chat under its id, so tests
 * sharing one would see each other's.
 */
let chats = 0

/** A conversation whose service says what the test wants it to. */
function begin(stored: EditorChatMessage[] = [], chatId = `chat ${++chats}`) {
  const sent: ChatCompletionRequest[] = []
  let stream: AnswerStream
  let end: (failure?: string) => void
  const history = vi.fn(() => Promise.resolve({ success: true, messages: stored }))
  const chat = new EditorChat({
    chatId,
    service: {
      getChatHistory: history,
      // Keeps the request open until the test calls end, and resolves with true even after a
      // failure, which only the stream reports. A stop by the chat ends it through the signal.
      sendMessage: (request, { currentMessages, abortSignal, ...listeners }: SendOptions) => {
        sent.push(request)
        stream = new AnswerStream(request.chatId, currentMessages, listeners)
        return new Promise((resolve) => {
          end = (failure) => {
            // An aborted request stays aborted, even if the test calls finish with a failure
            // afterwards.
            if (abortSignal?.aborted) stream.abort()
            else stream.end(failure ? { code: '-1', message: failure } : undefined)
            resolve(true)
          }
          abortSignal?.addEventListener('abort', () => end())
        })
      },
    },
  })
  const article = {
    state: { phase: 'open', fileId: 'old', save: 'done' } as const,
    offerKept: vi.fn(),
    readAgain: vi.fn(),
    noteQuestion: vi.fn(),
    suggest: vi.fn(),
    open: vi.fn(),
    streamTitle: vi.fn(),
    streamText: vi.fn(),
    endStream: vi.fn(),
  }
  chat.writeInto(article, () => '全文')
  // Events are message events unless they say otherwise. Their id counts the requests, so those of
  // the first request belong to "answer 1".
  const answer = (...events: Partial<ChatStreamEvent>[]): void => {
    for (const event of events) stream.take({ event: 'message', messageId: `answer ${sent.length}`, ...event })
  }
  // Without a failure the stream gets its terminate event first, as a complete answer does.
  // Waiting for isAnswering lets the chat finish its own work before the test looks.
  const finish = async (failure?: string): Promise<void> => {
    if (!failure) answer({ event: 'terminate' })
    end(failure)
    await vi.waitFor(() => expect(chat.state.isAnswering).toBe(false))
  }
  // Each message as one text: its error, else its content, else its status in brackets, such as
  // (pending) for an answer still without text.
  const shown = (): string[] =>
    chat.state.messages.map(({ content, status }) => content.error?.message ?? (content.text || `(${status})`))
  return { chat, article, sent, history, answer, finish, shown }
}

test('one answer at a time; what is refused asks nothing', async () => {
  const { chat, sent, answer, finish, shown } = begin()
  expect(chat.ask({ text: ' ' })).toBe('消息内容不能为空')
  expect(chat.ask({ text: '一' })).toBeNull()
  // The second message is the answer that is still awaited, so neither a new question nor a repeat
  // is accepted.
  expect([chat.ask({ text: '二' }), chat.regenerate(chat.state.messages[1]!.id)]).toEqual([BUSY, BUSY])
  answer({ content: '答' })
  await finish()
  expect(shown()).toEqual(['一', '答'])
  expect(sent).toMatchObject([{ content: '一', fullText: '全文', flushMessage: false }])
  expect(new EditorChat({ chatId: '', service: {} as never }).ask({ text: '一' })).toBe('聊天ID不能为空')
})

test('an answer is given again with all that was asked; the old one stays until the new one begins', async () => {
  const { chat, sent, answer, finish, shown } = begin()
  chat.ask({ text: '画', instruction: 'AI生图', articleImageUrl: 'https://a.test/b.png', size: '1x1' })
  answer({ content: '旧' })
  await finish()
  chat.put({ ...createUserMessage('后来的', 1), id: 'later' })
  chat.regenerate(chat.state.messages[1]!.id)
  // The awaited answer stands right behind the old one, before the later message.
  expect(shown()).toEqual(['画', '旧', '(pending)', '后来的'])
  await finish('坏了')
  expect(shown()).toEqual(['画', '旧', '坏了', '后来的'])
  // This repeats the failed answer, the third message. Once the new text arrives, both the old
  // answer and the failed one are gone.
  chat.regenerate(chat.state.messages[2]!.id)
  answer({ content: '新' })
  await finish()
  expect(shown()).toEqual(['画', '新', '后来的'])
  const { requestId } = sent[0]!
  const again = { articleImageUrl: 'https://a.test/b.png', size: '1x1', requestId, flushMessage: true }
  // The third request carries the requestId of the first one, along with its picture and size;
  // flushMessage marks it as a repeat.
  expect(sent[2]).toMatchObject(again)
})

test('of a stopped answer stays what has arrived, and the document is as before', async () => {
  const { chat, article, answer, shown } = begin()
  chat.ask({ text: '一' })
  // Stopped before anything arrived, so no empty answer stays behind the question.
  chat.stop()
  await vi.waitFor(() => expect(chat.state.isAnswering).toBe(false))
  expect(shown()).toEqual(['一'])
  chat.ask({ text: '二' })
  answer({ content: '<title>题</title><article>开头' })
  chat.stop()
  await vi.waitFor(() => expect(chat.state.isAnswering).toBe(false))
  const stopped = chat.state.messages.at(-1)
  expect(stopped).toMatchObject({ content: { article: { title: '题', content: '开头', isGenerating: false } } })
  expect(stopped).toMatchObject({ status: 'complete', metadata: { isStopped: true } })
  // No file and no text are handed over, so the document takes nothing from the stopped article.
  expect(article.endStream).toHaveBeenCalledWith(undefined, undefined)
})

test('a document that an answer makes opens, other files don’t', async () => {
  const { chat, article, answer, finish } = begin()
  chat.ask({ text: '一' })
  answer({ content: '表' }, { event: 'file', files: [{ ...FILE, contentType: 'application/pdf' }] })
  await finish()
  expect(article.open).not.toHaveBeenCalled()
  chat.ask({ text: '二' })
  answer({ event: 'file', files: [FILE] })
  await finish()
  expect(article.open).toHaveBeenLastCalledWith('new')
  chat.ask({ text: '三' })
  answer({ event: 'message_end', files: [{ ...FILE, fileId: 'named at the end' }] })
  await finish()
  expect(article.open).toHaveBeenLastCalledWith('named at the end')
  expect(fileIdOf(chat.state.messages.at(-1)!)).toBe('named at the end')
})

test.each(['stopped', 'broken'])('an article that is %s after its file was named stays in its message', async (how) => {
  const { chat, article, answer, finish } = begin()
  chat.ask({ text: '一' })
  // The file is named before the article is complete, so its name alone must not open it.
  answer({ event: 'file', files: [FILE] }, { content: '<article>开头' })
  if (how === 'stopped') chat.stop()
  await finish('断了')
  expect(chat.state.messages[1]?.content.article?.content).toBe('开头')
  expect(findEditorFileId(chat.state.messages)).toBeNull()
  expect(article.endStream).toHaveBeenCalledExactlyOnceWith(undefined, undefined)
  expect(article.open).not.toHaveBeenCalled()
})

test('a question that never reached the service outlives the editor, and goes again with all that it had', async () => {
  const attachments = [{ fileId: 'f', fileName: '合同.pdf', contentType: 'application/pdf', url: 'https://a.test/f' }]
  const stored = [createUserMessage('早', 1)]
  const first = begin(stored)
  await first.chat.load()
  first.chat.ask({ text: '一', attachments, capabilities: ['deep_think'] })
  await first.finish('断了')
  first.chat.dispose()

  // A second chat with the same id stands for the editor being opened again. Its stored history
  // lacks the question 一, which must therefore come from what the first chat left.
  const { chat, sent, answer, finish, shown } = begin(stored, String(first.chat.chatId))
  await chat.load()
  expect(shown()).toEqual(['早', '一', '断了'])
  chat.regenerate(chat.state.messages.at(-1)!.id)
  await finish('又断了')
  expect(shown()).toEqual(['早', '一', '又断了'])
  chat.regenerate(chat.state.messages.at(-1)!.id)
  answer({ content: '答' })
  await finish()
  expect(shown()).toEqual(['早', '一', '答'])
  // Both repeats equal the very first request, unlike the repeat of an answered question, which
  // sets flushMessage.
  expect(sent).toEqual([first.sent[0], first.sent[0]])
})

// If the stored history lacks the question, it comes back with an error behind it, from which it
// can be repeated. If the history has it, only the question is shown.
test.each([
  ['has not', [], ['一', '请求被中断']],
  ['has', [createUserMessage('一', 1)], ['一']],
])('the editor closes on a question without an answer that %s reached the service', async (_why, stored, expected) => {
  const first = begin()
  first.chat.ask({ text: '一' })
  first.chat.dispose()
  const { chat, shown } = begin(stored, String(first.chat.chatId))
  await chat.load()
  expect(shown()).toEqual(expected)
})

test('a late history keeps what was asked meanwhile, once', async () => {
  const stored = [createUserMessage('早', 1), createUserMessage('一', 1), createErrorMessage('答', 1)]
  // The same id that the fake gives to the first answer, so the stored answer and the one that
  // arrived here count as one message.
  stored[2]!.metadata.messageId = 'answer 1'
  const { chat, history, answer, finish, shown } = begin(stored)
  // Holds for the first load only; the second one gets the stored messages.
  history.mockResolvedValueOnce({ success: false, messages: [] })
  await chat.load()
  expect(chat.state.history).toBe('failed')
  chat.ask({ text: '一' })
  answer({ content: '答' })
  await finish()
  await chat.load()
  expect(shown()).toEqual(['早', '一', '答'])
  chat.dispose()
  // Nothing is loaded and the service is empty, so the three messages are there as soon as the
  // chat is made.
  const reopened = new EditorChat({ chatId: chat.chatId, service: {} as never })
  expect(reopened.state.messages).toHaveLength(3)
})
