import { atom } from 'jotai'
import type { Id } from '../../shared/service/endpoint'

/** 0: none chosen. */
export const askPptTemplateType = atom<Id>(0)
export const pptTemplateDataAtom = atom<{ id: Id; thumbnail: string }[]>([])
