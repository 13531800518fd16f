import { asList, type Fields, firstText } from '../../conversation'

export interface AnnouncedSteps {
  /** 0: a list; 1: only the running one. */
  type: 0 | 1
  /** Index of the running one. */
  status: number
  titles: string[]
}

/** The steps before an answer, as the service announces them. Nothing once the last one is reached. */
export function readSteps(steps: Fields | null | undefined): AnnouncedSteps | undefined {
  const { type = 0, status, text } = steps ?? {}
  const titles = asList(text).map((title) => firstText(title))
  if ((type !== 0 && type !== 1) || typeof status !== 'number' || titles.length - 1 <= status) return undefined
  return { type, status, titles }
}
