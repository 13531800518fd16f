/*
 * Feeds made-up events to AnswerStream and checks its two outputs: the chat messages it reports,
 * and the calls by which an article reaches the document. answer plays one stream from start to
 * end and returns both, so a case is just a list of events and what should come of them. Covered
 * are plain text, articles in tags, pictures, files, errors and the ways in which a stream can
 * end.
 */
import { expect, test } from 'vitest'
import type { ChatStreamEvent } from '../../../shared/service/editor'
import { AnswerStream } from './AnswerStream'
import { createUserMessage } from './chatMessages'
import type { EditorChatMessage } from './EditorChatMessage'

/**
 * The placeholder shown before the first event. Its id matters: an answer or error that takes its
 * place must bear 'placeholder_1' as well.
 */
const waiting: EditorChatMessage = {
  id: 'placeholder_1',
  role: 'assistant',
  type: 'text',
  status: 'pending',
  timestamp: new Date(),
  content: {},
  metadata: {},
}

/** The messages that an answer leaves behind, without the question, and what reached the document. */
function answer(events: Partial<ChatStreamEvent>[], end?: 'breaks' | 'stopped') {
  // Keyed by id, so a newer version of a message replaces the older one but keeps its place in the
  // order.
  const shown = new Map<string, EditorChatMessage>()
  // One entry for each call to the document, in order, with the method's short name first.
  const written: unknown[][] = []
  const stream = new AnswerStream(1, [createUserMessage('问题', 1), waiting], {
    onMessage: (message) => void shown.set(message.id, message),
    article: {
      streamTitle: (title) => void written.push(['title', title]),
      streamText: (text) => void written.push(['text', text]),
      endStream: (text, fileId) => void written.push(['end', text, fileId]),
    },
  })
  // Fields of the event win over these defaults, so say needs only a content and other events name
  // their own kind.
  for (const event of events) stream.take({ event: 'message', messageId: 'a', chatId: 1, ...event })
  // Three ways to end: the user stops it, the connection breaks with an error, or, with end
  // undefined, the stream closes without one.
  if (end === 'stopped') stream.abort()
  else stream.end(end && { code: '-1', message: '网络请求失败' })
  // The question is filtered out; what remains stands in the order of first appearance, so last is
  // the message that began last.
  const messages = [...shown.values()].filter(({ role }) => role === 'assistant')
  return { messages, written, last: messages.at(-1) }
}

const say = (content: string): Partial<ChatStreamEvent> => ({ content })
const file = (contentType: string): Partial<ChatStreamEvent> => ({
  event: 'file',
  files: [{ fileId: 'f1', title: '文件', contentType }],
})
const over: Partial<ChatStreamEvent> = { event: 'terminate' }

test('a plain answer takes the place of the one that waits, whenever it begins', () => {
  const late = { ...waiting, timestamp: new Date(0) }
  const { messages, written } = answer([{ event: 'thinking', thinking: '想' }, say('你'), say('好'), over])
  expect(messages).toMatchObject([
    {
      id: late.id,
      type: 'thinking_chain',
      status: 'complete',
      content: { text: '你好', thinkingChain: { currentStep: '想' } },
    },
  ])
  expect(written).toEqual([])
})

/**
 * Cut in the middle of tags on purpose: '</ti' and '</art' end a piece, and must be held back
 * until the rest shows whether they are tags.
 */
const ARTICLE = [
  '<abst',
  'ract>开头</abstract><title>题目</ti',
  'tle><article>第一段',
  '\n\n第二段</art',
  'icle><summary>结尾</summary>',
]

// The introduction and the summary go only into the message; title and article go to the document
// too.
test('an article reaches the document without its tags, and its end brings all of it with its file', () => {
  const { messages, written } = answer([file('text/markdown'), ...ARTICLE.map(say), { event: 'message_end' }, over])
  expect(messages).toMatchObject([
    {
      id: 'placeholder_1',
      type: 'complex',
      status: 'complete',
      content: {
        introduction: '开头',
        summary: '结尾',
        article: { title: '题目', content: '第一段\n\n第二段', isGenerating: false },
      },
    },
  ])
  // Each 'text' brings the whole article so far, not just the addition. The file's id comes from
  // the event before the text and is handed over only at the end.
  expect(written).toEqual([
    ['title', '题目'],
    ['text', '第一段'],
    ['text', '第一段\n\n第二段'],
    ['end', '第一段\n\n第二段', 'f1'],
  ])
})

// Only the last call to the document is compared. An 'end' with text means that the article was
// complete; an 'end' without it means that it broke off or was stopped; undefined means that the
// document was never touched. The first three pieces of ARTICLE stop inside the article, all five
// go beyond its closing tag. A tag inside code doesn't count as one, unless the code is still open
// when the answer terminates.
test.each<[string, Partial<ChatStreamEvent>[], 'breaks' | 'stopped' | undefined, unknown[] | undefined]>([
  ['the connection breaks within the article', ARTICLE.slice(0, 3).map(say), 'breaks', ['end', undefined, undefined]],
  [
    'an error comes within it',
    [...ARTICLE.slice(0, 3).map(say), { event: 'error' }],
    undefined,
    ['end', undefined, undefined],
  ],
  ['the connection breaks behind it', ARTICLE.map(say), 'breaks', ['end', '第一段\n\n第二段', undefined]],
  ['the stream closes within it', ARTICLE.slice(0, 3).map(say), undefined, ['end', undefined, undefined]],
  ['the stream closes behind it', ARTICLE.map(say), undefined, ['end', '第一段\n\n第二段', undefined]],
  ['it closes behind a tag in code', [say('<article>\n```\n</article>\n')], undefined, ['end', undefined, undefined]],
  [
    'its end event brings the last text and names the file',
    [say('<article>开头'), { ...file('text/markdown'), event: 'message_end', content: '和结尾' }],
    undefined,
    ['end', '开头和结尾', 'f1'],
  ],
  ['the user stops it', ARTICLE.map(say), 'stopped', ['end', undefined, undefined]],
  [
    'code that never ends hides its end',
    [say('<article>文字\n```\n代码</article><summary>完'), over],
    undefined,
    ['end', '文字\n```\n代码', undefined],
  ],
  ['tags in code', [say('写 `<title>` 和 `<article>`'), over], undefined, undefined],
  ['other files', [file('application/pdf'), say('附上表格'), over], undefined, undefined],
])('%s', (_why, events, end, expected) => expect(answer(events, end).written.at(-1)).toEqual(expected))

// With nothing said, the error takes over the placeholder's id. After '一半' the half answer is
// closed as complete, and the error follows as a message of its own.
test('an error takes the place of an answer that never began, and stands behind one that did', () => {
  const error: Partial<ChatStreamEvent> = { event: 'error', errorMsg: '服务繁忙' }
  expect(answer([error]).messages).toMatchObject([
    { id: 'placeholder_1', type: 'error', content: { error: { message: '服务繁忙' } } },
  ])
  expect(answer([say('一半'), error]).messages).toMatchObject([{ type: 'text', status: 'complete' }, { type: 'error' }])
  expect(answer([], 'breaks').messages).toMatchObject([{ id: 'placeholder_1', type: 'error' }])
})

// No 'terminate' arrives in these cases. The close counts as an error unless the article's closing
// tag or a 'message_end' has already shown that the answer was whole.
test.each([
  ['in an article', [say('<article>开头')], 'error'],
  ['in a plain answer', [say('一半')], 'error'],
  ['behind an article', ARTICLE.map(say), 'complex'],
  ['behind an end event', [{ event: 'message_end', content: '全部' } as const], 'text'],
])('a stream that closes %s', (_why, events, type) => expect(answer(events).last?.type).toBe(type))

test('pictures are gathered, other addresses are text', () => {
  const [one, two] = ['http://127.0.0.1/storage/1.png', 'http://127.0.0.1/storage/2.png']
  // The first address comes twice and must be kept once, so the other one is picture 2. An address
  // ending in svg isn't taken for a picture.
  const { last } = answer([say(one!), say(one!), say(two!), over])
  expect(last).toMatchObject({ type: 'image', content: { images: [{ url: one }, { url: two, alt: '生成的图片 2' }] } })
  expect(answer([say('http://127.0.0.1/storage/1.svg'), over]).last?.type).toBe('text')
})

test('files of a finished answer are attached to it; a document becomes its article', () => {
  const files = [{ fileId: 'f', title: '表格', contentType: 'application/pdf' }]
  // Here the files come with the 'terminate' event itself. A PDF turns the text message into a
  // 'complex' one with attachments.
  expect(answer([say('见附件'), { ...over, files }]).last).toMatchObject({
    type: 'complex',
    content: { attachments: files },
  })
  // A markdown file that brings its content makes an 'article' message even though no text was
  // streamed.
  const document = [{ fileId: 'f', title: '文档', contentType: 'text/markdown', content: '正文' }]
  expect(answer([{ ...over, files: document }]).last).toMatchObject({
    type: 'article',
    content: { article: { title: '文档' } },
  })
})
