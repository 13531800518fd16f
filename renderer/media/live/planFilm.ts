import type { VmsGoingProps, VmsStartProps } from '../../../shared/service/films'
import { asFields, type ChatAnswerRecord, firstText, transformMultiModal } from '../../conversation'
import { readReplay } from './replay'

/** What a film needs to be played. */
export interface FilmPlan {
  start: VmsStartProps
  going: Omit<VmsGoingProps, 'session'>
  /** Whether the service has to find a place for the person. */
  needsScene: boolean
  /** It was played before: nothing new is to be kept. */
  isReplay: boolean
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
