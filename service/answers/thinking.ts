/*
 * Turns the steps of an answer into the forms in which the older protocol tells thoughts and
 * tools. toolBlocks makes the stream events for one finished tool, thinkPeriods the list for the
 * history. Both look tools up in TOOLS and leave out those it doesn't name, and both take their
 * sources from sourcesOf.
 */
import type { AnswerStep, ToolStep } from './steps'

/** Tools that an older answer tells of among its thoughts. */
const TOOLS: Record<string, { type: string; deskToolName: string }> = {
  web_search: { type: 'brant_search', deskToolName: '联网搜索' },
  weather: { type: 'weather', deskToolName: '天气查询' },
  datetime: { type: 'datetime', deskToolName: '日期时间' },
}

interface ThinkPeriod {
  stage: 'thinking' | 'plugin'
  category: string
  seq: number
  /** 2: done. */
  status: 2
  detail: { reason?: string; thinkElapsedTime?: number; allTools?: string; traceSource?: string }
}

interface Page {
  title: string
  url: string
}

/**
 * A plain text, or a result without a list of results, has no sources. Positions count from 1.
 */
const sourcesOf = ({ result }: Pick<ToolStep, 'result'>) =>
  typeof result === 'string' || !Array.isArray(result.results)
    ? []
    : (result.results as Page[]).map(({ title, url }, index) => ({ index: index + 1, docid: title, source: url }))

/** What a finished tool tells: its name, then what it has found. */
export function toolBlocks(call: Pick<ToolStep, 'name' | 'result'>): object[] {
  const tool = TOOLS[call.name]
  if (!tool) return []
  const { type, deskToolName } = tool
  const sources = sourcesOf(call)
  // The content is JSON within the event's own JSON, so a reader has to parse it separately.
  const block = (protocol: string, status: string, content: unknown) => ({
    stage: 'plugin',
    data: { type, protocol, status, content: JSON.stringify(content) },
  })
  const used = { plugins: { text: [{ name: call.name, deskToolName }] } }
  // The last block carries the status "end": with sources that is the search block, without them
  // the tool's own.
  return sources.length > 0
    ? [block('all-tool', 'ing', used), block('search-source', 'end', [{ data: sources }])]
    : [block('all-tool', 'end', used)]
}

/** The same as the history keeps it. */
export function thinkPeriods(steps: AnswerStep[]): ThinkPeriod[] {
  const periods: ThinkPeriod[] = []
  // The number comes from the length before the push, so periods run 1, 2, 3 without gaps even
  // when steps are skipped.
  const add = (stage: ThinkPeriod['stage'], category: string, detail: ThinkPeriod['detail']) =>
    periods.push({ stage, category, seq: periods.length + 1, status: 2, detail })
  for (const step of steps) {
    if (step.kind === 'reasoning') add('thinking', 'thinking', { reason: step.text, thinkElapsedTime: 2 })
    const tool = step.kind === 'tool' ? TOOLS[step.name] : undefined
    // Reasoning has been added by now; this passes over it, other kinds and unlisted tools.
    if (step.kind !== 'tool' || !tool) continue
    const name = { name: step.name, deskToolName: tool.deskToolName }
    add('plugin', tool.type, {
      allTools: JSON.stringify([{ ...name, tools: [{ plugins: { text: [name] } }] }]),
      traceSource: JSON.stringify([{ type: 'searchSource', data: sourcesOf(step), index: 1 }]),
    })
  }
  return periods
}
