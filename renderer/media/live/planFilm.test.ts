/*
 * Checks the way from an answer to a plan, from a stream address to a room, and from the service's
 * results to a replay record. The plan cases cover new, edited and replayed films, since each
 * fills start and going from other fields. The shared samples below are built so that an expected
 * value shows which source it came from.
 */
import { encode } from 'js-base64'
import { expect, test } from 'vitest'
import type { ChatAnswerRecord } from '../../conversation'
import { planFilm, readStreamAddress } from './planFilm'
import { writeReplay } from './replay'

const answer = (fields: Partial<ChatAnswerRecord>): ChatAnswerRecord => ({ origin: 'resp', message: '', ...fields })
const block = (kind: string, data: object) => `\`\`\`${kind}\n${JSON.stringify(data)}\n\`\`\``

/**
 * The wishes are objects here, and the plan has to carry them as JSON text: the voice becomes
 * '{"vcn":"soft"}' and the empty music '{}'. The whole text also serves as the wish for a
 * background.
 */
const first = block('multi_video', {
  args: { parameters: { Vision: { name: '小雨' }, Speech: { vcn: 'soft' }, bgm: {}, content: '你好。再见。' } },
})
const startProps = { ava: '7', vcn: 'calm', bgm: 'm', bgi: 'b', editMode: true, thumbnail: 'b' } as const
/**
 * The ranges under bgiProps come back in the plan as the avatar list inside ctrlW.
 */
const edited = block('multi_video_edited', { startProps, bgiProps: [{ value: 'b', wb: 0, we: 2 }], content: '你好' })
const replay = (ctrlW: unknown) =>
  JSON.stringify({ newStartProps: startProps, newGoingProps: { content: '你好。', vcn: 'calm', ctrlW }, roomId: 'r' })
/**
 * Expected for ctrlW given as the text '{"a":1}' and as the object { a: 1 }, because readReplay
 * leaves text alone and stringifies the rest. needsScene is added by each case, as it depends on
 * the answer's type and not on the record.
 */
const replayed = { start: startProps, going: { content: '你好。', vcn: 'calm', ctrlW: '{"a":1}' }, isReplay: true }

test.each([
  [
    'a new film tells its wishes',
    answer({ type: 'multi_video', message: first, thumbUrl: 't' }),
    {
      start: { vcn: '{"vcn":"soft"}', ava: '{"name":"小雨"}', bgm: '{}', bgi: '你好。再见。', thumbnail: 't' },
      going: { content: '你好。再见。', vcn: '{"vcn":"soft"}', ctrlW: null },
      needsScene: true,
      isReplay: false,
    },
  ],
  [
    'the same, as the history has it',
    answer({ type: 'video', message: encode(first) }),
    expect.objectContaining({ going: { content: '你好。再见。', vcn: '{"vcn":"soft"}', ctrlW: null } }),
  ],
  [
    'an edited one tells its ids, and the background of each sentence',
    answer({ type: 'multi_video_edited', message: edited }),
    {
      start: startProps,
      going: { content: '你好', vcn: 'calm', ctrlW: '{"avatar":[{"value":"b","wb":0,"we":2}]}' },
      needsScene: false,
      isReplay: false,
    },
  ],
  [
    'what was played before plays as it did',
    answer({ type: 'video', message: first, url: replay('{"a":1}') }),
    { ...replayed, needsScene: true },
  ],
  [
    'what goes with the words always travels as text',
    answer({ type: 'multi_video_edited', url: replay({ a: 1 }) }),
    { ...replayed, needsScene: false },
  ],
  ['a damaged one has no plan', answer({ type: 'video', message: '```multi_video\n{"args": ' }), undefined],
])('%s', (_case, film, plan) => expect(planFilm(film)).toEqual(plan))

// The server is what stands before the first slash, port included, and the room is the last
// segment; "live" between them is skipped. An address that ends with a slash has no last segment
// and so no room.
test.each([
  ['telvo://media.test:81/live/room-1', { server: 'media.test:81', roomId: 'room-1' }],
  ['telvo://media.test/room-1', { server: 'media.test', roomId: 'room-1' }],
  ['telvo://media.test/live/', undefined],
  [undefined, undefined],
])('%s leads to its room', (address, room) => expect(readStreamAddress(address)).toEqual(room))

test('every sentence that is kept ends with its mark', () => {
  const start = { ava_id: '7', bgi_id: 'b', bgm_id: 'm', vcn_id: 'calm', thumbnail: 't' }
  // The voice differs from that of start, so the test shows that each half of the record keeps its
  // own. The encoded text holds a character beyond ASCII, which decoding has to bring back intact.
  const going = { bgi: [{ Sentence: '你好' }, { Sentence: '再见' }], ctrlw_text: encode('{"句":1}'), vcn_id: 'warm' }
  expect(writeReplay(start, going, 'r')).toEqual({
    newStartProps: { ava: '7', bgi: 'b', bgm: 'm', editMode: true, vcn: 'calm', thumbnail: 't' },
    newGoingProps: { ctrlW: '{"句":1}', vcn: 'warm', content: '你好。再见。' },
    roomId: 'r',
  })
})
