/** Blocks that come among the pieces of an answer and tell something about it. */
import { parseWithoutNulls } from '../../../shared/nulls'
import { applyMemoryFence, transformMathThinkData } from '../../markdown'
import { getPercent, transformMultiModal } from '../answerBlocks'
import { type Fields, firstText } from '../values'
import { aggregateAllToolFrame, getTraceSourceType, isFence } from './fences'
import type { LegacyAnswer } from './legacyAnswer'
import { parseDeepThinkingFrame } from './thinkPeriods'

type Change = Partial<LegacyAnswer>

/**
 * A block is known by how its decoded text begins. A string is a plain prefix; a function can also
 * look at the answer so far, where the same text means different things at different points.
 */
interface BlockRule {
  starts: string | ((text: string, answer: LegacyAnswer) => boolean)
  /** Throws, or gives nothing, when the block can't be read: the answer goes on without it. */
  read: (text: string, answer: LegacyAnswer) => Change | null
}

const FENCE = '```'
/**
 * Takes off the opening mark with its name, then any fence that is left. The leading `\s*` lets a
 * block begin with a line break: "\n```longContextTrace\nabc\n```" gives "\nabc\n".
 */
const contentOf = (text: string): string => text.replace(/^\s*```\w+/, '').replaceAll(FENCE, '')
const recordOf = (text: string): Fields => parseWithoutNulls(text) as Fields
const afterTag = (text: string): string => text.slice(text.indexOf('>') + 1)

/**
 * The first rule that matches wins, so a new rule whose mark overlaps another's has to stand in
 * the right place.
 */
const rules: BlockRule[] = [
  {
    starts: '<deep_r7>',
    read(text, answer) {
      // The parser gives back only the periods and hands a trace id over by callback. The local
      // copy catches it, so the old answer stays unchanged, and keeps the old id when none comes.
      let { traceId } = answer
      const periods = parseDeepThinkingFrame({ setV2Trace: (id) => (traceId = id) }, text, answer.periods)
      return { periods, traceId }
    },
  },
  {
    starts: (text) => /^<(math_)?thinking/.test(text),
    read(text, { thinking }) {
      const next = transformMathThinkData(text, thinking ?? undefined)
      return next && { thinking: next }
    },
  },
  { starts: `${FENCE}deep_status`, read: (text) => ({ steps: recordOf(contentOf(text)) }) },
  {
    starts: `${FENCE}question_type_recommand_json`,
    read: (text) => ({ guide: recordOf(contentOf(text)) }),
  },
  {
    starts: `${FENCE}allTool`,
    read(text, { tools }) {
      const next = aggregateAllToolFrame(tools, text)
      return next && { tools: next }
    },
  },
  { starts: `${FENCE}temporary_jump`, read: (temporaryJump) => ({ temporaryJump }) },
  {
    starts: (text) => isFence(text, 'memorySource') || isFence(text, 'memoryExtraction'),
    read(text, { memory }) {
      const next = applyMemoryFence(text, memory ?? {})
      return next && { memory: next }
    },
  },
  {
    starts: (text) => getTraceSourceType(text) !== null,
    read(text, { traces }) {
      // Parsed only as a check: a block cut short throws here, before it can join the traces. What
      // is kept is the raw text, mark included, since the mark tells the type of source.
      JSON.parse(contentOf(text))
      return { traces: [...traces, text] }
    },
  },
  { starts: `\n${FENCE}longContextTrace`, read: (text) => ({ traceId: contentOf(text).replaceAll('\n', '') }) },
  { starts: '<text-ocr>', read: () => ({ isDocument: true }) },
  {
    // Such a block is the answer's media only while there is neither text nor media. Later ones,
    // and `multi_image_url` at any time, match no rule and so become part of the text.
    starts: (text, { media, text: before }) =>
      isFence(text, 'multi') && !isFence(text, 'multi_image_url') && !media && !before,
    read: (text) => ({ media: transformMultiModal(text) }),
  },
  {
    starts: `${FENCE}taskCompletion`,
    read(text) {
      // A share becomes whole per cent, rounded down: 0.456 gives 45. Without a number the last
      // progress stays.
      const progress = Math.floor(Number(getPercent(text)) * 100)
      return Number.isNaN(progress) ? null : { progress }
    },
  },
  { starts: '<workflow_operation>', read: (text) => ({ workflowOperation: recordOf(afterTag(text)) }) },
  {
    starts: (text) => /^<workflow_(direct|option)>/.test(text),
    // The text that came before the block is kept in the event as its message.
    read(text, { text: message }) {
      const { content, option } = recordOf(afterTag(text))
      const type = text.startsWith('<workflow_direct>') ? 'direct' : 'option'
      return { workflowEvent: { type, content, ...(type === 'option' && { option }), message } }
    },
  },
]

/** Nothing when the text belongs to the answer itself. */
export function readBlock(answer: LegacyAnswer, text: string): LegacyAnswer | undefined {
  const rule = rules.find(({ starts }) => (typeof starts === 'string' ? text.startsWith(starts) : starts(text, answer)))
  if (!rule) return undefined
  try {
    // Only the fields that the rule gives are replaced. Spreading null adds nothing, so a rule
    // that gives null leaves the answer as it was.
    return { ...answer, ...rule.read(text, answer) }
  } catch (error) {
    // Gives the answer back rather than undefined: the caller would take undefined for ordinary
    // text and show the broken block to the reader.
    console.warn('A block of an answer could not be read', firstText(text).slice(0, 200), error)
    return answer
  }
}
