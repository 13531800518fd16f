/*
 * Checks how loose file records become entries, and what the gallery, the cards, the shelf and the
 * search for a read file make of them. The gallery, card and shelf cases build their entries
 * through collectConversationFiles, so a change to merging or naming there can fail them too.
 */
import { expect, test } from 'vitest'
import { findConversationFileForRead } from './openTaskFile'
import {
  artifactExtension,
  artifactFileExt,
  collectConversationFiles,
  extensionFromUrl,
  formatArtifactBytes,
} from './fileEntries'
import { groupEntriesByType, planArtifactGallery } from './galleryPlan'
import { cardTexts } from './gallery/artifactTypes'
import { buildShelfTree, countFiles, findFolder } from './shelf/shelfTree'

test('a file that two messages report is listed once, as first reported', () => {
  // Both messages carry the same record. The expected id is made of the first message's id, the
  // key and the place in its list; m2 leaves no trace.
  const artifacts = [{ storageKey: 'k', filename: 'a.pdf' }]
  const message = (id: string) => ({ id, role: 'assistant', content: '', artifacts }) as const
  const entries = collectConversationFiles([message('m1'), message('m2')])
  expect(entries).toMatchObject([{ id: 'artifact_m1_k_0', name: 'a.pdf', ext: 'pdf' }])
})

test('a file that is reported by its id, by its key and by both is one file', () => {
  // The first two reports have nothing in common until the third names both, so the merge must
  // also work when the link comes last.
  const reports = [{ fileId: 1 }, { storageKey: 'k' }, { fileId: 1, storageKey: 'k', filename: 'a.pdf' }]
  expect(collectConversationFiles([], reports)).toMatchObject([{ name: 'a.pdf', raw: { fileId: 1, storageKey: 'k' } }])
})

test.each([
  ['https://f.test/report.PDF?sign=a.b#c', 'pdf'],
  ['https://f.test/%E5%9B%BE.png', 'png'],
  ['name', ''],
])('extension in %s: %j', (address, extension) => expect(extensionFromUrl(address)).toBe(extension))

// The long type is recognised by "sheet". For an attachment "text/csv" falls through to the "text"
// rule, while produced files have a rule for csv.
test('attachments and produced files read a type differently', () => {
  expect(artifactExtension('data', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')).toBe('xlsx')
  expect(artifactExtension('chart', 'text/csv')).toBe('txt')
  expect(artifactFileExt({ contentType: 'text/csv' }, 'chart')).toBe('csv')
})

test.each([
  [1536, '1.5 KB'],
  [1_048_576, '1.0 MB'],
  [0, ''],
  [undefined, ''],
])('%s bytes: %j', (bytes, text) => expect(formatArtifactBytes(bytes)).toBe(text))

/**
 * A star at the end marks a primary file and is taken off its name: "a.png*" becomes a.png with
 * isPrimary true.
 */
const files = (...names: string[]) =>
  collectConversationFiles(
    [],
    names.map((name) => ({ name: name.replace('*', ''), isPrimary: name.endsWith('*') })),
  )

// Two primary files of three leave 1 hidden. Without a primary nothing is visible, and the single
// file counts as hidden.
test.each([
  [
    ['a.png*', 'b.jpg*', 'c.pdf'],
    { mode: 'multiple_primary_mixed_type', useImagePrimaryPreview: true, usePrimaryTrack: false, hiddenCount: 1 },
  ],
  [['a.docx'], { mode: 'no_primary', visibleFiles: [], hiddenCount: 1, canToggleSecondary: true }],
  [['a.docx*'], { mode: 'single_primary', usePrimaryTrack: true, hiddenCount: 0 }],
])('gallery of %j', (names, plan) => expect(planArtifactGallery(files(...names), false)).toMatchObject(plan))

// The files go in with the unknown one first, so the expected order can only come from the kinds.
test('files are grouped by kind, the unknown last', () =>
  expect(groupEntriesByType(files('x.bin', 'a.pdf', 'b.png')).map(({ key }) => key)).toEqual(['image', 'pdf', 'other']))

// Only the named fields are compared, so a case may leave out meta or action. A sheetCount of 0
// wins over the two listed sheets, and the card then shows no count.
test.each([
  [
    { name: 'a.pptx', slideCount: 12 },
    { meta: 'PPTX · 12 页幻灯片', action: '点击查看' },
  ],
  [{ name: 'a.ppt', pages: 3 }, { meta: 'PPT · 3 页' }],
  [{ name: 'a.xlsx', sheets: [{}], bytes: 2048 }, { meta: 'XLSX · 1 个工作表 · 2.0 KB' }],
  [{ name: 'a.xlsx', sheetCount: 0, sheets: [{}, {}] }, { meta: 'XLSX' }],
  [{ name: 'report' }, { meta: 'FILE' }],
  [{ name: 'a.b.md' }, { action: '查看全文' }],
])('the card of %j', (artifact, texts) =>
  expect(cardTexts(collectConversationFiles([], [artifact])[0]!)).toMatchObject(texts),
)

test('the shelf keeps the folders of the task, five deep at most', () => {
  // A leading "workspace" is dropped, so a.png and b.png meet in "out", which counts 2. The last
  // path is deeper than the limit: folders 6 and 7 go, and c.txt lies in folder 5.
  const paths = ['workspace/report.md', 'workspace/out/a.png', 'out/b.png', '1/2/3/4/5/6/7/c.txt']
  const root = buildShelfTree(
    collectConversationFiles(
      [],
      paths.map((sandboxPath) => ({ sandboxPath })),
    ),
  )
  expect(root.files.map(({ name }) => name)).toEqual(['report.md'])
  expect(root.folders.map((folder) => [folder.name, countFiles(folder)])).toEqual([
    ['out', 2],
    ['1', 1],
  ])
  expect(findFolder(root, ['1', '2', '3', '4', '5'])?.files).toHaveLength(1)
  expect(findFolder(root, ['out', 'gone'])).toBeUndefined()
})

/**
 * Only the first file has a path, so the second can be found by its name alone.
 */
const stored = [
  { storageKey: 'k1', filename: 'Report.pdf', sandboxPath: '/workspace/out/Report.pdf' },
  { storageKey: 'k2', filename: 'notes.md' },
]
// Paths match whatever their case. The name is empty in these cases and has to come from the path.
// A report.txt leads to Report.pdf, but a report.xlsx does not.
test.each([
  ['by its path', { path: '/WORKSPACE/out/report.pdf', name: '', ext: 'pdf' }, 'k1'],
  ['by its name', { path: 'tmp/notes.md', name: '', ext: 'md' }, 'k2'],
  ['its extracted text', { path: 'report.txt', name: '', ext: 'txt' }, 'k1'],
  ['not one of another kind', { path: 'report.xlsx', name: '', ext: 'xlsx' }, undefined],
])('the file that a tool read: %s', (_how, read, key) =>
  expect(findConversationFileForRead(read, [], stored)?.raw.storageKey).toBe(key),
)
