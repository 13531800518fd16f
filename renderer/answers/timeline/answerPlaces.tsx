/** Where features draw around answers: `desk/` and `windows/` fill the lists, whoever shows answers draws them. */
import { type ComponentType, createContext, useContext } from 'react'
import type { Id } from '../../../shared/service/endpoint'
import type { ChatSession, ChatAnswerRecord, ChatQuestionRecord, NewLineTurn } from '../../conversation'

export interface AnswerPartProps {
  answer: ChatAnswerRecord
  /** A greeting has none. */
  question?: ChatQuestionRecord
  /** An answer of the newer protocol. */
  turn?: NewLineTurn
  /** More of it is coming. */
  running?: boolean
  /** Absent where the conversation is only read. */
  session?: ChatSession
}
type AnswerPart = ComponentType<AnswerPartProps>

export interface AnswerPlaces {
  /** Over the text of an older answer. */
  above?: readonly AnswerPart[]
  /** In its place: the first one that takes the answer. */
  instead?: readonly { takes: (answer: ChatAnswerRecord) => boolean; Part: AnswerPart }[]
  below?: readonly AnswerPart[]
  /** Beside the buttons under a finished answer of either protocol. */
  actions?: readonly AnswerPart[]
  /** Makes slides of a finished report; without it reports don't offer them. */
  makeSlides?: (report: ReportFile) => void
  /** Plays the films of answers; without it they only show their covers. */
  films?: FilmOpener
}

export interface ReportFile {
  chatId: Id
  title: string
  /** Its text in Markdown. */
  link: string
}

export interface FilmOpener {
  open: (answer: ChatAnswerRecord) => void
  /** One that stands in an answer's text. */
  openLink: (address: string) => void
  /** Changes who speaks in it, and how. */
  edit: (answer: ChatAnswerRecord) => void
}

export const AnswerPlacesContext = createContext<AnswerPlaces>({})

export function AnswerParts({ at, ...part }: AnswerPartProps & { at: 'above' | 'below' | 'actions' }) {
  return useContext(AnswerPlacesContext)[at]?.map((Part, index) => <Part key={index} {...part} />)
}
