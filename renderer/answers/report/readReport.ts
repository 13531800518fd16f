/** One form for a report that is being written and for a stored one, whatever its data look like. */
import {
  getCiteSource,
  STOPPED,
  type ChatAnswerRecord,
  asFields,
  asList,
  type Fields,
  firstText,
  listOfFields,
} from '../../conversation'
import { type ChapterNode, handleJsonAnswer, type LearningChapter } from '../../markdown'
import { perObject } from '../process/perObject'

export interface ReportPage {
  /** The number that the report cites it by. */
  id: string
  title: string
  summary: string
  url: string
}

export interface ResearchChapter {
  title: string
  entries: { thinking: string; queries: string[]; pages: ReportPage[] }[]
}

export interface LifeChoice {
  skills: string[]
  mbti: string
}

export interface ShownReport {
  /** What is asked back before the work begins. */
  confirm: string
  offersLife: boolean
  /** Empty until the user has chosen. */
  life: LifeChoice
  reasoning: string
  /** How the question is understood. */
  thinking: string
  outline?: ChapterNode
  chapters: ResearchChapter[]
  text: string
  links: {
    wordLink?: string
    htmlLink?: string
    pdfLink?: string
    mdLink?: string
    lifeLink?: string
    shareKey?: string
  }
  /** null unless it is finished. */
  time: { min: number; sec: number } | null
  /** The kind of part that came last, while more is coming. */
  step: string
}

/** Chapters that haven't changed are the same objects again. */
const readChapter = perObject(({ chapterTitle, thinkingObj }: LearningChapter): ResearchChapter => ({
  title: firstText(chapterTitle),
  entries: listOfFields(thinkingObj).map(({ thinking, sqdata, search }) => ({
    thinking: firstText(thinking),
    queries: asList(sqdata).map((query) => firstText(query)),
    pages: listOfFields(search).map(readPage),
  })),
}))
const readPage = ({ id, title, summary, url }: Fields): ReportPage => ({
  id: firstText(id),
  title: firstText(title, url),
  summary: firstText(summary),
  url: firstText(url),
})
const NONE: ResearchChapter[] = []
const readList = perObject((chapters: object): ResearchChapter[] =>
  listOfFields(chapters).map((chapter) => readChapter(chapter as unknown as LearningChapter)),
)
const readChapters = (chapters: unknown): ResearchChapter[] => (Array.isArray(chapters) ? readList(chapters) : NONE)

const readOutline = (outline: unknown): ChapterNode | undefined =>
  asFields(outline)?.title ? (outline as ChapterNode) : undefined

export const readReport = perObject(({ liveReport, message, answerType }: ChatAnswerRecord): ShownReport => {
  if (liveReport) {
    return {
      confirm: liveReport.botConfirmInfo ?? '',
      offersLife: liveReport.lifeChooseInfo?.isLifeChoose === true,
      life: { skills: [], mbti: '' },
      reasoning: liveReport.reasonContent ?? '',
      thinking: liveReport.botThinkInfo ?? '',
      outline: readOutline(liveReport.botOutlineInfo),
      chapters: readChapters(liveReport.botLearnInfo),
      text: liveReport.curAnsMainContent ?? '',
      links: {},
      time: null,
      step: liveReport.step,
    }
  }
  const stored = handleJsonAnswer(message)
  const life = stored.lifeChooseInfo as Fields
  const { botThinkInfo, botOutlineInfo, botLearnInfo } = stored.drAnswerThink ?? {}
  return {
    confirm: firstText(stored.drAnswerConfirm),
    offersLife: life.isLifeChoose === true,
    life: {
      skills: [life.skill1, life.skill2].map((skill) => firstText(skill)).filter(Boolean),
      mbti: firstText(life.mbti),
    },
    reasoning: firstText(stored.itemReasonMsg),
    thinking: firstText(botThinkInfo),
    outline: readOutline(botOutlineInfo),
    chapters: readChapters(botLearnInfo),
    // what isn't stored in parts is a plain text
    text: firstText(stored.itemAnswerMsg) || (message.startsWith('[') ? '' : message),
    links: stored.drReportLink ?? {},
    // one that was stopped has its time, too
    time: answerType === STOPPED || !(stored.itemAnswerMsg || stored.drReportLink) ? null : stored.consumeTime,
    step: '',
  }
})

/** The pages that the finished report cites, in the order in which they were found. */
export const citedPages = perObject(({ chapters, text }: ShownReport): ReportPage[] =>
  getCiteSource(
    text,
    chapters.flatMap(({ entries }) => entries.flatMap(({ pages }) => pages)),
  ),
)
