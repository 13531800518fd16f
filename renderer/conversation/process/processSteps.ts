/*
 * Turns the raw course of an answer into steps that can be shown. Recorded items set the order;
 * without them, reasoning followed by the tools stands in. Tool items only point to a tool by id,
 * and their label and state are taken from the tool itself, while text items derive their state
 * from their position.
 */
import { toolStatusLabel } from './toolLabels'
import type { NewLineProcessItem, NewLineToolItem } from '../stream/types'
import { asFields, firstText } from '../values'

export type ProcessStep = { id: string; streaming: boolean } & (
  | { kind: 'thought' | 'message'; text: string }
  | { kind: 'tool'; label: string; failed: boolean }
)

interface Process {
  /** Empty: reasoning and tools are all that is known. */
  processItems: readonly NewLineProcessItem[]
  tools: readonly NewLineToolItem[]
  reasoning: string
  streaming: boolean
}

/**
 * Matches only at the end of the text: "检查已完成" has ended, "已完成 3 项" has not.
 */
const ENDED_STATUS = /(?:已完成|已结束|已停止|已取消|completed|finished|done|failed|cancelled)$/i

/** The way to an answer, step by step. */
export function processSteps({ processItems, tools, reasoning, streaming }: Process): ProcessStep[] {
  const items = processItems.length > 0 ? processItems : itemsOf(reasoning, tools)
  return items.flatMap((item, index): ProcessStep[] => {
    const { id, type, content = '', toolId } = item
    if (type === 'tool') {
      // An item whose tool isn't in the list is dropped, as are texts that are blank.
      const tool = tools.find((one) => one.id === toolId)
      return tool ? [toolStep(id, tool)] : []
    }
    const text = content.trim()
    if (!text) return []
    // Only the last item can still be growing; a status that reads as ended is not, even in last
    // place.
    const isLast = streaming && index === items.length - 1
    const ended = type === 'status' && ENDED_STATUS.test(text)
    return [{ id, kind: type === 'message' ? 'message' : 'thought', text, streaming: isLast && !ended }]
  })
}

function itemsOf(reasoning: string, tools: readonly NewLineToolItem[]): NewLineProcessItem[] {
  const thought: NewLineProcessItem[] = reasoning.trim()
    ? [{ id: 'reasoning', type: 'reasoning', content: reasoning }]
    : []
  // The prefix keeps a tool's step id from colliding with the id "reasoning".
  return [...thought, ...tools.map(({ id }): NewLineProcessItem => ({ id: `tool_${id}`, type: 'tool', toolId: id }))]
}

function toolStep(id: string, { name, detail, streaming, isError, payload }: NewLineToolItem): ProcessStep {
  const label = toolStatusLabel(name || detail, !streaming || isError, targetOf(payload))
  return { id, kind: 'tool', label, failed: isError, streaming }
}

/** What the tool works on. */
function targetOf(payload: Record<string, unknown>): string {
  const given = asFields(payload.args) ?? {}
  // Candidates go name by name, the call's arguments before the payload itself, so a payload's
  // "filename" still comes ahead of a "path" in the arguments.
  return firstText(...TARGET_NAMES.flatMap((name) => [given[name], payload[name]]))
}
const TARGET_NAMES = ['filename', 'fileName', 'file_path', 'filePath', 'path', 'target']
