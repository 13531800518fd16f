/*
 * Checks where a reference mark leads, and which span of a recording is read from a source. The
 * first table runs `findCited` on answers that often hold several candidates for the same mark, so
 * it fixes their order of precedence as well as the result. The second runs `readDetails` on both
 * forms of a span.
 */
import { expect, test } from 'vitest'
import type { ChatAnswerRecord } from '../../conversation/records'
import { findCited } from './findCited'
import { readDetails } from './readDetails'

/**
 * Each argument becomes one search with its own list of pages.
 */
const groups = (...data: object[][]) => JSON.stringify(data.map((one) => ({ type: 'searchSource', data: one })))
const page = (index: number, url = `https://site.test/${index}`) => ({ index, title: `第${index}篇`, url })
/**
 * Numbers run on across searches: the second one starts at 3, so a mark is unique within the
 * answer.
 */
const search = { sourceType: 'search', traceSource: groups([page(1), page(2)], [page(3), page(4)]) }
/**
 * Shares index 2 with a page of `search`, to show that the memory wins.
 */
const memorySource = JSON.stringify([{ index: 2, content: '早上跑步' }])
/**
 * These entries carry no index; a mark finds them by their position, counted from 1.
 */
const trace = (...entries: object[]) => ({ sourceType: 'ragsource', traceSource: JSON.stringify(entries) })
const report = (id: number) =>
  JSON.stringify([
    {
      type: 'deep_report_learning',
      data: { learning: [{ chapterTitle: '一', search: [{ id, url: 'https://r.test/' }] }] },
    },
  ])

// The columns are the case's name, the answer's fields, the mark, and the expected target. In the
// report case that expects undefined, mark 2 would fit both a page and a memory, but the report
// itself holds only page 7.
test.each<[string, Partial<ChatAnswerRecord>, string, object | undefined]>([
  ['a page of the first search', search, '2', { kind: 'page', address: 'https://site.test/2' }],
  ['a passage of a page', search, '3.1', { kind: 'page', address: 'https://site.test/3' }],
  ['a memory before a page', { ...search, memorySource }, '2', { kind: 'memory', memory: { content: '早上跑步' } }],
  [
    'what a tool found while thinking, first of all',
    {
      ...search,
      thinkPeriods: [{ stage: 'plugin', detail: { traceSource: groups([page(1, 'https://tool.test/')]) } }],
    },
    '1',
    { kind: 'page', address: 'https://tool.test/' },
  ],
  ['a page of a report', { protocolType: 1, message: report(7) }, '7', { kind: 'page', address: 'https://r.test/' }],
  ['nothing else in a report', { ...search, memorySource, protocolType: 1, message: report(7) }, '2', undefined],
  ['a source that the service knows', { v2TraceSourceId: 't' }, '1', { kind: 'source', source: { info: null } }],
  [
    'an older source by its place',
    trace({ type: 'text', sources: {} }, { type: 'audio', sources: { ragAudioUrl: 'https://a.test/' } }),
    '2',
    { kind: 'source', source: { type: 'audio', index: '2' } },
  ],
  [
    "a file of the user's",
    {
      ...trace({ type: 'text', sources: { deskFilePdfUrl: 'https://f.test/', deskFileName: '手册.pdf' } }),
      sourceType: 'filesource',
    },
    '1',
    { kind: 'file', name: '手册.pdf', url: 'https://f.test/' },
  ],
  [
    'no address that would run something',
    { ...search, traceSource: groups([page(1, 'javascript:alert(1)')]) },
    '1',
    undefined,
  ],
  ['nothing in broken sources', { sourceType: 'search', traceSource: '[{"type', memorySource: '[{' }, '1', undefined],
  ['no source that is not there', trace({ type: 'text', sources: {} }), '5', undefined],
])('a mark leads to %s', (_what, fields, mark, expected) => {
  const cited = findCited({ origin: 'resp', message: '', ...fields }, mark)
  // `toMatchObject` compares only the properties a row names, so rows can leave out the rest, such
  // as `qaItem`. It needs an object, hence the separate check for undefined.
  if (expected) expect(cited).toMatchObject(expected)
  else expect(cited).toBeUndefined()
})

/**
 * In the older form the span is JSON text inside the nested fields, so it can be broken by itself.
 */
const span = (detailInfo: string) => ({ ragList: { references: { passParams: { detailInfo } } } })

// A span may start at 0 but must end after it starts, which is why 0 to 3000 is kept and 0 to 0
// gives undefined.
test.each<[string, object, object | undefined]>([
  ['of a newer source', { chunk: { begin: 65_000, end: 130_000 } }, { bg: 65_000, ed: 130_000 }],
  ['of an older one', span('{"bg": 0, "ed": 3000}'), { bg: 0, ed: 3000 }],
  ['that nobody can read', span('{"bg": '), undefined],
  ['that is empty', { chunk: { begin: 0, end: 0 } }, undefined],
])('the cited span %s', (_what, info, expected) => {
  const qaItem = { origin: 'resp', message: '' } as const
  expect(readDetails({ qaItem, index: '1', type: 'audio', info: { ...info } }).range).toEqual(expected)
})
