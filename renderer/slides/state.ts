import { atom, getDefaultStore } from 'jotai'
import { onConversationChange } from '../conversationList'
import type { ReportFile } from '../answers'

/** The report that slides are being made of. */
export const reportForSlidesAtom = atom<ReportFile | null>(null)
onConversationChange(() => getDefaultStore().set(reportForSlidesAtom, null))
