import { startTransition, useEffect, useState } from 'react'
import { readTexts } from './decodeText'
import { endOfPiece } from './endOfPiece'
import { type Steps, Turn } from './office/Turn'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

const LINES = 200
/** A line may be as long as the whole file. */
const LETTERS = 16_000

export default function TextView({ data, onDrawn, onFail }: ViewerProps) {
  const [pieces, setPieces] = useState<string[]>()
  useEffect(() => {
    const shown = new AbortController()
    const read = async (): Promise<void> => {
      const texts = await readTexts(data, shown.signal)
      const found = await new Turn(shown.signal).finish(cutTexts(texts))
      // so that the page answers while they are made
      startTransition(() => setPieces(found))
    }
    read().catch((error: unknown) => shown.signal.aborted || onFail(error))
    return () => shown.abort()
  }, [data, onDrawn, onFail])
  useEffect(() => {
    if (pieces) onDrawn()
  }, [pieces, onDrawn])
  return (
    <div className={css.scroll} tabIndex={0}>
      <div className={css.paper}>
        {pieces?.map((piece, index) => (
          <pre key={index} className={css.text}>
            {piece}
          </pre>
        ))}
      </div>
    </div>
  )
}

/** Only pieces on the screen are laid out. */
function* cutTexts(texts: readonly string[]): Steps<string[]> {
  const pieces: string[] = []
  let rest = ''
  for (const [index, more] of texts.entries()) {
    const text = rest + more
    const isLast = index === texts.length - 1
    let at = 0
    // what may go on in the next text waits for it
    while (isLast ? at < text.length : at + LETTERS < text.length) {
      const limit = at + LETTERS
      let [end, next] = [at, at]
      for (let line = 0; line < LINES && next <= text.length; line++) {
        const found = text.indexOf('\n', next)
        const stop = found < 0 ? text.length : found
        if (stop > limit) break
        ;[end, next] = [stop, stop + 1]
      }
      if (next === at) end = next = endOfPiece(text, at, LETTERS) // a long line goes on below
      pieces.push(text.slice(at, end))
      at = next
      yield
    }
    rest = text.slice(at)
  }
  return pieces
}
