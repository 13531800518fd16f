/** What a report's author looked up, step by step. */
export interface LearningStep {
  chapterTitle?: string
  thinking?: string
  /** Search queries. */
  sq?: string[]
  /** Search results. */
  search?: unknown[]
  CompletedTasks?: number
  totalTasks?: number
}

export interface LearningEntry {
  thinking?: string
  sqdata?: string[]
  search: unknown[]
}

export interface LearningChapter {
  chapterTitle: string
  thinkingObj: LearningEntry[]
}

/** Whether a step brings what the chapter's last entry still lacks. */
function completes(entry: LearningEntry, step: LearningStep): boolean {
  const { thinking, sqdata, search } = entry
  const brings = {
    thinking: Boolean(step.thinking),
    queries: Boolean(step.sq?.length),
    results: Boolean(step.search?.length),
  }
  if (thinking && !sqdata?.length && (brings.queries || brings.results)) return true
  if (sqdata?.length && !thinking && (brings.thinking || brings.results)) return true
  return search.length > 0 && !thinking && !sqdata?.length && (brings.thinking || brings.queries)
}

function withStep(entries: readonly LearningEntry[], step: LearningStep): LearningEntry[] {
  const { thinking, sq, search = [] } = step
  const last = entries.at(-1)
  const isFull = Boolean(last?.thinking || last?.sqdata?.length) && Boolean(thinking || sq)
  if (!last || (isFull && !completes(last, step))) return [...entries, { thinking, sqdata: sq, search: [...search] }]
  const merged = {
    thinking: last.thinking || thinking,
    sqdata: last.sqdata?.length ? last.sqdata : (sq ?? last.sqdata),
    search: [...last.search, ...search],
  }
  return entries.with(-1, merged)
}

/** Merges a step into the chapters; those that it doesn't concern stay the same objects. A step of no chapter is ignored. */
export function getChapterSource(step: LearningStep, chapters: LearningChapter[]): LearningChapter[] {
  const { chapterTitle } = step
  if (!chapterTitle) return chapters
  const place = chapters.findIndex((known) => known.chapterTitle === chapterTitle)
  const chapter = { chapterTitle, thinkingObj: withStep(chapters[place]?.thinkingObj ?? [], step) }
  return place < 0 ? [...chapters, chapter] : chapters.with(place, chapter)
}

export const transformLearningData = (steps: readonly LearningStep[]): LearningChapter[] =>
  steps.reduce<LearningChapter[]>((chapters, step) => getChapterSource(step, chapters), [])
