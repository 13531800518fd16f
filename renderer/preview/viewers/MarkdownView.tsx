import { useEffect } from 'react'
import { MarkdownAnswer, MediaOnPress } from '../../markdown'
import { useText } from './useText'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

/** What some programs note about a text above it. As Markdown it would be a heading. */
const NOTES = /^---\r?\n(?=[\w-]+:)((?:[ \t]*\S[^\n]*\n)+?)---[ \t]*(?=\r?\n|$)/

export default function MarkdownView({ data, onDrawn, onFail }: ViewerProps) {
  const text = useText({ data, onFail })
  useEffect(() => {
    if (text !== undefined) onDrawn()
  }, [text, onDrawn])
  if (text === undefined) return null
  return (
    <div className={css.scroll} tabIndex={0}>
      <article className={css.paper}>
        {/* the file may come from anywhere, and tell by a picture's address what was read into it */}
        <MediaOnPress value>
          <MarkdownAnswer mdText={text.replace(NOTES, '```yaml\n$1```\n')} isAnswerComplete isFile showQuote={false} />
        </MediaOnPress>
      </article>
    </div>
  )
}
