/*
 * Resolves a reference mark to what it cites: a page, a memory, a file of the user's, or a source
 * for the dialog. `findCited` tries the possible places in a fixed order and stops at the first
 * hit, since the same number can occur in several of them. `findCitedByTurn` does this for turns,
 * where only the results of tools count. The finders return undefined when nothing fits.
 */
import { withGaps } from '../../../shared/nulls'
import {
  type ChatAnswerRecord,
  type NewLineTurn,
  collectSearchResults,
  asFields,
  asList,
  type Fields,
  firstText,
  listOfFields,
  parseJson,
} from '../../conversation'
import { handleJsonAnswer } from '../../markdown'
import { asSource, findSource, type FoundSource, readSources } from './readSources'
import { SearchTags } from './sourceKinds'

export type SourceKind = (typeof SearchTags)['RAG_DOC' | 'RAG_AUDIO' | 'RAG_VIDEO' | 'RAG_IMAGE']

/** A source that is shown in a dialog. */
export interface ReferenceSourceInfo {
  qaItem: ChatAnswerRecord
  /** The mark that cites it. */
  index: string
  type: SourceKind
  /** null while the service is asked for it. */
  info: Fields | null
  /**
   * Matters only while `info` is null: the dialog then offers a retry instead of loading rows.
   */
  failed?: boolean
}

/** What a mark leads to. */
export type Cited =
  | { kind: 'page'; address: string }
  | { kind: 'memory'; memory: Fields }
  | { kind: 'file'; name: string; url: string }
  | { kind: 'source'; source: ReferenceSourceInfo }

/**
 * Typed as `unknown` so that `includes` accepts an unchecked value from parsed JSON.
 */
const kinds: readonly unknown[] = [SearchTags.RAG_DOC, SearchTags.RAG_AUDIO, SearchTags.RAG_VIDEO, SearchTags.RAG_IMAGE]
export const isSourceKind = (kind: unknown): kind is SourceKind => kinds.includes(kind)

function findPage(sources: readonly FoundSource[], mark: string): Cited | undefined {
  // A source without an address counts as not found, so that the caller can go on to the next
  // place.
  const address = findSource(sources, mark)?.address
  return address ? { kind: 'page', address } : undefined
}

/** @param isReport the whole conversation consists of reports */
export function findCited(answer: ChatAnswerRecord, mark: string, isReport = false): Cited | undefined {
  const { v2TraceSourceId, sourceType } = answer
  // What plugins found while thinking comes before everything else, but is passed over when the
  // answer has a `v2TraceSourceId`.
  const steps = v2TraceSourceId ? [] : listOfFields(answer.thinkPeriods).filter(({ stage }) => stage === 'plugin')
  const found = findPage(
    steps.flatMap(({ detail }) => readSources(asFields(detail)?.traceSource)),
    mark,
  )
  if (found) return found
  // A report ends the search here, found or not: its marks must not fall through to memories or
  // search pages with the same number.
  if (isReport || answer.protocolType === 1) return findPage(pagesOfReport(answer), mark)

  const memories = typeof answer.memorySource === 'string' ? parseJson(answer.memorySource) : answer.memorySource
  // Compared as numbers, so mark '2' matches an index of 2 or '2', while '3.1' doesn't match
  // memory 3.
  const memory = listOfFields(memories).find(({ index }) => Number(index) === Number(mark))
  if (memory) return { kind: 'memory', memory }
  if (sourceType === 'search' || sourceType === 'ai_search') {
    const page = findPage(readSources(answer.traceSource), mark)
    if (page) return page
  }
  if (!v2TraceSourceId) return findTraced(answer, mark)
  // With `info` null the dialog opens in its loading state.
  return { kind: 'source', source: { qaItem: answer, index: mark, type: SearchTags.RAG_DOC, info: null } }
}

function pagesOfReport({ message, liveReport }: ChatAnswerRecord): FoundSource[] {
  // While `liveReport` is there, its pages are used and `message` isn't read.
  const pages = liveReport
    ? (liveReport.botLearnInfo ?? []).flatMap(({ thinkingObj }) => thinkingObj.flatMap(({ search }) => search))
    : handleJsonAnswer(message).drLearnWebPages
  // The page's id takes precedence over its index, since marks in a report are matched against it.
  return listOfFields(pages).map((page) => asSource({ ...page, index: firstText(page.id, page.index) }))
}

/** The older trace lists the sources in the order of their marks. */
function findTraced(answer: ChatAnswerRecord, mark: string): Cited | undefined {
  const traces = withGaps(asList(parseJson(firstText(answer.traceSource))))
  // Mark '2' reads `traces[1]`. A mark past the end gives no entry, so `type` is undefined and the
  // check below returns undefined.
  const { type, sources } = asFields(traces[Number.parseInt(mark) - 1]) ?? {}
  const info = asFields(sources)
  if (!isSourceKind(type) || !info) return undefined
  const url = firstText(info.deskFilePdfUrl)
  if (type === SearchTags.RAG_DOC && answer.sourceType === 'filesource' && url) {
    return { kind: 'file', name: firstText(info.deskFileName), url }
  }
  return { kind: 'source', source: { qaItem: answer, index: mark, type, info } }
}

/** An answer of the newer protocol cites what its searches found, in their order where they give no numbers. */
export function findCitedByTurn({ tools }: NewLineTurn, mark: string): Cited | undefined {
  const results = tools.flatMap(({ payload }) => listOfFields(collectSearchResults(payload.result)))
  // The position goes in before the spread, so a result's own index replaces it; the second result
  // without one is found by mark '2'.
  return findPage(
    results.map((result, index) => asSource({ index: index + 1, ...result })),
    mark,
  )
}
