/*
 * Puts together an answer from a web search: the thoughts, the text, the pages that it draws on
 * and its files, in this order. Text is Markdown unless the metadata turns that off.
 */
import { MessageFiles } from './MessageFiles'
import { isRunning } from './answerState'
import { MarkdownContent } from './MarkdownContent'
import css from './messages.module.css'
import { Missing } from './Missing'
import { ThinkingPanel } from './ThinkingPanel'
import type { MessageProps } from './types'
import { WebSources } from './WebSources'

/** An answer that draws on web pages. */
export function SearchResultsMessage({ message }: MessageProps) {
  const { content, metadata } = message
  const results = content.search?.searchResults
  // Trimmed, so that text of nothing but white space draws no paragraph.
  const text = content.text?.trim()
  // Only a missing list ends here; an empty one goes on, so that the text still shows above the
  // notice.
  if (!results) return <Missing>[搜索结果内容缺失]</Missing>
  return (
    <>
      <ThinkingPanel message={message} />
      {text &&
        (metadata.ui?.enableMarkdown === false ? (
          <p className={css.plain}>{text}</p>
        ) : (
          <MarkdownContent content={text} isComplete={!isRunning(message)} />
        ))}
      <WebSources results={results} />
      <MessageFiles files={content.attachments} />
      {results.length === 0 && <Missing>未找到相关搜索结果</Missing>}
    </>
  )
}
