/*
 * Draws an answer from whichever parts it has, in a fixed order: thinking, introduction, text,
 * quote, article, web sources, files, summary. Blank texts are left out, and if no part is there
 * at all, a notice of missing content is drawn instead.
 */
import { isDocument } from '../../chat/applyStreamEvent'
import { isRunning } from './answerState'
import { ArticleCard } from './ArticleMessage'
import { MarkdownContent } from './MarkdownContent'
import { MessageFiles } from './MessageFiles'
import css from './messages.module.css'
import { Missing } from './Missing'
import { ThinkingPanel } from './ThinkingPanel'
import type { MessageProps } from './types'
import { WebSources } from './WebSources'

/** An answer of several parts: an article with its introduction and summary, sources, files. */
export function ComplexMessage({ message, onFileIdChange }: MessageProps) {
  const { content, metadata } = message
  const { introduction = '', text = '', summary = '', article, search, thinkingChain } = content
  const results = search?.searchResults ?? []
  // the card opens the article
  const files = content.attachments?.filter((file) => !article || !isDocument(file)) ?? []
  // Only the main text is told whether the answer has ended; the introduction and the summary are
  // drawn without it.
  const isComplete = !isRunning(message)
  // The article and the thinking chain count by being there, whatever they hold, while an
  // introduction of mere spaces counts as nothing.
  const isEmpty = ![introduction.trim(), text.trim(), summary.trim(), metadata.quote, article, thinkingChain].some(
    Boolean,
  )
  // Search results or files alone are enough for an answer. Documents filtered out above can't
  // lead here, as that happens only beside an article, which already makes isEmpty false.
  if (isEmpty && results.length === 0 && files.length === 0) return <Missing>[复合消息内容缺失]</Missing>
  return (
    <>
      <ThinkingPanel message={message} />
      {introduction.trim() && <MarkdownContent content={introduction} />}
      {text.trim() && <MarkdownContent content={text} isComplete={isComplete} />}
      {metadata.quote && (
        <blockquote className={css.part}>
          <small>引用内容</small>
          {metadata.quote}
        </blockquote>
      )}
      {article && <ArticleCard message={message} onFileIdChange={onFileIdChange} />}
      <WebSources results={results} />
      <MessageFiles files={files} />
      {summary.trim() && <MarkdownContent className={css.summary} content={summary} />}
    </>
  )
}
