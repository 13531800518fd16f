import { decode } from 'js-base64'
import type { VmsGoingProps, VmsGoingResult, VmsStartProps, VmsStartResult } from '../../../shared/service/films'
import { asItCame } from '../../../shared/nulls'
import { asFields, type ChatAnswerRecord, firstText, parseFields } from '../../conversation'

/** How a film was played, as the service keeps it with its answer. */
export interface VmsReplayRecord {
  newStartProps: VmsStartProps
  newGoingProps: Omit<VmsGoingProps, 'session'>
  roomId: string
}

export function readReplay(text: unknown): VmsReplayRecord | undefined {
  const { newStartProps, newGoingProps, roomId } = parseFields(text) ?? {}
  const [start, going] = [asFields(newStartProps), asFields(newGoingProps)]
  if (!start || !going) return undefined
  const { ctrlW } = going
  return {
    newStartProps: asItCame(start) as unknown as VmsStartProps,
    newGoingProps: {
      content: firstText(going.content),
      vcn: firstText(going.vcn),
      ctrlW: typeof ctrlW === 'string' ? ctrlW : JSON.stringify(asItCame(ctrlW) ?? null),
    },
    roomId: firstText(roomId),
  }
}

/** What the service made of the wishes, for the next time. */
export function writeReplay(
  start: VmsStartResult['payload'],
  { bgi, ctrlw_text, vcn_id }: VmsGoingResult['payload'],
  roomId: string,
): VmsReplayRecord {
  return {
    newStartProps: {
      ava: start.ava_id,
      bgi: start.bgi_id,
      bgm: start.bgm_id,
      editMode: true,
      vcn: start.vcn_id,
      thumbnail: start.thumbnail,
    },
    newGoingProps: {
      ctrlW: decode(ctrlw_text),
      vcn: vcn_id,
      content: bgi.map(({ Sentence }) => `${Sentence}。`).join(''),
    },
    roomId,
  }
}

/** How films of this page were played that came without a record. */
const played = new Map<string, string>()

export const withReplay = (answer: ChatAnswerRecord): ChatAnswerRecord => ({
  ...answer,
  url: answer.url || played.get(firstText(answer.sid)),
})

export const keepReplay = ({ sid }: ChatAnswerRecord, text: string): void => void played.set(firstText(sid), text)

/** The text by which the service knows how an answer's film was played. Empty: it never was. */
export const replayTextOf = (answer: ChatAnswerRecord): string => firstText(withReplay(answer).url)
