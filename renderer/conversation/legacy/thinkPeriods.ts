/** Deep thinking comes in periods: thoughts, or the use of plugins. */
import { parseWithoutNulls } from '../../../shared/nulls'
import { asFields, type Fields, firstText, listOfFields, parseFields, parseJson } from '../values'
import { aggregateAllToolFrame, type AllToolGroup, appendTraceSourceFrame } from './fences'

const RUNNING = 0
const DONE = 2

export interface ThinkPeriod {
  stage: 'thinking' | 'plugin'
  category: string
  /** From 1. */
  seq: number
  status: typeof RUNNING | typeof DONE
  detail: {
    reason?: string
    thinkElapsedTime?: unknown
    /** JSON of tool groups. */
    allTools?: string
    /** JSON of sources. */
    traceSource?: string
  }
}

/** The periods with one more frame. Throws when it can't be read. */
export function parseDeepThinkingFrame(
  holder: { setV2Trace: (id: string) => void },
  text: string,
  periods: readonly ThinkPeriod[],
): ThinkPeriod[] {
  // Parsed before anything else, so a broken frame throws while the periods are still as they
  // were; `readBlock` catches it.
  const { stage, data } = parseWithoutNulls(text.replace('<deep_r7>', '')) as {
    stage: ThinkPeriod['stage']
    data?: Fields
  }
  const last = periods.at(-1)
  // Only the status "end" closes a period; until then, further frames go into the last one. After
  // it, the next frame opens a new period, numbered by the length of the list plus one.
  const isOpen = last !== undefined && last.status !== DONE
  const open: ThinkPeriod = isOpen
    ? last
    : { stage, category: firstText(data?.type), seq: periods.length + 1, status: RUNNING, detail: {} }
  const next = stage === 'plugin' ? withPlugin(open, data ?? {}, holder) : withThought(open, data ?? {})
  // Both ways make a new list: an open period is replaced in its place, a new one is put at the
  // end.
  return isOpen ? periods.with(-1, next) : [...periods, next]
}

function withThought(period: ThinkPeriod, { status, content, thinkElapsedTime }: Fields): ThinkPeriod {
  if (status === 'end') return { ...period, status: DONE, detail: { ...period.detail, thinkElapsedTime } }
  // A frame with an unknown status adds nothing to the thoughts.
  if (status !== 'start' && status !== 'ing') return period
  // Thoughts come in pieces and are joined: "先", then "查", gives "先查".
  return { ...period, detail: { ...period.detail, reason: (period.detail.reason ?? '') + firstText(content) } }
}

/**
 * Content may come as text or already parsed; the reader of tool calls takes only text.
 */
const textOf = (content: unknown): string => (typeof content === 'string' ? content : JSON.stringify(content ?? ''))

function withPlugin(
  period: ThinkPeriod,
  { status, protocol, content }: Fields,
  holder: { setV2Trace: (id: string) => void },
): ThinkPeriod {
  // A copy, since the fields below are assigned to it and the earlier period has to stay as it
  // was.
  const detail = { ...period.detail }
  if (protocol === 'all-tool') {
    // The groups are kept as JSON, so each call reads them, adds to them and writes them back.
    // When the call can't be read, the old groups are written again.
    const groups = parseJson(detail.allTools ?? '[]') as AllToolGroup[]
    detail.allTools = JSON.stringify(aggregateAllToolFrame(groups, textOf(content)) ?? groups)
  } else if (protocol === 'search-source') {
    const [source] = listOfFields(typeof content === 'string' ? parseJson(content) : content)
    const sources = parseJson(detail.traceSource ?? '[]') as unknown[]
    // Puts the search results into the fence that `appendTraceSourceFrame` reads, so that they are
    // listed like those of a block, as a record of type "searchSource" numbered from 1.
    const found = `\`\`\`searchSource\n${JSON.stringify(source?.data ?? [])}\n\`\`\``
    detail.traceSource = JSON.stringify(appendTraceSourceFrame(sources, found) ?? sources)
  } else if (protocol === 'long-context-trace') holder.setV2Trace(firstText(content))
  // Any frame can close the period, whatever its protocol; without "end" the status stays.
  return { ...period, detail, status: status === 'end' ? DONE : period.status }
}

/** What the desk calls the tools of an answer, for its line about them. @param allTools JSON of tool groups */
export function joinDeskToolNames(allTools: string): string {
  // An empty list gives an empty string, anything that is no list a single blank.
  const groups = parseJson(allTools)
  return Array.isArray(groups)
    ? listOfFields(groups)
        .map((group) => firstText(group.deskToolName))
        .join(' ')
    : ' '
}

/** All that was found by searches. @param traceSource JSON of sources */
export const flattenSearchSources = (traceSource: string): unknown[] =>
  listOfFields(parseJson(traceSource)).flatMap(({ type, data }) =>
    type === 'searchSource' ? (Array.isArray(data) ? data : [asFields(data) ?? parseFields(data)]) : [],
  )
