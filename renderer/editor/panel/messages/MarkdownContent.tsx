import { useMemo } from 'react'
import { MarkdownAnswer, MediaOnPress } from '../../../markdown'
import type { Tag } from '../../chat/TaggedText'
import { splitTagged, toMarkdown } from './answerText'
import css from './messages.module.css'

const LABELS: Record<Tag, string> = {
  resume: '继续内容',
  start: '开始',
  title: '标题',
  article: '文章内容',
  summary: '总结',
  abstract: '摘要',
}

interface MarkdownContentProps {
  content: string
  /** Nothing more comes. */
  isComplete?: boolean
  className?: string
}

/** What the assistant has written. The parts of an article that stand in it have their names. */
export function MarkdownContent({ content, isComplete = true, className }: MarkdownContentProps) {
  const parts = useMemo(() => splitTagged(toMarkdown(content, isComplete)), [content, isComplete])
  return (
    // the answer may draw on web pages, which must not learn what else was said
    <MediaOnPress value>
      <div className={className}>
        {parts.map(({ tag, text }, index) => {
          const isWhole = isComplete || index < parts.length - 1
          const answer = (
            <MarkdownAnswer key={index} mdText={text} isAnswerComplete={isWhole} showQuote={false} plainMarks />
          )
          return tag ? (
            <section key={index} className={css.part} data-tag={tag}>
              <small>{LABELS[tag]}</small>
              {answer}
            </section>
          ) : (
            answer
          )
        })}
      </div>
    </MediaOnPress>
  )
}
