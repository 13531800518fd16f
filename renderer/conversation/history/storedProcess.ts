/*
 * Rebuilds the course of an answer from the stored messages of one turn. A single pass in stored
 * order collects reasoning, tool calls and texts between them as process items, while results are
 * merged into the calls they belong to. The last text of the assistant is kept apart as the
 * answer.
 */
import type { NewLineError, NewLineProcessItem, NewLineToolItem } from '../stream/types'
import { asFields, displayText, type Fields, firstText, listOfFields, parseJson } from '../values'

export interface StoredProcess {
  processItems: NewLineProcessItem[]
  tools: NewLineToolItem[]
  reasoning: string
  answer: string
  error: NewLineError | null
}

const isToolResult = ({ role }: Fields): boolean => role === 'tool_result' || role === 'tool'
const isText = ({ role, content }: Fields): boolean => role === 'assistant' && firstText(content) !== ''

/** Reads the way to an answer, and the answer, from the messages of one turn. */
export function readStoredProcess(key: string, messages: Fields[]): StoredProcess {
  // Found beforehand, because the pass must know which text is the last: with texts at 1 and 4,
  // the first becomes a process item and the second the answer.
  const lastText = messages.findLastIndex(isText)
  const process: StoredProcess = { processItems: [], tools: [], reasoning: '', answer: '', error: null }
  const { processItems, tools } = process

  // The process item holds only the tool's id, so a later result can replace the entry in `tools`
  // without touching the item.
  const addTool = (tool: NewLineToolItem) => {
    tools.push(tool)
    processItems.push({ id: `new_line_history_tool_item_${tool.id}`, type: 'tool', toolId: tool.id })
  }
  for (const [position, message] of messages.entries()) {
    const reasoning = firstText(message.reasoning)
    const content = firstText(message.content)
    if (reasoning) {
      process.reasoning += process.reasoning ? `\n${reasoning}` : reasoning
      processItems.push({ id: `new_line_history_reasoning_${key}_${position}`, type: 'reasoning', content: reasoning })
    }
    if (message.role === 'tool_calls') {
      const calls = listOfFields(message.toolCalls)
      // A message without a list of calls is itself read as the one call.
      for (const call of calls.length > 0 ? calls : [message]) {
        addTool(readCall(call, message, `new_line_history_tool_${key}_${tools.length}`))
      }
    } else if (isToolResult(message)) {
      // Tools never have an empty id, so a result without one matches nothing and becomes a tool
      // of its own, as does a result whose call wasn't stored.
      const index = tools.findIndex(({ id }) => id === idOf(message))
      const known = tools[index]
      if (known) tools[index] = withResult(known, message)
      else addTool(withResult(readCall(message, message, `new_line_history_tool_${key}_${tools.length}`), message))
    } else {
      // The first error stays; later ones don't replace it.
      if (message.isError === true) process.error ??= { reason: 'history_error', message: content, payload: message }
      if (position === lastText) process.answer = content
      else if (isText(message))
        processItems.push({ id: `new_line_history_message_${key}_${position}`, type: 'message', content })
    }
  }
  return process
}

const idOf = (tool: Fields): string => firstText(tool.toolCallId, tool.id)
const nameOf = (tool: Fields): string => firstText(tool.toolName, tool.name, asFields(tool.function)?.name)

function readCall(call: Fields, message: Fields, otherId: string): NewLineToolItem {
  const id = idOf(call) || otherId
  const made = asFields(call.function)
  const details = [made?.arguments, made?.input, call.arguments, call.content]
  // Artifacts belong to the whole message: one that names a call goes to that call only, one
  // without an id to every call of the message.
  const toolArtifacts = listOfFields(message.toolArtifacts ?? message.tool_artifacts).filter((artifact) =>
    ['', id].includes(idOf(artifact)),
  )
  return {
    id,
    name: nameOf(call) || 'Tool',
    detail: details.map(displayText).find((text) => text !== '') ?? '',
    status: 'done',
    streaming: false,
    isError: call.isError === true || message.isError === true,
    payload: { ...call, ...(toolArtifacts.length > 0 && { toolArtifacts }) },
  }
}

function withResult(tool: NewLineToolItem, message: Fields): NewLineToolItem {
  const { content } = message
  // Text that can't be parsed as JSON is kept as it is.
  const result = typeof content === 'string' ? (parseJson(content) ?? content) : content
  // Fields of the result override those of the call in the payload, but an error noted on the call
  // isn't cleared by a good result.
  return {
    ...tool,
    name: nameOf(message) || tool.name,
    status: message.isError === true ? 'error' : 'done',
    streaming: false,
    isError: tool.isError || message.isError === true,
    payload: { ...tool.payload, ...message, result },
  }
}
