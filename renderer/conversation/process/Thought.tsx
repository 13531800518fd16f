import { DownOutlined } from '@ant-design/icons'
import { useState } from 'react'
import { MarkdownAnswer } from '../../markdown'
import css from './process.module.css'

interface ThoughtProps {
  text: string
  streaming: boolean
}

/** Longer paragraphs don't fit into the lines of a folded thought. */
const SHORT = 120

/** Reasoning: its newest lines while it comes, its first paragraph afterwards, all of it on demand. */
export function Thought({ text, streaming }: ThoughtProps) {
  const [open, setOpen] = useState(false)
  const [first = ''] = text.split('\n', 1)
  const hasMore = text !== first || text.length > SHORT
  return (
    <div className={css.thought} data-open={open || !hasMore} data-streaming={streaming}>
      <div className={css.text}>
        <MarkdownAnswer
          mdText={open || streaming ? text : first}
          from="task_helper"
          isAnswerComplete={!streaming}
          showStreamingCursor={false}
          showQuote={false}
          isThinking
        />
      </div>
      {hasMore && (
        <button type="button" className={css.fold} aria-expanded={open} onClick={() => setOpen(!open)}>
          {open ? '收起' : '展开'}
          <DownOutlined aria-hidden />
        </button>
      )}
    </div>
  )
}
