/*
 * Maps a tool step to the message drawn for it. The payload is handed on by reference and also
 * serialised as content, which serves as toolOutput once the step no longer streams; a separate
 * check tells whether the payload holds a result worth showing.
 */
import { asFields, parseJson } from '../values'
import type { NewLineToolItem } from './types'

/** A tool step in the form that the process view draws. */
export interface ToolChatMessage {
  id: string
  role: 'tool'
  content: string
  streaming: boolean
  error: boolean
  tool: {
    phase: 'start' | 'result'
    toolName: string
    toolCallId: string
    isError: boolean
    raw: Record<string, unknown>
  }
  metadata: {
    detail: string
    payload: Record<string, unknown>
    newLineTool: true
    hasOwnResult: boolean
    toolOutput?: string
  }
}

export function newLineToolToChatMessage(item: NewLineToolItem): ToolChatMessage {
  const { id, name, detail, streaming, isError, payload } = item
  const content = JSON.stringify(payload ?? {})
  return {
    id,
    role: 'tool',
    content,
    streaming,
    error: isError,
    tool: {
      phase: streaming ? 'start' : 'result',
      toolName: name || detail || 'Tool',
      toolCallId: id,
      isError,
      raw: payload,
    },
    metadata: {
      detail,
      payload,
      newLineTool: true,
      hasOwnResult: hasOwnResult(payload?.result),
      ...(!streaming && { toolOutput: content }),
    },
  }
}

/** Whether a tool gave something to look at; empty lists, objects and texts are nothing, also as JSON. */
function hasOwnResult(result: unknown): boolean {
  if (typeof result !== 'string') return isFilled(result)
  if (!result.trim()) return false
  const parsed = parseJson(result)
  // A text that reads as JSON is judged by its value, so '[]' is nothing; where parseJson yields
  // undefined or null, the non-blank text itself counts.
  return typeof parsed === 'string' ? parsed.trim() !== '' : parsed === undefined || parsed === null || isFilled(parsed)
}

function isFilled(value: unknown): boolean {
  if (Array.isArray(value)) return value.length > 0
  const fields = asFields(value)
  // What is neither a list nor an object counts unless it is null or undefined, so 0 and false are
  // results.
  return fields ? Object.keys(fields).length > 0 : value !== undefined && value !== null
}
