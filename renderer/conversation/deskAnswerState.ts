import { ask } from '../shell/host'

export interface DeskAnswerState {
  deskAnswerLoad: boolean
  deskAnswerComplete: boolean
  /** Step of the slide generator; empty when it doesn't run. */
  deskPptGenProcess: string
}

/** What the desk is answering, for windows that may ask only while it rests. */
export async function readDeskAnswerState(): Promise<DeskAnswerState> {
  const isLoading = await ask('store:get', 'is-answer-loading')
  const isComplete = await ask('store:get', 'is-answer-complete')
  const process = await ask('store:get', 'ppt-gen-process')
  return {
    deskAnswerLoad: isLoading === true,
    // unknown until the first answer
    deskAnswerComplete: isComplete !== false,
    deskPptGenProcess: typeof process === 'string' ? process : '',
  }
}
