/*
 * Table tests for the rules that tell whether a conversation has taken in text from elsewhere: by
 * the wording of a question, by its files, and by the tools or sources of an answer. Small
 * builders make timeline entries of both protocols with just the fields that those rules read.
 */
import { expect, test } from 'vitest'
import { emptyChat, type NewLineTurn } from '../../conversation'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'
import { isReadingPages, namesPage, readsPages } from './readsPages'

// The last row contains the phrase of the third but isn't equal to it, so it doesn't count.
test.each([
  ['分析这个网页的主要内容：https://site.test/a', '', true],
  ['HTTP://site.test 说了什么？', '', true],
  ['生成脑图', '', true],
  ['为什么？', 'web-summary', true],
  ['怎么生成脑图？', '', false],
])('%s (%s) gives the assistant a web page: %s', (message, resFunctionType, expected) =>
  expect(namesPage({ message, resFunctionType })).toBe(expected),
)

const turnWith = (name: string): TimelineEntry => {
  // The cast leaves out the rest of a turn, since readsPages looks only at its request and tools.
  const turn = { request: null, tools: [{ name }] } as unknown as NewLineTurn
  return { kind: 'newLine', key: '', order: 0, turn }
}
/**
 * The fields are spread last, so an origin among them replaces 'resp' and makes the entry a
 * question.
 */
const answerWith = (fields: object): TimelineEntry => {
  const message = { origin: 'resp' as const, message: '', ...fields }
  return { kind: 'legacy', key: '', order: 0, index: 0, message }
}

const file = { fileName: '合同.docx', fileUrl: 'https://files.test/a' }
test.each([
  ['a file', { chatFileList: [file] }, true],
  ['a picture', { imageFileList: [file] }, true],
  ['stored addresses', { attachmentUrls: [file.fileUrl] }, true],
  ['a document that is talked about', { plugins: { document: file } }, true],
  ['words alone', { chatFileList: [], url: '' }, false],
])('a question with %s gives the assistant what somebody else wrote: %s', (_what, fields, expected) => {
  const request = { origin: 'req', message: '总结一下', ...fields }
  const turn = { request, tools: [] } as unknown as NewLineTurn
  // The same question must give the same result in a newer turn and as an older message.
  expect(readsPages([{ kind: 'newLine', key: '', order: 0, turn }])).toBe(expected)
  expect(readsPages([answerWith(request)])).toBe(expected)
})

test('a file that only the conversation names counts, too', () => {
  // No question or answer is present, so the result can come only from the file list of the tree.
  const trees = [{ chatId: 1, historyList: [], chatFileListNoReq: [file] }]
  expect(isReadingPages({ ...emptyChat, trees })).toBe(true)
  expect(isReadingPages(emptyChat)).toBe(false)
})

// An unknown tool counts, because only tools of the picture class are exempt. The sources '[]'
// count too: the check is for a non-empty string, not for entries in the list.
test.each([
  ['a search', turnWith('web_search'), true],
  ['a tool that nobody knows', turnWith('mcp_notes'), true],
  ['a drawn picture', turnWith('image_generate'), false],
  ['sources', answerWith({ traceSource: '[]' }), true],
  ['thoughts with a search', answerWith({ thinkPeriods: [{ stage: 'thinking' }, { stage: 'plugin' }] }), true],
  ['thoughts alone', answerWith({ thinkPeriods: [{ stage: 'thinking' }] }), false],
])('an answer with %s may hold what a page hides: %s', (_what, entry, expected) =>
  expect(readsPages([entry])).toBe(expected),
)
