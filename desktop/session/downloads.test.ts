/*
 * Checks which name filenameOf takes from a Content-Disposition header: the encoded form goes
 * before the plain one, folders are cut off, a stray percent sign stays, raw bytes are read as
 * UTF-8 or GB18030, and an empty header falls back to the address.
 */
import { expect, test } from 'vitest'
import { filenameOf } from './downloads'

test.each([
  ["attachment; filename=plain.txt; filename*=UTF-8''%E6%8A%A5%E5%91%8A.pdf", '报告.pdf'],
  ['attachment; filename="a b.zip"', 'a b.zip'],
  ['attachment; filename="../../.profile"', '.profile'],
  ['attachment; filename="..\\\\run.exe"', 'run.exe'],
  ['attachment; filename="100%.txt"', '100%.txt'],
  // the bytes as they come: in UTF-8, and as China's computers wrote
  [Buffer.from('attachment; filename="一;二.pdf"').toString('latin1'), '一;二.pdf'],
  ['attachment; filename=\xb1\xa8\xb8\xe6.pdf', '报告.pdf'],
  ['', '文件.bin'],
])('%s gives the name %s', (disposition, name) =>
  expect(filenameOf(disposition, 'https://site.test/files/%E6%96%87%E4%BB%B6.bin?x=1')).toBe(name),
)
