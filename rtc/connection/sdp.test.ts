/*
 * Checks the rewriting of offers and answers on short hand-made texts, and the choice of the
 * lowest bitrate. The samples hold just the lines a rule looks at, and most tests compare the
 * whole result, so a line that is lost, added or moved shows up.
 */
import { expect, test } from 'vitest'
import { lowestBitrate } from './Publisher'
import { askMinBitrate, askReferenceTimes, completeAnswer, keepCodec, preferTransport } from './sdp'

/**
 * The empty last element gives the text a closing line break, as session descriptions have.
 */
const text = (...lines: string[]) => [...lines, ''].join('\r\n')

/**
 * Payload 10 is also how 102 and 103 begin, so a filter that compared only the beginnings would
 * remove H264 along with VP8.
 */
const picture = text(
  'v=0',
  'm=video 9 UDP/TLS/RTP/SAVPF 10 11 102 103',
  'a=rtpmap:10 VP8/90000',
  'a=rtcp-fb:10 nack',
  'a=rtpmap:11 rtx/90000',
  'a=fmtp:11 apt=10',
  'a=rtpmap:102 H264/90000',
  'a=rtcp-fb:102 nack',
  'a=fmtp:102 profile-level-id=42e01f',
  'a=rtpmap:103 rtx/90000',
  'a=fmtp:103 apt=102',
)
const h264 = ['a=rtpmap:102 H264/90000', 'a=rtcp-fb:102 nack', 'a=fmtp:102 profile-level-id=42e01f']

test('an offer keeps one codec, whose number may begin like that of another', () => {
  // Payload 103 goes too, as its rtpmap line names rtx and not H264. The m= line still lists all
  // four numbers, because only the attribute lines are filtered.
  expect(keepCodec(picture, 'h264')).toBe(text('v=0', 'm=video 9 UDP/TLS/RTP/SAVPF 10 11 102 103', ...h264))
})

test.each([
  ['asks for a lowest bitrate', askMinBitrate(text(...h264), 200), `${h264[2]};x-google-min-bitrate=200`],
  ['asks for none of 0', askMinBitrate(text(...h264), 0), h264[2]],
  [
    'keeps what the server says',
    completeAnswer(text('a=fmtp:1 x-google-min-bitrate=5'), 9),
    'a=fmtp:1 x-google-min-bitrate=5',
  ],
])('%s', (_case, sdp, line) => expect(sdp.split('\r\n')).toContain(line))

// Without a minimum in the profile the bitrate itself counts, up to 200 for one layer and 600 for
// two: 150 stays 150, 800 becomes 200 or 600. A profile's 300 wins over both.
test.each([
  ['a modest picture', 0, 150, false, 150],
  ['a large one', 0, 800, false, 200],
  ['two layers', 0, 800, true, 600],
  ['a profile of its own', 300, 800, true, 300],
])('the lowest bitrate of %s', (_case, ofProfile, bitrate, hasLayers, lowest) => {
  expect(lowestBitrate(ofProfile, bitrate, hasLayers)).toBe(lowest)
})

test('an answer gets short packets unless it says otherwise', () => {
  // The new line goes right before the first fmtp line. A lowest bitrate of 0 leaves that line
  // itself unchanged.
  expect(completeAnswer(text('a=rtpmap:1 opus', 'a=fmtp:1 x'), 0)).toBe(
    text('a=rtpmap:1 opus', 'a=ptime:10', 'a=fmtp:1 x'),
  )
  expect(completeAnswer(text('a=ptime:20', 'a=fmtp:1 x'), 0)).toBe(text('a=ptime:20', 'a=fmtp:1 x'))
})

test('reference times are asked for each payload, behind the other wishes of its section', () => {
  const audio = ['m=audio 9 RTP 96 97', 'a=rtcp-fb:96 nack', 'a=fmtp:96 x']
  const video = ['m=video 9 RTP 98', 'a=mid:1']
  // Sound has a feedback line, so the requests for 96 and 97 follow it, ahead of the fmtp line.
  // The video section has none and gets its request at the end.
  expect(askReferenceTimes(text('v=0', ...audio, ...video))).toBe(
    text(
      'v=0',
      ...audio.slice(0, 2),
      'a=rtcp-fb:96 rrtr',
      'a=rtcp-fb:97 rrtr',
      audio[2]!,
      ...video,
      'a=rtcp-fb:98 rrtr',
    ),
  )
})

/**
 * The transport is written in both cases on purpose: matching must not depend on it.
 */
const [udp, udp2, tcp] = ['a=candidate:1 1 UDP a', 'a=candidate:2 1 udp b', 'a=candidate:3 1 tcp c']

// Lines that aren't candidates, such as a=mid:0, stay whichever transport is chosen.
test.each([
  ['auto', [udp, tcp], [udp, tcp]],
  ['tcp', [udp, 'a=mid:0', udp2, tcp], ['a=mid:0', tcp]],
  ['udp', [udp, tcp], [udp]],
] as const)('%s takes the other transport away', (iceType, given, left) => {
  expect(preferTransport(text(...given), iceType)).toBe(text(...left))
})

test('lines may end with a bare line feed', () => {
  expect(preferTransport([udp, tcp, ''].join('\n'), 'auto')).toBe(text(udp, tcp))
})

test('an answer with one transport leaves no choice', () => {
  expect(preferTransport(text(udp), 'tcp')).toBeUndefined()
})
