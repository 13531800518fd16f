/*
 * Runs buildToolPreview on finished tool messages and checks the Markdown detail, the kind and the
 * flags that come back. The helper `preview` wraps each name, answer and input into one message,
 * so a case differs from the next only in these three. The cases cover searches with and without
 * sources, a table of single tools, a written file that holds code fences, and answers that can't
 * be parsed.
 */
import { expect, test } from 'vitest'
import type { TaskHelperMessage } from '../../../conversation/tasks/types'
import { buildToolPreview } from './buildToolPreview'

/**
 * A string becomes the content as it stands, everything else is turned into JSON first. A case can
 * therefore hand over broken JSON by passing it as a string.
 */
function preview(toolName: string, result: unknown, toolInput: unknown = {}) {
  const message: TaskHelperMessage = {
    id: 't',
    role: 'tool',
    content: typeof result === 'string' ? result : JSON.stringify(result),
    tool: { phase: 'result', toolName },
    metadata: { toolInput },
  }
  return buildToolPreview(message, '标题', '执行完成')
}

const sources = Array.from({ length: 12 }, (_, index) => ({
  title: `T${index}`,
  url: `https://www.s${index}.test/`,
  source: 'DBQ',
  snippet: '2026-01-02 发布',
}))

test('a search shows eight numbered sources with site and date', () => {
  // The name is written unlike the `web_search` of the next test and must still give the kind
  // `search`.
  const { detail, kind, canOpen } = preview('Web-Search', JSON.stringify({ result: { data: { results: sources } } }))
  expect([kind, canOpen]).toEqual(['search', true])
  // Twelve sources go in and eight headings come out. The `m` flag lets `^` match at the start of
  // every line, not just of the whole text.
  expect(detail.match(/^### /gm)).toHaveLength(8)
  expect(detail).toContain('### 1. [T0](https://www.s0.test/)\n\n_s0.test · 2026-01-02_')
})

test('a search without sources shows what came back, its addresses as links', () => {
  const text = '<untrusted_tool_result>\n见 https://www.a.test/b 。\n</untrusted_tool_result>'
  expect(preview('web_search', text, { query: 'q' }).detail).toBe(
    '### 联网搜索\n\n**检索词：** q\n\n#### 返回内容\n\n见 [a.test/b](https://www.a.test/b) 。',
  )
})

// toMatchObject compares only the fields that a row names. In the row with 5000 letters the detail
// keeps the first 1800 and tells that 5000 - 1800 = 3200 were left out, while 100 letters leave
// nothing to open.
test.each([
  ['browser_click', {}, {}, { kind: 'browser', canOpen: false }],
  ['browser_click', {}, { url: 'https://a.test' }, { canOpen: true }],
  [
    'read_file',
    { content: 'x' },
    { path: '/a/report.pdf' },
    { canOpen: true, fileRead: { isBinary: true, ext: 'pdf' } },
  ],
  ['read_file', { content: 'a\u0000b' }, { path: 'a.txt' }, { fileRead: { isBinary: true, ext: 'txt' } }],
  ['read_file', { success: false, error: 'gone' }, {}, { kind: 'error', canOpen: true, isError: true }],
  ['memory', { success: false }, {}, { kind: 'memory', canOpen: true, isError: true }],
  ['image_generate', { images: [{ url: 'https://a.test/b.png' }] }, {}, { canOpen: false }],
  ['execute_code', { stdout: 'ok' }, { code: 'print(1)' }, { execution: { language: 'python', output: 'ok' } }],
  [
    'unheard_of',
    'x'.repeat(5000),
    {},
    { canOpen: true, kind: 'text', detail: `${'x'.repeat(1800)}\n\n...已省略 3200 字` },
  ],
  ['unheard_of', 'x'.repeat(100), {}, { canOpen: false }],
  ['unheard_of', { a: 1 }, {}, { kind: 'json' }],
])('%s of %j with %j', (name, result, input, expected) => expect(preview(name, result, input)).toMatchObject(expected))

test('a file that holds fences stays in its block', () => {
  // The content has fences of three backticks, so the block around it needs four. With three, the
  // first inner fence would end the block and `after` would stand outside it.
  const { detail } = preview('write_file', {}, { path: 'a.md', content: '```js\n1\n```\nafter' })
  expect(detail).toContain('````text\n```js\n1\n```\nafter\n````')
})

test('broken or nested answers never throw', () => {
  const names = [
    'skill_view',
    'web_search',
    'browser',
    'vision_analyze',
    'bash',
    'cat',
    'patch',
    'rg',
    'memory',
    'todo',
    'task',
    'process',
    'tts',
    'session_x',
  ]
  const answers = [
    '{"a": ',
    '[null, 1]',
    '{"results": [null, 5, "x", {"title": {}}]}',
    '',
    'null',
    '{"result": "{\\"data\\": null}"}',
  ]
  // Each answer serves as the tool's input, too, so both ways of reading are tried: 14 names with
  // 6 answers make 84 calls. The title must come back as it was given.
  for (const name of names) for (const answer of answers) expect(preview(name, answer, answer).title).toBe('标题')
})
