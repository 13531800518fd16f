import { useEffect, useMemo } from 'react'
import { MarkdownAnswer } from '../../markdown'
import { decodeText } from './decodeText'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

export default function MarkdownView({ data, onDrawn }: ViewerProps) {
  const text = useMemo(() => decodeText(data), [data])
  useEffect(onDrawn, [onDrawn])
  return (
    <div className={css.scroll} tabIndex={0}>
      <article className={css.paper}>
        <MarkdownAnswer mdText={text} isAnswerComplete showQuote={false} />
      </article>
    </div>
  )
}
