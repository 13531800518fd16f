import { createStore } from 'zustand/vanilla'
import { asFields, asList, type ChatAnswerRecord, type ChatRecord, firstText } from '../../conversation'
import type { EditorBaseParam } from '../records'

/** What the editor was opened with: an answer, or the first question of a conversation that begins in it. */
export interface HandOff {
  item?: ChatAnswerRecord
  resume?: { chatId: string; prompt: string }
  /** Puts that question into the conversation's composer. */
  giveBack?: () => void
}

export const handOff = createStore<HandOff>(() => ({}))

/** Scene of answers that were made in the editor; "301" is plain writing. */
function sceneOf(record: ChatRecord | undefined): string {
  const entries = asList(record?.extension).map((entry) => asFields(entry))
  return firstText(entries.find((entry) => entry?.application === 'vedrix_answer')?.sceneType)
}

interface Opened extends HandOff {
  chatId: string
  /** Newest first. */
  records: readonly ChatRecord[]
  ssoSessionId: string
}

/** Tells the editor which conversation it works for. */
export function getEditorHandoffParams(opened: Opened): EditorBaseParam {
  const { chatId, item, resume, records, ssoSessionId } = opened
  if (resume) return { ...resume, sid: '', ssoSessionId, sceneType: '302' }
  const pageScene = sceneOf(records.findLast((record) => sceneOf(record)))
  return {
    chatId,
    sid: firstText(item?.sid, records.find((record) => record.origin === 'resp' && record.sid)?.sid),
    ssoSessionId,
    sceneType: sceneOf(item) || pageScene || '301',
  }
}
