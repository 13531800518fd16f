/*
 * Merges a tool frame with what earlier frames said of the same id into one new item. Nested JSON
 * is unpacked first, then phase and status are settled into one status, and fallbacks to the old
 * item keep a name, a detail or an error that the new frame leaves out.
 */
import { displayText, type Fields, firstText, parseFields } from '../values'
import type { NewLineToolItem } from './types'

const hasMembers = (value?: Fields): value is Fields => value !== undefined && Object.keys(value).length > 0

/** The data with all that its `content`, `detail` and `result` hold, which may be JSON in a text. */
function flatten(data: Fields): Fields {
  const content = parseFields(data.content)
  const detail = parseFields(content?.detail ?? data.detail)
  // Inner values win over outer ones. The result is read only after this merge, since it may sit
  // in content or detail.
  const merged: Fields = { ...data, ...content, ...detail }
  const result = parseFields(merged.result)
  return {
    ...merged,
    ...result,
    result: hasMembers(result) ? result : merged.result,
    detail: hasMembers(detail) ? detail : merged.detail,
  }
}

const word = (...values: unknown[]): string =>
  firstText(...values)
    .trim()
    .toLowerCase()

function statusOf(phase: string, reported: string): string {
  // The phase is asked first: 'completed' ends a step even while its status still says 'running'.
  // A frame with neither counts as done.
  if (phase === 'complete' || phase === 'completed') return 'done'
  if (reported === 'error' || reported === 'done') return reported
  if (reported === 'running' || phase === 'start' || phase === 'requested') return 'running'
  return reported || 'done'
}

/** The tool step that a frame tells of; nothing when it doesn't name one. */
export function readToolFrame(data: Fields, tools: NewLineToolItem[]): NewLineToolItem | undefined {
  const id = firstText(data.toolCallId, data.id)
  if (!id) return undefined
  const old = tools.find((tool) => tool.id === id)
  const all = flatten(data)
  const status = statusOf(word(data.phase, all.phase), word(data.status, all.status))
  return {
    id,
    name: firstText(data.name, all.name, old?.name, all.event),
    detail: displayText(all.detail) || displayText(data.detail) || (old?.detail ?? ''),
    status,
    streaming: status === 'running',
    isError: data.isError === true || all.isError === true || status === 'error' || old?.isError === true,
    payload: { ...old?.payload, ...data, ...all, status },
  }
}
