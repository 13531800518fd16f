/*
 * Checks how the files of questions and answers are read out of records that name the same thing
 * in different fields. Literal records go in, and the lists or props that come out are compared:
 * duplicates must fall together, names must be found or derived, and files without an address must
 * survive. The cases share no data, so each can be changed alone.
 */
import { expect, test } from 'vitest'
import type { ChatQuestionRecord } from '../records'
import { buildNewLineAttachmentProps, collectRecoverAttachments } from './attachmentProps'
import { collectAttachmentList } from './attachmentList'
import { normalizeTurnAttachments } from './turnAttachments'

test('files travel once each, named as well as is known', () => {
  // u1 stands in two records and u2 comes again in the second argument, yet each is listed once,
  // under the name a.pdf. The third name is the last part of the path, decoded; the slash in its
  // query must not count.
  const records = [
    { name: 'a.pdf', fileUrl: 'u1, u2' },
    { fileUrl: 'u1' },
    { url: 'https://f.test/%E5%9B%BE.png?a=/b' },
  ]
  expect(collectAttachmentList(records, { fileList: [{ fileUrl: 'u2' }], fileUrl: 'u3' })).toEqual([
    { fileName: 'a.pdf', fileUrl: 'u1' },
    { fileName: 'a.pdf', fileUrl: 'u2' },
    { fileName: '图.png', fileUrl: 'https://f.test/%E5%9B%BE.png?a=/b' },
    { fileName: '', fileUrl: 'u3' },
  ])
})

test('stored files without an address stay, but have nothing to open', () => {
  // A lone percent sign is no valid escape, so the name has to come through undecoded, with only
  // its query cut off.
  const artifacts = [{ name: 'x' }, { sandbox_path: '/tmp/100%.csv?v=1' }]
  expect(buildNewLineAttachmentProps({ artifacts })).toMatchObject({
    artifacts,
    url: '/tmp/100%.csv?v=1',
    chatFileList: [{ fileName: '100%.csv' }],
  })
  expect(buildNewLineAttachmentProps({ fileList: [{ name: 'x' }] })).toEqual({ artifacts: [{ name: 'x' }] })
  expect(buildNewLineAttachmentProps({})).toEqual({})
})

test.each<[string, Partial<ChatQuestionRecord>, object[]]>([
  [
    'a picture named in three fields is one picture',
    {
      type: 1,
      url: 'https://f.test/a.png,https://f.test/b.png',
      chatFileList: [{ url: 'https://f.test/a.png', fileSize: 12 }],
      imageFileList: [{ fileUrl: 'https://f.test/a.png', fileName: '图', contentType: 'image/png' }],
    },
    [
      { filename: '图', contentType: 'image/png', previewUrl: 'https://f.test/a.png', bytes: 12, chatId: 7 },
      { filename: 'b.png', previewUrl: 'https://f.test/b.png', downloadUrl: 'https://f.test/b.png' },
    ],
  ],
  ['produced files come alone', { artifacts: [{ storageKey: 'x/y.md' }], chatFileList: [{}] }, [{ filename: 'y.md' }]],
])('%s', (_what, request, expected) => {
  const attachments = normalizeTurnAttachments({ origin: 'req', message: '', chatId: 7, ...request })
  expect(attachments).toMatchObject(expected)
  expect(attachments).toHaveLength(expected.length)
  // The numeric size of 12 in the first case has moved to bytes, because fileSize is kept for
  // display texts.
  expect(attachments[0]).not.toHaveProperty('fileSize')
})

// An address in fileList keeps v out; when the only one there is blank, attachments are used
// instead.
test.each([
  [{ fileList: [{ fileUrl: ' u ', fileName: 'n' }], fileUrl: 'v' }, [{ fileName: 'n', fileUrl: 'u' }]],
  [{ fileList: [{ fileUrl: ' ' }], attachments: [{ url: 'u' }] }, [{ fileName: '', fileUrl: 'u' }]],
  [
    { fileUrl: 'u, v' },
    [
      { fileName: '', fileUrl: 'u' },
      { fileName: '', fileUrl: 'v' },
    ],
  ],
])('files of a running answer in %j', (data, files) => expect(collectRecoverAttachments(data)).toEqual(files))
