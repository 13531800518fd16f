/*
 * Draws an article that an answer wrote: the thinking first, then a card with its title, state and
 * time. The card takes one of two forms, depending on whether fileIdOf finds a document: a button
 * that passes the file id to onFileIdChange, or a plain box with the article's text below it.
 * ComplexMessage uses the card by itself, under a thinking panel of its own.
 */
import { copyArticle } from '../../../markdown'
import { fileIcon } from '../../../shell/ui/things/fileIcon'
import { Running } from '../../../answers'
import { fileIdOf } from '../messageList'
import { isRunning } from './answerState'
import { MarkdownContent } from './MarkdownContent'
import css from './messages.module.css'
import { ThinkingPanel } from './ThinkingPanel'
import type { MessageProps } from './types'

/** The article that an answer has written into the document. */
export const ArticleMessage = (props: MessageProps) => (
  <>
    <ThinkingPanel message={props.message} />
    <ArticleCard {...props} />
  </>
)

/** Opens the article. One that was given no document, or wasn't finished, stands below. */
export function ArticleCard({ message, onFileIdChange }: Pick<MessageProps, 'message' | 'onFileIdChange'>) {
  const { content, status, timestamp } = message
  const { title = '', content: text = '', isGenerating } = content.article ?? {}
  // Undefined for as long as the answer runs, even if an id has already come, so the card can't be
  // pressed before the end.
  const fileId = fileIdOf(message)
  // An empty title falls back as well. A stopped article without a title was given one by
  // stopMessage, so it doesn't read as still being written.
  const name = title || '正在生成文章...'
  // The running label needs both the article's flag and a running message: a flag left at true in
  // an answer that has ended shows 'Markdown' instead.
  const face = (
    <>
      <img src={fileIcon('md')} alt="" width="28" height="28" />
      <span>
        <strong>{name}</strong>
        <small>
          {status === 'error' ? (
            '生成失败'
          ) : isGenerating && isRunning(message) ? (
            <Running>生成中</Running>
          ) : (
            'Markdown'
          )}
          {' · '}
          {writtenAt(timestamp)}
        </small>
      </span>
    </>
  )
  if (fileId)
    return (
      <button type="button" className={css.article} title={name} onClick={() => onFileIdChange(fileId)}>
        {face}
      </button>
    )
  // The text appears only once the answer has stopped running; if it is empty, the box stands
  // alone.
  return (
    <>
      <div className={css.article} title={name}>
        {face}
      </div>
      {text && !isRunning(message) && (
        <section className={css.part} aria-label={name}>
          <MarkdownContent content={text} />
          <button type="button" className={css.word} onClick={() => copyArticle(text)}>
            复制全文
          </button>
        </section>
      )}
    </>
  )
}

/** "2025/01/05 14:03" */
const writtenAt = (time: Date): string =>
  time.toLocaleString('zh-CN', {
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  })
