import { atom } from 'jotai'

export const isDeepReportAtom = atom(false)
/** Sent with a report's request; "life-skill-mbti" for the choice of a career. */
export const deepReportTypeAtom = atom('v2')
export const isRecoverDeepReportAtom = atom(false)
export const lifeChooseSkillsAtom = atom<string[]>([])
export const lifeChooseMbtiAtom = atom('')
