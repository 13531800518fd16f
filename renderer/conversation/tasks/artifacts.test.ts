/*
 * Checks how the reports of a finished task's files become one list. The payload is first chosen
 * from the task's last event, then its artifacts are paired with the tools that wrote them, and
 * repeated reports are folded into one record. Each test calls one of these functions directly on
 * plain records.
 */
import { expect, test } from 'vitest'
import { dedupeArtifacts, matchArtifactsToTools, pickDonePayload } from './artifacts'

const files = { artifacts: [{ fileId: 1 }, { fileId: 2 }] }
// In the first case `done` scores -1 and the two artifacts under `raw.data` score 2 * 2 = 4. In
// the last case nothing scores above -1, so the first place that holds fields is taken.
test.each([
  ['an empty one gives way', { done: {}, raw: { data: files } }, files],
  ['one without files counts', { done: { elapsedMs: 5 } }, { elapsedMs: 5 }],
  ['the raw event may be text', { raw: JSON.stringify(files) }, files],
  ['nothing like a payload', { data: { a: 1 }, raw: 'x' }, { a: 1 }],
])('payload of a finished task: %s', (_what, event, payload) => expect(pickDonePayload(event)).toEqual(payload))

const tool = { sandboxPath: 'x/a.pdf', toolName: 'write_file', toolCallId: 'c1' }
// Neither of two files with one base name gets the tool, whose own record then follows as a third
// entry.
test.each([
  ['one name, one file', [{ sandboxPath: 'out/a.pdf' }], ['write_file']],
  [
    'a name that two files share pairs neither',
    [{ sandboxPath: 'out/a.pdf' }, { sandboxPath: 'tmp\\a.pdf' }],
    [undefined, undefined, 'write_file'],
  ],
])('%s', (_what, artifacts, tools) =>
  expect(matchArtifactsToTools({ artifacts, toolArtifacts: [tool] }).map(({ toolName }) => toolName)).toEqual(tools),
)

test('a question shows only files that a tool names', () => {
  expect(matchArtifactsToTools(files, undefined, { requireToolArtifactMatch: true })).toEqual([])
  expect(matchArtifactsToTools(files)).toEqual(files.artifacts)
})

// The second pair stays apart because `download_url` is not an identity field. In the third case
// "old" was replaced by "new", so a late report that knows only "old" is skipped instead of
// counting as another file.
test.each([
  [
    [{ fileId: 1 }, { storageKey: 's' }, { fileId: 1, storageKey: 's', name: 'n' }],
    [{ fileId: 1, storageKey: 's', name: 'n' }],
  ],
  [
    [{ download_url: 'u' }, { download_url: 'u' }],
    [{ download_url: 'u' }, { download_url: 'u' }],
  ],
  [
    [{ fileId: 1, storageKey: 'old' }, { fileId: 1, storageKey: 'new' }, { storageKey: 'old' }],
    [{ fileId: 1, storageKey: 'new' }],
  ],
])('%j folds into %j', (list, folded) => expect(dedupeArtifacts(list)).toEqual(folded))
