/** Slides and deep reports. */
import { atom } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'

/** 0: none chosen. */
export const askPptTemplateType = atom<Id>(0)
export const pptTemplateDataAtom = atom<{ id: Id; thumbnail: string }[]>([])

export const isDeepReportAtom = atom(false)
/** Heading of the chapter selected in the outline. */
export const activeH = atom('')
/** Sent with a report's request; "life-skill-mbti" for the choice of a career. */
export const deepReportTypeAtom = atom('v2')
export const isRecoverDeepReportAtom = atom(false)
export const lifeChooseSkillsAtom = atom<string[]>([])
export const lifeChooseMbtiAtom = atom('')
