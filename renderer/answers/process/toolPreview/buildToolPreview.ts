/*
 * Turns a tool message into the preview shown for it: a Markdown detail, its kind, whether it can
 * be opened, and for code runs and file reads a structured record as well. The message is parsed
 * once into a ToolCall, its normalised name picks a class, and that class's entry in the table
 * builds the rest from the parsed call. Failures of some classes bypass the table and get one
 * common failure text. Tools without a class end in a plain text or JSON view.
 */
import {
  firstArray,
  firstWords,
  isLongText,
  parseToolPayload,
  stringifyValue,
  unwrapToolResult,
  type TaskHelperMessage,
  asFields,
  type Fields,
} from '../../../conversation'
import type { ToolPreview } from '../../../preview'
import { clipBlock } from '../../../shell/texts/clip'
import { isPreviewableExt } from '../../../shell/utilities/fileKinds'
import { fence, fieldsOf, joinBlocks, pick } from './blocks'
import {
  buildFileReadInfo,
  changedFiles,
  formatFileEdit,
  formatFileRead,
  formatFileSearch,
  formatFileWrite,
  writtenText,
} from './fileDetails'
import {
  formatAudioTool,
  formatDelegation,
  formatImageGeneration,
  formatMemory,
  formatPlan,
  formatSessionSearch,
  formatSkillDocument,
  formatToolFailure,
  foundSessions,
  memoryHits,
  skillText,
} from './otherDetails'
import { formatBackgroundTool, formatCodeRun, readExecution } from './runDetails'
import { formatBrowser, formatWebSearch } from './searchDetails'
import { normalizeToolName, type ToolClass, toolClassOf } from './toolClasses'

/**
 * The arguments are kept twice because `input` is an empty object when asFields finds no fields in
 * them, while `given` still holds them, for instance as a bare command string.
 */
interface ToolCall {
  name: string
  /** As given, and as fields. */
  given: unknown
  input: Fields
  answer: unknown
  result: Fields
  isError: boolean
}
type Details = Pick<ToolPreview, 'detail' | 'kind' | 'canOpen' | 'execution' | 'fileRead'>

/** What the tool was given. */
export function toolInput({ tool, metadata }: TaskHelperMessage): unknown {
  const call = asFields(tool?.toolCalls?.[0])
  const called = asFields(call?.function)
  // Tried in this order. An empty string counts as present and ends the search, because just
  // undefined and null are passed over.
  const values = [metadata?.toolInput, called?.arguments, called?.input, call?.arguments, call?.input]
  return parseToolPayload(values.find((value) => value !== undefined && value !== null) ?? '')
}

function readCall(message: TaskHelperMessage): ToolCall {
  const { tool, content, error } = message
  const given = toolInput(message)
  const answer = unwrapToolResult(parseToolPayload(content))
  const result = fieldsOf(answer)
  // One sign is enough. `success` must be exactly false, so a result without that field is no
  // failure, and an `error` field counts when firstWords finds text in it.
  const isError =
    Boolean(error) || Boolean(tool?.isError) || result.success === false || firstWords(result.error) !== ''
  return { name: normalizeToolName(tool?.toolName ?? ''), given, input: fieldsOf(given), answer, result, isError }
}

/** Kinds whose failures say only why, whatever they would have shown. */
const FAIL_ALIKE: readonly (ToolClass | undefined)[] = [
  'webSearch',
  'browser',
  'fileRead',
  'fileEdit',
  'fileSearch',
  undefined,
]

const whenLong = (kind: ToolPreview['kind'], detail: string, isError: boolean): Details => ({
  detail,
  kind,
  canOpen: isError || isLongText(detail, 220),
})

/**
 * Typed by ToolClass, so a class added to TOOL_CLASSES does not compile until it has an entry
 * here. Classes outside FAIL_ALIKE also arrive here after a failure, so their entries must deal
 * with `isError` themselves.
 */
const details: Record<ToolClass, (call: ToolCall) => Details> = {
  skill: ({ answer, isError }) => ({
    detail: formatSkillDocument(answer),
    kind: 'document',
    canOpen: isError || skillText(answer).length > 180,
  }),
  webSearch: ({ input, answer }) => ({
    detail: clipBlock(formatWebSearch(input, answer), 3200),
    kind: 'search',
    canOpen: true,
  }),
  browser: ({ input, answer, result }) => {
    const detail = formatBrowser(input, answer)
    const hasLinks = firstArray(result.links, result.results, result.items).length > 0
    const canOpen = hasLinks || isLongText(detail, 220) || pick(result, 'url') !== '' || pick(input, 'url') !== ''
    return { detail, kind: 'browser', canOpen }
  },
  // A finished analysis can be opened whatever its length; a failed one takes the kind 'error', as
  // the FAIL_ALIKE classes do in buildToolPreview.
  vision: ({ name, answer, result, isError }) =>
    isError
      ? { detail: formatToolFailure(name, answer), kind: 'error', canOpen: true }
      : {
          detail: joinBlocks(
            '### 图像分析结果',
            pick(result, 'analysis', 'result', 'content') || stringifyValue(answer),
          ),
          kind: 'document',
          canOpen: true,
        },
  code: ({ given, answer, isError }) => {
    // Takes `given`, not `input`, so that code passed as a bare string is still found.
    const execution = readExecution(given, answer)
    const hasAny = [execution.code, execution.output, execution.error].some(Boolean)
    return { detail: formatCodeRun(execution), kind: 'terminal', canOpen: isError || hasAny, execution }
  },
  fileRead: ({ input, answer }) => {
    const fileRead = buildFileReadInfo(input, answer)
    const { previewUrl, downloadUrl, storageKey, isBinary, ext, content } = fileRead
    const hasLink = [previewUrl, downloadUrl, storageKey].some(Boolean)
    // A binary file opens even without a link. A short text without a link stays closed, since the
    // detail already shows it.
    const canOpen = isBinary || (isPreviewableExt(ext) && hasLink) || isLongText(content, 180)
    return { detail: formatFileRead(input, answer), kind: 'file', canOpen, fileRead }
  },
  fileEdit: ({ name, input, answer, result }) => {
    const isWritten = name === 'write_file' || name === 'create_file'
    const canOpen = changedFiles(input, result).length > 1 || isLongText(writtenText(input), 180)
    return { detail: (isWritten ? formatFileWrite : formatFileEdit)(input, answer), kind: 'file', canOpen }
  },
  fileSearch: ({ answer, result }) => ({
    detail: formatFileSearch(answer),
    kind: 'file',
    canOpen: firstArray(result.matches, result.results, result.files).length > 0,
  }),
  picture: ({ input, answer, isError }) => ({
    detail: formatImageGeneration(input, answer),
    kind: 'document',
    canOpen: isError,
  }),
  memory: ({ input, answer, result, isError }) => {
    const detail = formatMemory(input, answer)
    return { detail, kind: 'memory', canOpen: isError || memoryHits(result).length > 0 || isLongText(detail, 240) }
  },
  session: ({ input, answer, result, isError }) => ({
    detail: formatSessionSearch(input, answer),
    kind: 'memory',
    canOpen: isError || foundSessions(result).length > 0,
  }),
  plan: ({ input, answer, isError }) => ({ detail: formatPlan(input, answer), kind: 'plan', canOpen: isError }),
  delegation: ({ input, answer, isError }) => whenLong('plan', formatDelegation(input, answer), isError),
  background: ({ input, answer, isError }) => whenLong('terminal', formatBackgroundTool(input, answer), isError),
  audio: ({ input, answer, isError }) => whenLong('media', formatAudioTool(input, answer), isError),
}

/**
 * Length is judged before clipping, JSON after it. A text of 2,000 characters that begins with `{`
 * is clipped, fenced as json and can be opened. The test looks at the first visible character and
 * parses nothing, so JSON that was cut short still gets its fence.
 */
function unknownTool({ answer, result }: ToolCall, content: string): Details {
  const text = pick(result, 'content', 'output', 'result') || stringifyValue(answer) || content
  const shown = clipBlock(text, 1800)
  const isJson = /^\s*[[{]/.test(shown)
  return { detail: isJson ? fence(shown, 'json') : shown, kind: isJson ? 'json' : 'text', canOpen: text.length > 180 }
}

/** What a tool call did, written for people. */
export function buildToolPreview(message: TaskHelperMessage, title: string, statusText: string): ToolPreview {
  const call = readCall(message)
  const { name, answer, isError } = call
  const kind = toolClassOf(name)
  // `kind` is undefined for an unknown tool and the list contains undefined, so such failures end
  // here too and not in unknownTool.
  if (isError && FAIL_ALIKE.includes(kind)) {
    return { title, statusText, detail: formatToolFailure(name, answer), kind: 'error', isError, canOpen: true }
  }
  return { title, statusText, isError, ...(kind ? details[kind](call) : unknownTool(call, message.content)) }
}
