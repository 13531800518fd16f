import { createStore } from 'zustand/vanilla'
import { asFields, asList, type ChatAnswerRecord, type ChatRecord, firstText } from '../../conversation'
import type { EditorBaseParam } from '../records'

/** The answer that the editor was opened with. */
export const handOff = createStore<{ item?: ChatAnswerRecord }>(() => ({}))

/** Scene of answers that were made in the editor; "301" is plain writing. */
function sceneOf(record: ChatRecord | undefined): string {
  const entries = asList(record?.extension).map((entry) => asFields(entry))
  return firstText(entries.find((entry) => entry?.application === 'vedrix_answer')?.sceneType)
}

interface Opened {
  chatId: string
  item?: ChatAnswerRecord
  /** Newest first. */
  records: readonly ChatRecord[]
  ssoSessionId: string
}

/** Tells the editor which conversation it works for. */
export function getEditorHandoffParams({ chatId, item, records, ssoSessionId }: Opened): EditorBaseParam {
  const pageScene = sceneOf(records.findLast((record) => sceneOf(record)))
  return {
    chatId,
    sid: firstText(item?.sid),
    ssoSessionId,
    sceneType: sceneOf(item) || pageScene || '301',
  }
}
