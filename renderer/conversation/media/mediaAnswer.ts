import type { ChatAnswerRecord } from '../records'

const FILMS: readonly unknown[] = ['video', 'multi_video', 'multi_video_edited']

export const isFilm = ({ type }: ChatAnswerRecord): boolean => FILMS.includes(type)

/** Whether an answer is a film, a picture or a sound: its text only describes that to programs. */
export const isMediaAnswer = (answer: ChatAnswerRecord): boolean =>
  isFilm(answer) || answer.type === 'multi_image_url' || answer.type === 'audio'

export const isSpoken = ({ type }: ChatAnswerRecord): boolean => type === 'multi_audio' || type === 'audio'
