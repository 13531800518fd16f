import { coverOfBlock } from '../films/cast'
import type { AnswerStep, BlockStep } from './steps'
import { thinkPeriods } from './thinking'

/** Blocks that begin with a tag; all others stand between rows of backquotes. */
const TAGGED = /^(deep_r7|workflow_\w+|(math_)?thinking_\w+|text-ocr)$/

/** A block as it travels among the pieces of an older answer. */
export function writeBlock({ name, content }: BlockStep): string {
  if (TAGGED.test(name)) return `<${name}>${content}`
  const block = `\`\`\`${name}\n${content}\n\`\`\``
  // these two begin on a line of their own; the second is part of the text
  if (name === 'longContextTrace') return `\n${block}`
  return name === 'multi_image_url' ? `\n\n${block}\n\n` : block
}

interface ToolGroup {
  name: string
  tools: unknown[]
  deskToolName: string
}

/** Where the sources of an answer come from, by the block that names them. */
const SOURCE_TYPES: Record<string, string> = {
  searchSource: 'search',
  zdmSource: 'zdm',
  ragMultiTrace: 'ragsource',
  fileMultiTrace: 'filesource',
}

type Stored = Record<string, unknown> & { message: string }

/** What the history keeps of an older answer: its text, and fields that hold what its blocks told. */
export function storedFields(steps: AnswerStep[], origin: string): Stored {
  const stored: Stored = { message: '' }
  const tools: ToolGroup[] = []
  const sources: unknown[] = []
  let reasoning = ''
  for (const step of steps) {
    if (step.kind === 'text') stored.message += step.text
    else if (step.kind === 'replacement') stored.message = step.text
    else if (step.kind === 'spoken')
      Object.assign(stored, {
        type: 'multi_audio',
        message: step.text,
        url: `${origin}/spoken?text=${encodeURIComponent(step.text)}`,
      })
    else if (step.kind === 'frame' && step.text === '<text-ocr>') stored.intention = 'document'
    else if (step.kind === 'block') keepBlock(step)
  }
  const periods = thinkPeriods(steps)
  if (periods.length > 0) stored.thinkPeriods = periods
  if (tools.length > 0) stored.allTools = JSON.stringify(tools)
  if (sources.length > 0) stored.traceSource = JSON.stringify(sources)
  return stored

  function keepBlock(block: BlockStep) {
    const { name, content } = block
    if (name === 'longContextTrace') stored.v2TraceSourceId = content
    else if (name === 'memorySource' || name === 'memoryExtraction') stored[name] = content
    else if (name === 'temporary_jump') stored.temporaryJump = writeBlock(block)
    else if (name === 'multi_image_url') stored.message += writeBlock(block)
    else if (name === 'multi_video')
      Object.assign(stored, { type: name, message: writeBlock(block), thumbUrl: coverOfBlock(origin, content) })
    else if (name.endsWith('thinking_content')) Object.assign(stored, { type: 'o1', reasoning: (reasoning += content) })

    const value = readJson(content)
    if (value === undefined) return
    stored.sourceType = SOURCE_TYPES[name] ?? stored.sourceType
    if (name === 'allTool') addTool(tools, value)
    else if (name === 'extension') stored.extension = value
    else if (name === 'workflow_operation') stored.workflowOperation = value
    else if (name === 'workflow_option' || name === 'workflow_direct')
      Object.assign(stored, {
        type: 'workflow',
        isWorkflowResp: true,
        workflowEventData: { ...(value as object), type: name.replace('workflow_', '') },
      })
    else if (name.endsWith('thinking_end'))
      stored.reasoningElapsedSecs = (value as { thinking_cost: number }).thinking_cost
    else if (name === 'searchSource') sources.push({ type: 'searchSource', data: value, index: sources.length + 1 })
    else if (name === 'zdmSource') sources.push(...(value as unknown[]))
    else if (SOURCE_TYPES[name]) sources.push(value)
  }
}

function addTool(groups: ToolGroup[], call: unknown) {
  const [tool] = (call as { plugins: { text: { name: string; deskToolName: string }[] } }).plugins.text
  if (!tool) return
  const known = groups.find(({ name }) => name === tool.name)
  if (known) known.tools.push(call)
  else groups.push({ name: tool.name, tools: [call], deskToolName: tool.deskToolName })
}

/** Samples of damaged answers hold blocks that nobody can read. */
function readJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
