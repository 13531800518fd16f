/*
 * Checks the speed measurement over time and the text for the states of an upload, with records
 * made from one default.
 */
import { expect, test } from 'vitest'
import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import { nextSample, stateText } from './uploadRules'

/**
 * With 10MB as the size, progress reads straight as megabytes: 0.3 is 3MB.
 */
const file = (fields: Partial<UploadFileRecord>): UploadFileRecord => ({
  fileUid: 'a',
  fileName: 'a.mp3',
  fileSize: '10MB',
  progress: 0,
  uploadStatus: FILE_STATUS.UPLOAD,
  fileId: null,
  fileUrl: '',
  ...fields,
})

test('tells how fast a file is sent, and keeps that between two pieces', () => {
  const first = nextSample(undefined, file({ progress: 0.15 }), 0)
  // From 1.5MB to 3MB in 1000 ms gives 1.5MB a second.
  const second = nextSample(first, file({ progress: 0.3 }), 1000)
  expect(stateText(file({ progress: 0.3 }), second.speed)).toBe('1.50MB/s-3.00MB，共10MB，上传中')
  // No new bytes have come after 8 more seconds, so the last speed stands instead of dropping to
  // 0.
  expect(nextSample(second, file({ progress: 0.3 }), 9000).speed).toBe(second.speed)
})

// In the third row the `fileId` outweighs a progress of 0.9: the file counts as processed, no
// longer as being sent.
test.each([
  [{ uploadStatus: FILE_STATUS.PEDDING }, '等待上传'],
  [{ progress: 0.3 }, '3.00MB，共10MB，上传中'],
  [{ progress: 0.9, fileId: 1 }, '解析中...'],
  [{ uploadStatus: FILE_STATUS.FAIL }, '文档解析错误'],
  [{ uploadStatus: FILE_STATUS.FAIL, errorMsg: '内容无法识别' }, '内容无法识别'],
])('%o reads %s', (fields, text) => expect(stateText(file(fields))).toBe(text))
