/*
 * Serves the endpoints for films: opening a room, speaking in it, keeping and sharing the result,
 * and the sounds and pictures for choosing. A film takes two calls: the first puts a person into a
 * room and remembers the look under the room's id, the second needs that id as its session.
 * Finished films are stored on turns of a conversation.
 */
import { randomUUID } from 'node:crypto'
import { films, type VmsGoingResult, type VmsStartResult } from '../../shared/service/films'
import { conversationNamed } from '../conversations/routes'
import { allTurns, addTurn } from '../conversations/branches'
import { makeTurn } from '../conversations/store'
import { speedOf } from '../answers/speed'
import { share } from '../conversations/sharing'
import { writeSound } from '../files/writeSound'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { sendBytes } from '../http/sendFile'
import { castAt, findPerson, findStage, findVoice, coverOfBlock, idOfPerson, stageAt } from './cast'
import { filmFromText } from './filmFromText'
import { PEOPLE, portraitSvg } from './portrait'
import type { Look } from './stage'

/** A second in the film's music. */
const SAMPLE_SECONDS = 3

/**
 * The full stops themselves are lost, and the empty piece after the last one is dropped.
 */
const sentencesOf = (text: string) => text.split('。').filter(Boolean)

/** Who stands in which room. */
const looks = new Map<string, Look>()

async function start(call: Call): Promise<string> {
  call.requireAccount()
  const roomId = randomUUID()
  const look = { person: findPerson(call.text('ava')), background: findStage(call.text('bgi')) }
  const voice = findVoice(call.text('vcn'))
  const { enterRoom } = await import('./stage')
  // The person is in the room before the address goes out, and the look is remembered only once
  // that has worked.
  const host = await enterRoom(roomId, look, voice.pitch)
  looks.set(roomId, look)
  const background = stageAt(call.origin, look.background)
  const result: VmsStartResult = {
    header: { stream_url: `telvo://${host}/live/${roomId}`, session: roomId },
    payload: {
      ava_id: idOfPerson(look.person),
      bgi_id: background,
      bgm_id: call.text('bgm'),
      vcn_id: voice.vcn,
      thumbnail: call.text('thumbnail') || background,
    },
  }
  return JSON.stringify(result)
}

async function speak(call: Call): Promise<string> {
  call.requireAccount()
  const roomId = call.text('session')
  const look = looks.get(roomId)
  const sentences = sentencesOf(call.text('content'))
  // An empty field is read as an empty object, since parsing an empty string would throw.
  const { avatar = [] } = JSON.parse(call.text('ctrlW') || '{}') as { avatar?: { value: string }[] }
  // One background for each sentence. With three sentences and one given background, the other two
  // keep the one chosen at the start.
  const shown = sentences.map((_, index) => avatar[index]?.value ?? stageAt(call.origin, look?.background ?? 0))
  const { speak: speakInRoom } = await import('./stage')
  // False for an unknown session and also when the presenter has already left; both end in the
  // same refusal.
  const isThere =
    look &&
    speakInRoom(
      roomId,
      // a slow answer is also spoken slowly
      sentences.map(({ length }, index) => ({
        length: length / speedOf(''),
        look: { ...look, background: findStage(shown[index] ?? '') },
      })),
    )
  if (!isThere) throw new Refusal('这段视频已经结束，请重新打开')
  // A session speaks once: a second call with the same id finds no look and is refused.
  looks.delete(roomId)
  const result: VmsGoingResult = {
    payload: {
      bgi: sentences.map((Sentence) => ({ Sentence })),
      ctrlw_text: Buffer.from(JSON.stringify({ avatar: shown.map((value) => ({ value })) })).toString('base64'),
      vcn_id: findVoice(call.text('vcn')).vcn,
    },
  }
  return JSON.stringify(result)
}

export const filmRoutes: Route[] = [
  answers(films.start, start),
  answers(films.going, speak),
  answers(films.signature, (call) => `signature-of-${call.requireAccount().id}`),
  answers(films.keep, (call) => {
    // The answer may be in any topic of the conversation, so the turns of all topics are searched.
    const turn = conversationNamed(call, 'chatId')
      .topics.flatMap(allTurns)
      .find(({ reqId }) => reqId === call.text('sid'))
    if (!turn) throw new Refusal('没有找到这条回答')
    // Spreading first keeps what the film already holds, and only the address is replaced.
    turn.film = { ...turn.film, url: call.text('vmsJson') }
  }),
  answers(films.share, (call) => {
    call.requireAccount()
    // The spoken text is wrapped in a conversation of one turn, so that a film can use the
    // ordinary share page.
    const steps = [{ kind: 'text' as const, text: call.text('content') }]
    return `${call.origin}/share/conversations?key=${share('分享的视频', [makeTurn('视频里说的话', steps, Date.now())])}`
  }),
  answers(films.post, (call) => {
    const conversation = conversationNamed(call, 'chatId')
    const turn = makeTurn(call.text('ask'), [], Date.now())
    turn.isOlder = true
    const message = call.text('content')
    // Without a picture from the caller, the cover is worked out from the person and text in the
    // message block.
    const thumbUrl = call.text('thumbUrl') || coverOfBlock(call.origin, message)
    turn.film = { type: call.text('type'), message, thumbUrl }
    const topic = conversation.topics.at(-1)
    if (topic) addTurn(topic, turn)
    // The conversation takes the turn's own time, so the two agree exactly.
    conversation.updatedAt = turn.askedAt
    return turn.reqId
  }),
  answers(films.choices, (call) => castAt(call.origin)),
  answers(films.backgrounds, (call) =>
    call.all('contentList').map((sentence) => {
      // The text picks the first background and the next three follow, wrapping at the number of
      // stages: a first of 4 gives 4, 5, 0, 1.
      const first = findStage(String(sentence))
      // nothing fits silence
      return sentence ? [0, 1, 2, 3].map((step) => ({ url: stageAt(call.origin, (first + step) % 6) })) : []
    }),
  ),
  filmFromText,
  {
    method: 'GET',
    path: 'films/sample.wav',
    // Both 0 and NaN turn into undefined here, which selects the default pitch of 220.
    answer: (call) => sendBytes(call, 'audio/wav', writeSound(SAMPLE_SECONDS, Number(call.text('pitch')) || undefined)),
  },
  {
    method: 'GET',
    path: 'films/cover.svg',
    // A number outside the list finds no person, and then the background is drawn alone.
    answer: (call) =>
      send(call, 'image/svg+xml', portraitSvg(Number(call.text('stage')), PEOPLE[Number(call.text('person'))])),
  },
]
