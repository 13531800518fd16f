import type { AnswerStep, BlockStep } from './steps'

/** Blocks that begin with a tag; all others stand between rows of backquotes. */
const TAGGED = /^(deep_r7|workflow_\w+|(math_)?thinking_\w+|text-ocr)$/

/** A block as it travels among the pieces of an older answer. */
export const writeBlock = ({ name, content }: BlockStep): string =>
  TAGGED.test(name) ? `<${name}>${content}` : `\`\`\`${name}\n${content}\n\`\`\``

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

/** What the history keeps of an older answer: its text, and fields that hold what its blocks told. */
export function storedFields(steps: AnswerStep[]): Record<string, unknown> & { message: string } {
  let message = ''
  let sourceType = ''
  let temporaryJump: string | null = null
  const tools: ToolGroup[] = []
  const sources: unknown[] = []
  for (const step of steps) {
    if (step.kind === 'text') message += step.text
    else if (step.kind === 'replacement') message = step.text
    if (step.kind !== 'block') continue
    const content = readJson(step.content)
    if (content === undefined) continue
    sourceType = SOURCE_TYPES[step.name] ?? sourceType
    if (step.name === 'allTool') addTool(tools, content)
    else if (step.name === 'temporary_jump') temporaryJump = writeBlock(step)
    else if (step.name === 'searchSource')
      sources.push({ type: 'searchSource', data: content, index: sources.length + 1 })
    else if (step.name === 'zdmSource') sources.push(...(content as unknown[]))
    else if (SOURCE_TYPES[step.name]) sources.push(content)
  }
  return {
    message,
    temporaryJump,
    sourceType,
    allTools: tools.length > 0 ? JSON.stringify(tools) : null,
    traceSource: sources.length > 0 ? JSON.stringify(sources) : null,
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
