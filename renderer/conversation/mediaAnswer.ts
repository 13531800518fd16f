import { isWebAddress } from '../shell/openLink'
import type { ChatAnswerRecord } from './records'
import { asFields, firstText } from './values'

const FILMS: readonly unknown[] = ['video', 'multi_video', 'multi_video_edited']

const PICTURES: readonly unknown[] = ['multi_image_url', 'picture']

export const isFilm = ({ type }: ChatAnswerRecord): boolean => FILMS.includes(type)

/** Whether an answer is a film, a picture or a sound: its text only describes that to programs. */
export const isMediaAnswer = (answer: ChatAnswerRecord): boolean =>
  isFilm(answer) || answer.type === 'multi_image_url' || answer.type === 'audio'

export const isSpoken = ({ type }: ChatAnswerRecord): boolean => type === 'multi_audio' || type === 'audio'

/** The address of an answer's picture, or of its film's cover. Empty when it has none. */
export function pictureOfAnswer(answer: ChatAnswerRecord): string {
  const { type, thumbUrl, url } = answer
  const address = PICTURES.includes(type)
    ? firstText(asFields(url)?.url, url)
    : isFilm(answer)
      ? firstText(thumbUrl)
      : ''
  return isWebAddress(address) ? address : ''
}
