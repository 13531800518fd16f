import { decode } from 'js-base64'
import { asFields, type ChatAnswerRecord, firstText, parseFields, transformMultiModal } from '../../conversation'
import type { VmsGoingProps, VmsGoingResult, VmsStartProps, VmsStartResult } from '../../../shared/service/films'

/** What a film needs to be played. */
export interface FilmPlan {
  start: VmsStartProps
  going: Omit<VmsGoingProps, 'session'>
  /** Whether the service has to find a place for the person. */
  needsScene: boolean
  /** It was played before: nothing new is to be kept. */
  isReplay: boolean
}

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
    newStartProps: start as unknown as VmsStartProps,
    newGoingProps: {
      content: firstText(going.content),
      vcn: firstText(going.vcn),
      ctrlW: typeof ctrlW === 'string' ? ctrlW : JSON.stringify(ctrlW ?? null),
    },
    roomId: firstText(roomId),
  }
}

/** Nothing for an answer whose film can't be read. */
export function planFilm({ type, message, url, thumbUrl }: ChatAnswerRecord): FilmPlan | undefined {
  const isEdited = type === 'multi_video_edited'
  const replay = readReplay(url)
  if (replay) return { start: replay.newStartProps, going: replay.newGoingProps, needsScene: !isEdited, isReplay: true }
  const block = asFields(transformMultiModal(message)?.data)
  if (!block) return undefined
  if (isEdited) {
    const { startProps, bgiProps, content } = block
    const start = asFields(startProps) as VmsStartProps | undefined
    if (!start) return undefined
    const ctrlW = JSON.stringify({ avatar: bgiProps })
    const going = { content: firstText(content), vcn: start.vcn, ctrlW }
    return { start, going, needsScene: false, isReplay: false }
  }
  const { Speech, Vision, bgm, content } = asFields(asFields(block.args)?.parameters) ?? {}
  const text = firstText(content)
  const vcn = JSON.stringify(Speech)
  return {
    start: { vcn, ava: JSON.stringify(Vision), bgm: JSON.stringify(bgm), bgi: text, thumbnail: firstText(thumbUrl) },
    going: { content: text, vcn, ctrlW: null },
    needsScene: true,
    isReplay: false,
  }
}

/** Where a film takes place: "telvo://SERVER/…/ROOM". */
export function readStreamAddress(address = ''): { server: string; roomId: string } | undefined {
  const [, server, roomId] = /^telvo:\/\/([^/]+)\/(?:.*\/)?([^/]+)$/.exec(address) ?? []
  return server && roomId ? { server, roomId } : undefined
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
