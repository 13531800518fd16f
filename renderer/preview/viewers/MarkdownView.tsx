import { useEffect, useMemo } from 'react'
import { MarkdownAnswer, MediaOnPress } from '../../markdown'
import { decodeText } from './decodeText'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

export default function MarkdownView({ data, onDrawn }: ViewerProps) {
  const text = useMemo(() => decodeText(data), [data])
  useEffect(onDrawn, [onDrawn])
  return (
    <div className={css.scroll} tabIndex={0}>
      <article className={css.paper}>
        {/* the file may come from anywhere, and tell by a picture's address what was read into it */}
        <MediaOnPress value>
          <MarkdownAnswer mdText={text} isAnswerComplete showQuote={false} />
        </MediaOnPress>
      </article>
    </div>
  )
}
