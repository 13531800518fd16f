/** The way to a chat answer in the form in which tasks are drawn. */
import {
  newLineToolToChatMessage,
  type NewLineProcessItem,
  type NewLineToolItem,
  type TaskHelperMessage,
} from '../../conversation'
import { perObject } from './perObject'
import { groupProcessMessages, type ProcessStepGroup } from './splitProcess'

/**
 * Only the end of the text counts: "整理已完成" matches, "整理中" does not.
 */
const ENDED_STATUS = /(?:已完成|已结束|已停止|已取消|completed|finished|done|failed|cancelled)$/i

interface ItemPlace {
  streaming: boolean
  itemIndex: number
  itemCount: number
  item: NewLineProcessItem
}

/**
 * Only the last item can be streaming, and a status that reports an end is not, even while the
 * answer goes on.
 */
export const isProcessItemStreaming = ({ streaming, itemIndex, itemCount, item }: ItemPlace): boolean =>
  streaming && itemIndex === itemCount - 1 && !(item.type === 'status' && ENDED_STATUS.test(item.content?.trim() ?? ''))

/** The items of an answer, or its reasoning and tools when these are all that is known. */
export function processItemsOf(
  items: readonly NewLineProcessItem[],
  reasoning: string,
  tools: readonly NewLineToolItem[],
): readonly NewLineProcessItem[] {
  if (items.length > 0) return items
  const thought: NewLineProcessItem[] = reasoning.trim()
    ? [{ id: 'reasoning', type: 'reasoning', content: reasoning }]
    : []
  // The order is fixed: first the thought, then the tools as given. The tool items carry only an
  // id, by which `buildNewLineProcessGroups` finds the tool again.
  return [
    ...thought,
    ...tools.map(({ id }): NewLineProcessItem => ({ id: `new_line_tool_${id}`, type: 'tool', toolId: id })),
  ]
}

/**
 * Results are kept per item object, so an unchanged item gives the same message and memoized cards
 * need no redraw. An item changed in place would keep its old message.
 */
const messageOfTool = perObject((tool: NewLineToolItem): TaskHelperMessage => newLineToolToChatMessage(tool))
const messageOf = perObject(({ id, type, content = '' }: NewLineProcessItem): TaskHelperMessage => {
  const texts = type === 'message' ? { content } : { content: '', reasoning: content }
  return { id, role: 'assistant', ...texts, streaming: false }
})
/**
 * A cache of its own, since the same item object may first be running and later ended.
 */
const runningMessageOf = perObject((item: NewLineProcessItem) => ({ ...messageOf(item), streaming: true }))

export function buildNewLineProcessGroups(
  items: readonly NewLineProcessItem[],
  tools: readonly NewLineToolItem[],
  streaming: boolean,
): ProcessStepGroup[] {
  // Counts the items left out below as well: with a blank item at the end, the one before it is
  // not streaming.
  const itemCount = items.length
  const messages = items.flatMap((item, itemIndex): TaskHelperMessage[] => {
    const { type, content = '', toolId } = item
    if (type === 'tool') {
      const tool = tools.find((one) => one.id === toolId)
      return tool ? [messageOfTool(tool)] : []
    }
    if (!content.trim()) return []
    const isStreaming = isProcessItemStreaming({ streaming, itemIndex, itemCount, item })
    return [(isStreaming ? runningMessageOf : messageOf)(item)]
  })
  // Only items of type `message` have content and so end a stage; thoughts and statuses became
  // reasoning and stay within it.
  return groupProcessMessages(messages)
}
