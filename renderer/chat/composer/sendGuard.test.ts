/*
 * Fixes the order in which judgeSend weighs its facts, and how uploadState sums up a list of
 * files. Each row changes a few facts of a question that could be sent, so the verdict comes from
 * that change.
 */
import { expect, test } from 'vitest'
import { FILE_STATUS } from '../../../shared/files'
import { judgeSend, uploadState, type SendFacts } from './sendGuard'

const plain: SendFacts = {
  isEnabled: true,
  isAnswering: false,
  capability: { buttonsName: '', buttonsType: 0 },
  text: '你好',
  hasPictures: false,
  isUploading: false,
  hasFailed: false,
  hasTaskValues: true,
  isMatchingWriting: false,
}
const pictures = { buttonsName: 'image_generation', buttonsType: 4 }
/**
 * Leaves out isMatchingWriting, which comes before a running answer and would turn the expected
 * "wait" into "matchingWriting".
 */
const everythingWrong = { isAnswering: true, isUploading: true, hasFailed: true, hasTaskValues: false }

// Missing text counts only with a capability: a blank one gives "empty" for image_generation,
// while the plain base is sent without any text.
test.each<[string, Partial<SendFacts>, ReturnType<typeof judgeSend>]>([
  ['a plain question', {}, 'send'],
  ['a closed conversation, whatever else is wrong', { ...everythingWrong, isEnabled: false }, 'recover'],
  ['a running answer before anything that could be told', everythingWrong, 'wait'],
  ['the writing configuration is being matched', { isMatchingWriting: true, isAnswering: true }, 'matchingWriting'],
  ['a running upload before a failed one', { isUploading: true, hasFailed: true }, 'uploading'],
  ['a failed upload', { hasFailed: true }, 'failedUpload'],
  ['nothing typed for a capability', { capability: pictures, text: ' ' }, 'empty'],
  ['nothing typed, but a picture', { capability: pictures, text: '', hasPictures: true }, 'send'],
  ['nothing typed at all, which the chat page judges', { text: '' }, 'send'],
  ['a choice is missing', { capability: pictures, hasTaskValues: false }, 'missingValues'],
])('%s', (_why, change, expected) => expect(judgeSend({ ...plain, ...change })).toBe(expected))

const { PEDDING, SUCCESS, FAIL, CANCELLED } = FILE_STATUS
// A cancelled upload counts as still uploading, and a file that was uploaded but has a failed
// fileStatus counts as failed.
test.each([
  [[], false, false],
  [[{ uploadStatus: SUCCESS }], false, false],
  [[{ uploadStatus: SUCCESS }, { uploadStatus: PEDDING }], true, false],
  [[{ uploadStatus: CANCELLED }], true, false],
  [[{ uploadStatus: SUCCESS, fileStatus: FAIL }], false, true],
])('files %o: uploading %s, failed %s', (files, isUploading, hasFailed) =>
  expect(uploadState(files)).toEqual({ isUploading, hasFailed }),
)
