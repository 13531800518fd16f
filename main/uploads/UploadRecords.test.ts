/*
 * Tests the list of uploads through its public methods and reads the result as keys, the newest
 * first. Every test starts from the same four records, sent by two pages, so the expected lists
 * show what went and whether the order held.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import { UploadRecords } from './UploadRecords'

const file = (fileUid: string, fields: Partial<UploadFileRecord> = {}): UploadFileRecord => ({
  fileUid,
  fileName: `${fileUid}.pdf`,
  fileSize: '1MB',
  progress: 1,
  uploadStatus: FILE_STATUS.SUCCESS,
  fileId: null,
  fileUrl: '',
  ...fields,
})
const onChanged = vi.fn()
let records: UploadRecords
const keys = () => records.newestFirst.map(({ fileUid }) => fileUid)

// `document` and `film` both bear the number 123, but one as `fileId` and the other as `linkId`.
// Taken in this order, they read elsewhere, running, film, document.
beforeEach(() => {
  records = new UploadRecords(onChanged)
  records.take(file('document', { fileId: 123 }), 1)
  records.take(file('film', { linkId: 123, fileId: 7 }), 1)
  records.take(file('running', { uploadStatus: FILE_STATUS.UPLOAD, progress: 0.4 }), 1)
  records.take(file('elsewhere', { uploadStatus: FILE_STATUS.PEDDING, progress: 0 }), 2)
})

// As soon as one side has a `linkId`, only link numbers are compared. So 123 as a `fileId` hits
// the document alone, and as a `linkId` the film alone.
test.each([
  ['by its number, as text', file('', { fileId: '123' }), ['elsewhere', 'running', 'film']],
  ['by a film’s own number', file('', { linkId: 123 }), ['elsewhere', 'running', 'document']],
  [
    'by the key under which the service keeps it',
    file('', { fileBusinessKey: 'film' }),
    ['elsewhere', 'running', 'document'],
  ],
  ['that is unknown', file(''), ['elsewhere', 'running', 'film', 'document']],
])('a deleted file %s', (_how, gone, left) => {
  records.remove([gone])
  expect(keys()).toEqual(left)
})

test('a deleted file stays deleted when the service’s word on it comes late', () => {
  records.remove([file('film')])
  // `renew` replaces only what is still listed; `take` would bring the film back.
  records.renew(file('film'))
  records.renew(file('document', { progress: 0.9 }))
  expect(keys()).toEqual(['elsewhere', 'running', 'document'])
  expect(records.newestFirst.at(-1)?.progress).toBe(0.9)
})

test('a change keeps the place; given up uploads go, also those of a page that is gone', () => {
  // A failed upload keeps its entry and its place, while a cancelled one is removed.
  records.take(file('document', { uploadStatus: FILE_STATUS.FAIL }), 1)
  records.take(file('elsewhere', { uploadStatus: FILE_STATUS.CANCELLED }), 2)
  expect(keys()).toEqual(['running', 'film', 'document'])
  // Page 1 sent all three that are left, yet only `running` goes: it is unfinished and has no
  // number from the service.
  records.endOf(1)
  expect(keys()).toEqual(['film', 'document'])
  records.renew(file('film', { uploadStatus: FILE_STATUS.CANCELLED }))
  expect(keys()).toEqual(['document'])
})

test('after several were deleted, the newest files of the space stand behind those on their way', () => {
  // The finished film and document give way to the given files. `running` is in both lists and
  // stays once, as the record already held, so its progress isn't overwritten.
  records.replaceFinished([file('newest'), file('', { fileBusinessKey: 'x' }), file('running'), file('older')])
  expect(keys()).toEqual(['elsewhere', 'running', 'newest', 'older'])
})
