import type { Env } from 'markdown-it'

/** Display formulas and comments begin only where their end is found, at most so many characters behind. */
const FARTHEST = 5000

const KEY = 'awaitsEnd'

/** The first line where something begins whose end may still come: from there on a growing text isn't settled. */
export const firstAwaiting = (env: Env): number => (env[KEY] as number | undefined) ?? Infinity

const GROWS = 'grows'

/** Tells the rules that the text's last line may still go on. */
export const markGrowing = (env: Env): void => void (env[GROWS] = true)

/** Whether more of this text's last line may come. */
export const grows = (env: Env): boolean => env[GROWS] === true

/** Where each mark was last found, so that a text full of beginnings isn't searched anew for each of them. */
const found = new Map<string, { text: string; from: number; at: number }>()

/** Place of the next such mark that doesn't follow a backslash, or -1 when it is missing or too far away. */
export function findEnd(text: string, mark: string, from: number): number {
  let known = found.get(mark)
  if (!known || from < known.from || from > known.at || text !== known.text) {
    let at = text.indexOf(mark, from)
    while (at > 0 && text[at - 1] === '\\') at = text.indexOf(mark, at + 1)
    known = { text, from, at: at < 0 ? Infinity : at }
    found.set(mark, known)
  }
  return known.at - from > FARTHEST ? -1 : known.at
}

/** The same for something that begins in a line and may end in any later one. */
export function findLaterEnd(
  text: string,
  mark: string,
  from: number,
  { env, line }: { env: Env; line: number },
): number {
  const at = findEnd(text, mark, from)
  if (at < 0 && text.length - from <= FARTHEST + mark.length) env[KEY] = Math.min(firstAwaiting(env), line)
  return at
}
