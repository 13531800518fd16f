/** Blocks that come among the pieces of an answer and tell of its tools and sources. */
import { withGaps } from '../../../shared/nulls'
import { asFields, asList, type Fields, firstText, listOfFields, parseJson } from '../values'

/** All calls of one tool. */
export interface AllToolGroup {
  name: string
  tools: Fields[]
  deskToolName: string
}

export type TraceSourceType = 'zdm' | 'ragsource' | 'filesource' | 'search'

export const isFence = (text: string, name: string): boolean => text.startsWith(`\`\`\`${name}`)

/** What stands between the marks of a block. */
const readFence = (text: string): unknown => parseJson(text.replace(/^```\w+/, '').replaceAll('```', ''))

/** The groups with one more tool call; null when the block can't be read. */
export function aggregateAllToolFrame(groups: readonly AllToolGroup[], text: string): AllToolGroup[] | null {
  const call = asFields(readFence(text))
  if (!call) {
    console.warn('A tool call could not be read', text)
    return null
  }
  const [tool] = listOfFields(asFields(call.plugins)?.text)
  const name = firstText(tool?.name)
  const index = groups.findIndex((group) => group.name === name)
  const group = groups[index] ?? { name, tools: [], deskToolName: firstText(tool?.deskToolName) }
  const grown = { ...group, tools: [...group.tools, call] }
  return index < 0 ? [...groups, grown] : groups.with(index, grown)
}

const traceTypes: Record<string, TraceSourceType> = {
  zdmSource: 'zdm',
  ragMultiTrace: 'ragsource',
  fileMultiTrace: 'filesource',
  searchSource: 'search',
}

export function getTraceSourceType(text: string): TraceSourceType | null {
  const name = Object.keys(traceTypes).find((known) => isFence(text, known))
  return (name && traceTypes[name]) || null
}

/** The list with the sources that a block names; undefined when it can't be read. */
export function appendTraceSourceFrame(list: readonly unknown[], text: string): unknown[] | undefined {
  const found = readFence(text)
  if (found === undefined) {
    console.warn('The sources of an answer could not be read', text)
    return undefined
  }
  const type = getTraceSourceType(text)
  if (type === 'zdm') return [...list, ...withGaps(asList(found))]
  if (type === 'search') return [...list, { type: 'searchSource', data: found, index: list.length + 1 }]
  return [...list, found]
}
