/** Details of code that was run, and of what runs in the background. */
import { firstWords, type Fields } from '../../../conversation'
import type { ToolExecution } from '../../../preview'
import { clipBlock, clipLine } from '../../../shell/texts/clip'
import { bullets, code, fence, fieldLine, fieldsOf, joinBlocks, pick } from './blocks'
import { fieldOf } from '../../files/fileEntries'

/**
 * Tried from top to bottom, and the first pattern that fits any line of the code decides. "npm
 * test" fits neither of the first two and becomes 'bash'.
 */
const LANGUAGES: readonly (readonly [string, RegExp])[] = [
  ['javascript', /^[ \t]*(?:(?:const|let|var|import)\b|require\(|console\.)/m],
  ['python', /^[ \t]*(?:def |from |print\(|python\b)/m],
  ['bash', /^[ \t]*(?:node|npm|yarn|pnpm|bash|sh)\b/m],
]
/**
 * A language named in the call is taken as it is; guessing starts when there is none, and 'text'
 * is the end of the line.
 */
const languageOf = (input: Fields, text: string): string =>
  pick(input, 'language', 'lang') || (LANGUAGES.find(([, pattern]) => pattern.test(text))?.[0] ?? 'text')

const NOISE = /preencoded.*\.(?:png|jpe?g|gif|webp)|^!\[[^\]]*\]\([^)]*\)$|^Notes:?$/i
/**
 * Lines are trimmed before the test, since the anchored parts of NOISE must match a whole line.
 * The output loses its indentation and its blank lines in the process.
 */
const cleanOutput = (text: string): string =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '' && !NOISE.test(line))
    .join('\n')

export function readExecution(input: unknown, answer: unknown): ToolExecution {
  const [given, result] = [fieldsOf(input), fieldsOf(answer)]
  // Falls back to the whole input, which covers code handed over as a bare string instead of in a
  // field.
  const text = firstWords(pick(given, 'code', 'script', 'command', 'cmd', 'input', 'content'), input)
  return {
    code: text,
    language: languageOf(given, text),
    output: cleanOutput(firstWords(pick(result, 'stdout', 'output', 'result', 'content'), answer)),
    error: cleanOutput(pick(result, 'stderr', 'error', 'message')),
  }
}

export function formatCodeRun({ code: text, language, output }: ToolExecution): string {
  // With code present the detail shows the code alone. Output and errors are not lost: they travel
  // in the `execution` record that the details table returns beside this text.
  if (text) return joinBlocks('### 执行代码', fence(clipBlock(text, 2600), language))
  const lines = output.split('\n').filter(Boolean).slice(0, 6)
  return joinBlocks(
    '### 执行完成',
    '这条记录没有保存可展示的原始代码，已隐藏冗长运行日志。',
    lines.length > 0 && `#### 输出摘要\n${bullets(lines.map((line) => clipLine(line, 96)))}`,
    '新的代码工具调用会优先展示实际执行的代码。',
  )
}

export function formatBackgroundTool(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  // Clipped before `code` adds its backticks, so the closing one survives. An empty command stays
  // '' through both and its line disappears.
  const command = clipLine(pick(input, 'command', 'cmd') || pick(result, 'command', 'cmd'), 220)
  const output = fence(clipBlock(pick(result, 'output', 'stdout', 'content'), 1600))
  const blocks = [
    fieldLine('命令', code(command)),
    fieldLine('进程', fieldOf(result, 'pid', 'process_id')),
    fieldLine('状态', pick(result, 'status', 'state')),
    output && `#### 输出\n\n${output}`,
  ]
  const hasAny = blocks.some(Boolean)
  return joinBlocks('### 后台工具', ...(hasAny ? blocks : ['后台工具已处理完成，本次没有更多可展示信息。']))
}
