/*
 * Two tables pin down the upload rules of the different places: how many of the chosen files are
 * taken and what the user is told, and then which use a file is put to, given the place and its
 * name.
 */
import { expect, test } from 'vitest'
import { CHAT_TYPE } from '../../shared/files'
import { judgeFiles, type UploadFacts } from './judgeFiles'
import { businessTypeOf, type UploadType } from './uploadTypes'

const MB = 1024 * 1024
/**
 * One byte each unless a row says otherwise, so that size matters only where it is meant to.
 */
const files = (count: number, name = 'a.pdf', size = 1) => Array.from({ length: count }, () => ({ name, size }))

// Columns: place, chosen files, facts, number taken, refusals. Limits are inclusive: 100 files
// pass and 101 are all refused, 100 MB passes and one byte more doesn't. A wrong kind or size
// costs only the file concerned, so 2 PDFs beside 3 programs are still taken.
test.each<[UploadType, { name: string; size: number }[], Partial<UploadFacts>, number, string[]]>([
  ['AllFiles', files(100), {}, 100, []],
  ['AllFiles', files(101), {}, 0, ['最多上传100个文件']],
  ['AllFiles', [...files(1, 'a.webp'), ...files(1, 'a.xls')], {}, 2, []],
  ['AllFiles', files(1), { listed: 100 }, 0, ['最多上传100个文件']],
  ['AllFiles', [...files(2), ...files(3, 'a.exe')], {}, 2, ['请上传正确格式的文件']],
  ['AllFiles', [...files(1, 'a.mp4', 1.2 * 1024 * MB), ...files(1, 'b.mp4', 900 * MB)], {}, 1, ['单个视频不得超过1G']],
  ['AllFiles', files(1, '没有扩展名'), {}, 0, ['请上传正确格式的文件']],
  ['AllFiles', files(1), { isDayOver: true }, 0, ['每日上传文件数量超出限制']],
  ['AllFiles', files(1, 'a.md'), { limits: { acceptFile: '.pdf,.txt' } }, 0, ['暂只支持添加pdf/txt文件']],
  [
    'MultiDocument',
    [...files(1, 'a.pdf', 100 * MB), ...files(1, 'b.pdf', 100 * MB + 1)],
    {},
    1,
    ['单个文档不得超过100M'],
  ],
  ['MultiDocument', files(1, 'a.pdf', 11 * MB), { isWriting: true }, 0, ['单个文档不得超过10M']],
  ['MultiDocumentone', files(1, 'a.pdf', 11 * MB), {}, 0, ['单个文件不得超过10M']],
  ['MultiDocumentone', files(1), { listed: 1, isThesis: true }, 0, ['最多上传1篇论文']],
  ['ContractImg', files(21, 'a.png'), {}, 0, ['最多上传20张图片']],
  ['customDocument', files(1), { listed: 1, limits: { fileNumLimit: 1 } }, 0, ['最多上传1个文件']],
])('%s of %j with %j: %i taken', (type, chosen, facts, taken, refusals) => {
  // A row's own `listed` overrides the 0, because its facts are spread last.
  const judgement = judgeFiles(type, chosen, { listed: 0, ...facts })
  expect(judgement.taken).toHaveLength(taken)
  expect(judgement.refusals).toEqual(refusals)
})

// In "AllFiles" the extension decides, whatever its case, and jpg and jpeg differ. The last two
// rows give the same name different uses, by the place alone.
test.each<[UploadType, string, CHAT_TYPE | undefined]>([
  ['AllFiles', 'a.PPTX', CHAT_TYPE.MultiDocument],
  ['AllFiles', 'a.mp3', CHAT_TYPE.LongAudio],
  ['AllFiles', 'a.jpg', CHAT_TYPE.OCR],
  ['AllFiles', 'a.jpeg', CHAT_TYPE.Contract],
  ['AllFiles', 'a.xlsx', CHAT_TYPE.DataAnalysis],
  ['AllFiles', 'a.csv', undefined],
  ['DocBot', 'a.pdf', CHAT_TYPE.DocBot],
  ['ContractFile', 'a.pdf', CHAT_TYPE.Contract],
])('%s: %s is used as %s', (type, name, kind) => expect(businessTypeOf(type, name)).toBe(kind))
