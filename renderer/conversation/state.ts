import { atom } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import type { ChatAnswerRecord, ChatQuestionRecord, DialogTreeItem } from './records'

/** Rounds of questions in the open conversation. */
export const curDialogRound = atom(0)
/** Topics of the open conversation, oldest first. */
export const treeListAtom = atom<DialogTreeItem[]>([])
/** Id of the newest topic; an empty list before there is one. */
export const lastChildChatIdAtom = atom<Id | never[]>([])
/** The messages as the chat page shows them, newest first. */
export const mergedListDataAtom = atom<(ChatQuestionRecord | ChatAnswerRecord)[]>([])
