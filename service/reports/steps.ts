/*
 * Builds the timed steps by which a piece of research reaches the reader, and folds the frames of
 * such an answer back into the one string that the history keeps. The writers cut long texts with
 * `cutText` and wrap each piece as its frame type wants it, so a reader has to join the pieces
 * again. `storedReport` does that joining by type, without the timing. Both ends must agree on the
 * shape of `data` for each type, because it is typed as unknown in between.
 */
import { cutText } from '../answers/pieces'
import type { AnswerStep, ReportFrame, ReportStep } from '../answers/steps'
import type { Research } from './outline'

/** Thinking and searching take most of the time. */
const SEARCH_SECONDS = 2.5

const step = (type: string, data: unknown, seconds = 0.1): ReportStep => ({
  kind: 'report',
  frame: { type, data },
  seconds,
})

/** A text in pieces, each wrapped as its kind of frame wants it. */
const inPieces = (type: string, text: string, wrap: (piece: string) => unknown): ReportStep[] =>
  cutText({ kind: 'text', text }).map(({ after, step: piece }) =>
    step(type, wrap(piece && 'text' in piece ? piece.text : ''), after / 1_000),
  )

export const askBack = ({ confirm }: Research): ReportStep[] =>
  inPieces('deep_report_confirm', confirm, (content) => ({ confirm: { content, status: 1 } }))

export const wholeText = ({ title, chapters }: Research) =>
  [`# ${title}`, ...chapters.map((chapter) => `## ${chapter.title}\n\n${chapter.text}`)].join('\n\n')

/** `address` is where the finished report can be had, without its extension. */
export function writeResearch(research: Research, address: string): ReportStep[] {
  const { title, thinking, chapters } = research
  const text = wholeText(research)
  // Reads the headings from the joined text, so a heading inside a chapter's own text counts as
  // well. A title and two plain chapters give ids 1, 2, 3 with levels 1, 2, 2.
  const headings = [...text.matchAll(/^(#+) (.*)$/gm)]
  return [
    ...inPieces('deep_report_outline', thinking, (piece) => ({ outline: { thinking: piece, status: 1 } })),
    ...headings.map(([, marks = '', heading], index) =>
      step('deep_report_outline', { outline: { chapter: { id: index + 1, level: marks.length, title: heading } } }),
    ),
    step('deep_report_outline_done', {}),
    ...chapters.flatMap(({ title: chapterTitle, study, queries, pages }, index) => {
      // `completed` counts whole chapters and goes up only with a chapter's third frame: the first
      // of three chapters sends 0, 0 and then 1 of 3.
      const learn = (found: object, completed: number, seconds: number) => {
        const tasks = { CompletedTasks: completed, totalTasks: chapters.length }
        return step('deep_report_learning', { learning: { chapterTitle, ...found, ...tasks } }, seconds)
      }
      return [
        learn({ thinking: study }, index, SEARCH_SECONDS),
        learn({ sq: queries }, index, 0.8),
        learn({ search: pages }, index + 1, SEARCH_SECONDS),
      ]
    }),
    ...inPieces('deep_report_content', text, (content) => ({ content: { content } })),
    step('deep_report_report', {
      report: {
        reportLink: `${address}.md`,
        wordLink: `${address}.docx`,
        pdfLink: `${address}.pdf`,
        htmlLink: `${address}.html`,
        shareKey: address.split('/').at(-1) ?? title,
      },
    }),
  ]
}

export const isReport = (step: AnswerStep): step is ReportStep => step.kind === 'report'

/**
 * Written out without `step`, since the code and message belong to the frame itself and not to its
 * data.
 */
export const limitReached = (): ReportStep[] => [
  {
    kind: 'report',
    seconds: 0.5,
    frame: { type: 'error', data: '', code: 20002, message: '今天的研究次数已经用完，明天再来吧' },
  },
]

/** The picker of a new life; once it was used, the stored answer names the choice. */
export const offerLives = (): ReportStep[] => [
  ...inPieces('deep_report_confirm', '如果可以重新开始，您想带上什么？', (content) => ({
    confirm: { content, status: 1 },
  })),
  step('deep_report_life', { isLifeChoose: true }),
]

/**
 * The pieces of reasoning are bare strings, not objects; `storedReport` counts on that when it
 * joins them.
 */
export const writeLife = (address: string): ReportStep[] => [
  ...inPieces('reasoning', '先看选中的两项技能怎样互相帮助，再想这样的人会在哪里停下来。', (piece) => piece),
  step('deep_report_life_report', { report: { htmlLink: `${address}.html`, shareKey: address.split('/').at(-1) } }, 2),
]

/** What the history keeps: for each kind of frame one that holds all of it. */
export function storedReport(frames: ReportFrame[], milliseconds: number): string {
  // A Map keeps a key where it was first set, so the stored frames follow the order in which their
  // types first came, however often they are replaced.
  const kept = new Map<string, ReportFrame>()
  // These two grow while the frames are read. The kept frames point at them and are turned into
  // text only at the end, so they hold everything by then.
  const outline = { thinking: '', chapter: [] as unknown[] }
  const learning: unknown[] = []
  const texts: Record<string, string> = {}
  // Returns all the text of that type so far, which lets each new frame replace the kept one.
  const add = (type: string, piece: string) => (texts[type] = (texts[type] ?? '') + piece)
  for (const frame of frames) {
    const { type, data } = frame
    const fields = data as Record<string, Record<string, string>>
    if (type === 'text' || type === 'reasoning') kept.set(type, { type, data: add(type, String(data)) })
    else if (type === 'deep_report_confirm')
      kept.set(type, { type, data: { confirm: { content: add(type, fields.confirm?.content ?? '') } } })
    else if (type === 'deep_report_content')
      kept.set(type, { type, data: { content: add(type, fields.content?.content ?? '') } })
    else if (type === 'deep_report_outline') {
      // An outline frame carries either a piece of thinking or a chapter, so each may be missing.
      outline.thinking += fields.outline?.thinking ?? ''
      if (fields.outline?.chapter) outline.chapter.push(fields.outline.chapter)
      kept.set(type, { type, data: { outline } })
    } else if (type === 'deep_report_learning') {
      learning.push(fields.learning)
      kept.set(type, { type, data: { learning } })
    } else if (type !== 'deep_report_outline_done') kept.set(type, frame)
  }
  return JSON.stringify([...kept.values(), { type: 'done', data: { consume: milliseconds } }])
}
