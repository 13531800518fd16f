/** Details of files that tools read, wrote, changed or looked for. */
import { firstArray, firstWords, type Fields } from '../../../conversation'
import { artifactExtension, fieldOf } from '../../files/fileEntries'
import type { FileReadInfo } from '../../../preview'
import { clipBlock } from '../../../shell/texts/clip'
import { bullets, code, entryText, fence, fieldLine, fieldsOf, joinBlocks, pick } from './blocks'

const PATH_NAMES = ['path', 'file_path', 'filePath']
const BINARY_EXTS = 'xlsx xls doc docx ppt pptx pdf zip png jpg jpeg webp gif bmp'.split(' ')
/**
 * Tests for binary content see this many characters from the start, which bounds the work on a
 * large file.
 */
const LOOKED_AT = 6000

/** What changed, from the first list that names it. */
export const changedFiles = (input: Fields, result: Fields): unknown[] =>
  firstArray(result.files_modified, result.filesCreated, result.files, input.files)

/**
 * Entries without a name are dropped before the cut, so they use up no places. With no names left
 * the result is '', and the callers then leave out the whole section.
 */
const nameList = (files: readonly unknown[], most: number): string =>
  bullets(
    files
      .map((file) => entryText(file, 'path'))
      .filter(Boolean)
      .slice(0, most),
  )

/**
 * Shared by the preview text and by the `fileEdit` entry of the details table, which measures the
 * same text to decide whether the preview opens.
 */
export const writtenText = (input: Fields): string => pick(input, 'content', 'text', 'code')

export function formatFileWrite(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  // The path the call asked for comes first; the resolved one from the result stands in when the
  // call named none.
  const path = pick(input, ...PATH_NAMES, 'filename') || pick(result, 'resolved_path', 'path', 'file_path')
  const bytes = fieldOf(result, 'bytes_written', 'bytes')
  const files = nameList(changedFiles(input, result), 6)
  // Clipped before it is fenced: the other way round, the cut could take off the closing fence and
  // the rest of the preview would run on as code.
  const text = fence(clipBlock(writtenText(input), 1800))
  return joinBlocks(
    '### 文件写入完成',
    fieldLine('文件路径', code(path)),
    fieldLine('写入大小', bytes && `${bytes} bytes`),
    files && `**变更文件：**\n${files}`,
    text && `#### 写入内容预览\n\n${text}`,
  )
}

export function formatFileEdit(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  const files = nameList(firstArray(result.files_modified, result.files, input.files), 8)
  // The call's own patch is preferred to the one in the result. An empty patch yields no fence,
  // and the sentence below takes the place of the preview.
  const patch = fence(clipBlock(pick(input, 'patch', 'diff', 'content') || pick(result, 'patch', 'diff'), 2600), 'diff')
  return joinBlocks(
    '### 文件编辑完成',
    files && `**涉及文件：**\n${files}`,
    patch ? `#### 变更预览\n\n${patch}` : '已完成文件编辑，详情可在最终产物或代码 diff 中查看。',
  )
}

const readPath = (input: Fields, result: Fields): string =>
  pick(input, ...PATH_NAMES, 'filename') || pick(result, ...PATH_NAMES)
const linesOf = (result: Fields): string => fieldOf(result, 'lines', 'line_count', 'total_lines')
export const readContent = (result: Fields): string => pick(result, 'content', 'text', 'output', 'result')

export function formatFileRead(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  // When the answer is plain text and has no fields, readContent finds nothing and the answer
  // itself becomes the preview.
  const text = fence(clipBlock(firstWords(readContent(result), answer), 2200))
  return joinBlocks(
    '### 文件读取',
    fieldLine('文件路径', code(readPath(input, result))),
    fieldLine('行数', linesOf(result)),
    text ? `#### 内容预览\n\n${text}` : '文件已读取，本次没有返回可展示的正文内容。',
  )
}

export function formatFileSearch(answer: unknown): string {
  const result = fieldsOf(answer)
  const matches = firstArray(result.matches, result.results, result.files)
  if (matches.length === 0) return '没有找到匹配文件。'
  // At most eight matches are written out, numbered from 1 in the order of the answer.
  const blocks = matches.slice(0, 8).map((match, index) => {
    const fields = fieldsOf(match)
    const line = fieldOf(fields, 'line', 'lineNumber')
    const text = clipBlock(pick(fields, 'content', 'text', 'match'), 260)
    return joinBlocks(
      `### ${index + 1}. ${entryText(match, 'path', 'file', 'filename') || '匹配文件'}`,
      line && `行号：${line}`,
      text && `> ${text.replaceAll('\n', '\n> ')}`,
    )
  })
  // The total reported by the tool wins over the length of the list, so the heading may say 120
  // while eight matches follow.
  const count = fieldOf(result, 'total_count', 'total') || matches.length
  return joinBlocks(`### 找到 ${count} 个相关结果`, ...blocks)
}

/**
 * The first match wins, so 'zip' must stay last: xlsx, docx and pptx files are zip packages too
 * and would otherwise all be called 'zip'. The optional digits and bar let a numbered first line
 * through, so "1|%PDF-" is still a pdf.
 */
const CONTAINERS: readonly (readonly [string, RegExp])[] = [
  ['xlsx', /xl\/(?:workbook|worksheets|sharedStrings|styles)\.xml/i],
  ['docx', /word\/document\.xml/i],
  ['pptx', /ppt\/(?:presentation|slides\/slide\d+)\.xml/i],
  ['pdf', /^\s*(?:\d+\|)?\s*%PDF-/],
  // as bytes, or as the escapes of a text that was written down
  // oxlint-disable-next-line no-control-regex
  ['zip', /^\s*(?:\d+\|)?\s*PK(?:[\u0003\u0005\u0007]|\\(?:u000|x0)[357])/],
]

/** What kind of package a text is, that should have been read as one. */
export const sniffContainerKind = (text: string): string =>
  CONTAINERS.find(([, pattern]) => pattern.test(text.slice(0, LOOKED_AT)))?.[0] ?? ''

// oxlint-disable-next-line no-control-regex
const BINARY_SIGNS = /docProps\/|_rels\/|Content_Types\]\.xml|[\u0000-\u0008\u000B\u000C\u000E-\u001F]|\\u000[0-8bcef]/i

/**
 * A few undecodable characters are tolerated: two replacement characters split the text into 3
 * parts and pass, three split it into 4 and mark it as binary.
 */
const looksBinary = (text: string): boolean =>
  sniffContainerKind(text) !== '' ||
  BINARY_SIGNS.test(text.slice(0, LOOKED_AT)) ||
  text.slice(0, LOOKED_AT).split('\uFFFD').length > 3

export function buildFileReadInfo(input: Fields, answer: unknown): FileReadInfo {
  const result = fieldsOf(answer)
  // Facts about the file are taken from the result first and from the call second, unlike
  // readPath, which prefers the call.
  const either = (...names: string[]): string => fieldOf(result, ...names) || fieldOf(input, ...names)
  const content = firstWords(readContent(result), answer)
  const names = ['filename', 'fileName', 'name']
  const named =
    pick(result, ...names) || pick(input, ...names) || pick(result, ...PATH_NAMES) || pick(input, ...PATH_NAMES)
  // Keeps the last part that is not empty, with either kind of slash: "src/lib/" gives "lib". A
  // name made of slashes alone is kept as it is, and a missing one gets the general label.
  const name = named.split(/[/\\]/).findLast(Boolean) || named || '文件'
  const mimeType = either('mimeType', 'mime_type', 'contentType', 'content_type')
  const byName = artifactExtension(name, mimeType)
  // A reported type beats the content, and the content beats the name. A "report.txt" without a
  // reported type whose text begins with "%PDF-" becomes 'pdf', and is therefore treated as binary
  // below.
  const ext =
    either('fileType', 'file_type').toLowerCase() ||
    sniffContainerKind(content) ||
    (byName === 'default' ? 'txt' : byName)
  const links = {
    previewUrl: either('previewUrl', 'preview_url'),
    downloadUrl: either('downloadUrl', 'download_url', 'url', 'attachmentUrl', 'attachment_url'),
    storageKey: either('storageKey', 'storage_key'),
  }
  const bytes = either('bytes', 'size')
  const isBinary = BINARY_EXTS.includes(ext) || looksBinary(content)
  // In `raw` the later entries win: the result overrides the call, and the values worked out above
  // override both, so its readers see the same name, type and links as the fields beside it.
  return {
    path: readPath(input, result),
    lines: linesOf(result),
    content,
    name,
    ext,
    mimeType,
    bytes,
    ...links,
    isBinary,
    binaryReason: isBinary ? '这是二进制文件，不能按文本方式展示。' : '',
    raw: {
      ...input,
      ...result,
      ...links,
      storage_key: links.storageKey,
      filename: name,
      mimeType,
      fileType: ext,
      bytes,
    },
  }
}
