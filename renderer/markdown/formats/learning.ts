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

/** Merges a step into the list, which it changes and answers. A step of no chapter is ignored. */
export function getChapterSource(step: LearningStep, chapters: LearningChapter[]): LearningChapter[] {
  const { chapterTitle, thinking, sq, search = [] } = step
  if (!chapterTitle) return chapters
  let chapter = chapters.find((known) => known.chapterTitle === chapterTitle)
  if (!chapter) chapters.push((chapter = { chapterTitle, thinkingObj: [] }))

  const last = chapter.thinkingObj.at(-1)
  const isFull = Boolean(last?.thinking || last?.sqdata?.length) && Boolean(thinking || sq)
  if (!last || (isFull && !completes(last, step))) {
    chapter.thinkingObj.push({ thinking, sqdata: sq, search: [...search] })
    return chapters
  }
  last.thinking ||= thinking
  if (!last.sqdata?.length) last.sqdata = sq ?? last.sqdata
  last.search.push(...search)
  return chapters
}

export const transformLearningData = (steps: readonly LearningStep[]): LearningChapter[] =>
  steps.reduce<LearningChapter[]>((chapters, step) => getChapterSource(step, chapters), [])
