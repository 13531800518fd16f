/*
 * Copies the pieces in order into one array of the given size: bytes beyond it throw, missing ones
 * stay zero.
 */
import { Turn } from './office/Turn'

export async function joinBytes(
  pieces: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
  size: number,
  signal: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  const turn = new Turn(signal)
  const whole = new Uint8Array(size)
  let at = 0
  for await (const piece of pieces) {
    whole.set(piece, at)
    at += piece.length
    await turn.offer()
  }
  return whole
}
