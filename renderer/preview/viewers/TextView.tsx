import { useEffect, useMemo } from 'react'
import { decodeText } from './decodeText'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

const LINES = 200

export default function TextView({ data, onDrawn }: ViewerProps) {
  const pieces = useMemo(() => cutText(decodeText(data)), [data])
  useEffect(onDrawn, [onDrawn])
  return (
    <div className={css.scroll} tabIndex={0}>
      <div className={css.paper}>
        {pieces.map((piece, index) => (
          <pre key={index} className={css.text}>
            {piece}
          </pre>
        ))}
      </div>
    </div>
  )
}

/** Only pieces on the screen are laid out. */
function cutText(text: string): string[] {
  const lines = text.split(/\r?\n/)
  return Array.from({ length: Math.ceil(lines.length / LINES) }, (_, index) =>
    lines.slice(index * LINES, (index + 1) * LINES).join('\n'),
  )
}
