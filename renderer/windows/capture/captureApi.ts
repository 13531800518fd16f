/*
 * Sends a selected part of the screen to the service to have its text recognised, translated or
 * explained. The first two are plain calls; the explanation is an event stream whose frames are
 * folded into one answer. Each request ends with the caller's signal.
 */
import { createLegacyAnswer, readEventStream, readLegacyFrame } from '../../conversation'
import { captures } from '../../../shared/service/captures'
import { call } from '../../shell/api/call'
import { configuration } from '../../shell/configuration'

/**
 * The one refusal whose message is shown to the user in place of an explanation.
 */
const NOTHING_SEEN = 20009

const fileOf = (image: Uint8Array<ArrayBuffer>): File =>
  new File([image], 'selected-screenshot.png', { type: 'image/png' })

export const ocrImage = (image: Uint8Array<ArrayBuffer>, signal: AbortSignal) =>
  call(captures.recognise, { body: { file: fileOf(image) }, signal })

/**
 * The languages are fixed: from English to Chinese.
 */
export const translateImage = (image: Uint8Array<ArrayBuffer>, signal: AbortSignal) =>
  call(captures.translate, { query: { from: 'en', to: 'cn' }, body: { file: fileOf(image) }, signal })

/** Tells the explanation as it grows. Resolves when it is whole; a refusal that isn't for the user throws. */
export async function explainImage(
  image: Uint8Array<ArrayBuffer>,
  signal: AbortSignal,
  onText: (text: string) => void,
): Promise<void> {
  const body = new FormData()
  body.set('file', fileOf(image))
  let answer = createLegacyAnswer()
  await readEventStream({
    address: `${configuration.serviceOrigin}/${captures.explain.path}`,
    fetch,
    method: 'POST',
    body,
    signal,
    onOpen: (response) => {
      if (!response.ok) throw new Error(`The explanation was answered with ${response.status}`)
    },
    onFrame: ({ data }) => {
      // Frames after the end are ignored, so that they can't alter the finished text.
      if (answer.hasEnded || answer.end) return
      answer = readLegacyFrame(answer, data)
      // Hands over the text the answer holds so far, so the caller replaces what it shows rather
      // than appending.
      if (answer.text) onText(answer.text)
    },
  })
  const { end } = answer
  if (end?.kind !== 'refused') return
  if (end.key !== NOTHING_SEEN) throw new Error(`The explanation was refused with ${end.key}`)
  onText(end.message)
}
