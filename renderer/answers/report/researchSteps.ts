/*
 * Turns a report's thinking and chapters into an ordered list of steps: understanding first, then
 * the studied chapters, then completion once `time` is set. At most one step is marked as running,
 * and none when `running` is false.
 */
import type { ResearchChapter, ShownReport } from './readReport'

export interface ResearchStep {
  title: string
  isRunning: boolean
  /** Markdown. */
  text?: string
  chapter?: ResearchChapter
}

const UNDERSTANDING = 'deep_report_outline'
const LEARNING = 'deep_report_learning'

/** What has been and is being done for a report. Chapters for which nothing was looked up aren't steps. */
export function researchSteps(
  { thinking, chapters, step, time }: Pick<ShownReport, 'thinking' | 'chapters' | 'step' | 'time'>,
  running: boolean,
): ResearchStep[] {
  // Only a chapter's first entry is looked at; without entries `first` is undefined and the
  // chapter is dropped.
  const studied = chapters.filter(({ entries: [first] }) => first?.thinking && first.queries.length > 0)
  const steps: ResearchStep[] = [
    { title: '理解用户问题', isRunning: running && step === UNDERSTANDING, text: thinking },
    ...studied.map((chapter, index) => ({
      title: announce(chapter.title, index),
      isRunning: running && step === LEARNING && index === studied.length - 1,
      chapter,
    })),
  ]
  return time ? [...steps, { title: '完成报告', isRunning: false }] : steps
}

function announce(title: string, index: number): string {
  // Drops the chapter number: as first chapter, 一、客流 becomes 首先，我将对客流进行研究.
  const name = title.replace(/^[一二三四五六七八九十]+、/, '')
  return index === 0 ? `首先，我将对${name}进行研究` : `接下来，我将进一步分析${name}`
}
