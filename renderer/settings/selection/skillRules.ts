import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'

/** The service provides these to everybody; the user can't take them away. */
const FIXED = [3, 5, 7]
const SERVICE = 1
const MOST_OWN = 10
/** So many show in the toolbar; the others are folded away. */
export const UNFOLDED = 4
export const PROMPT_LIMIT = 100
export const SELECTION = '{selection}'

/** The list of those who aren't signed in. */
export const defaultArray: SelectionSkillRecord[] = [
  { id: 3, uid: SERVICE, name: '翻译', icon: 'selectwords-translate' },
  { id: 5, uid: SERVICE, name: '收藏', icon: 'selectwords-collect' },
  { id: 7, uid: SERVICE, name: '复制', icon: 'selectwords-copy' },
]

export const isOwn = ({ uid }: SelectionSkillRecord): boolean => uid !== SERVICE
export const isRemovable = ({ id }: SelectionSkillRecord): boolean => !FIXED.includes(id)
export const isFull = (skills: readonly SelectionSkillRecord[]): boolean => skills.filter(isOwn).length >= MOST_OWN

/** The toolbar's width in pixels, from that of its preview. */
export function toolbarWidth(skills: readonly SelectionSkillRecord[], preview: number): number {
  if (skills.length < UNFOLDED) return 250
  const isLong = skills.slice(0, UNFOLDED).every(({ name }) => name.length > 7)
  return isLong ? preview + 30 : preview
}

/** Whether the prompt may hold the mark for the selected text in place of a range. */
export const hasRoomForSelection = (prompt: string, start: number, end: number): boolean =>
  prompt.length - (end - start) + SELECTION.length <= PROMPT_LIMIT
