/*
 * Draws one rewritten version as a card whose parts follow from the task's status: a waiting line
 * until text comes, the text as it grows, then either a footer to choose it or a button to try
 * again. Text and status come from the parent, and only the folding is kept here. Choosing and
 * retrying are handed up through callbacks.
 */
import { Button } from 'antd'
import { type MouseEvent, useState } from 'react'
import { Running } from '../../../answers'
import { copyArticle } from '../../../markdown'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import type { RewriteModelTask } from '../../chat/EditorChatMessage'
import { MarkdownContent } from '../messages/MarkdownContent'
import { calculateWordCount } from './rewriteVersions'
import css from './rewrites.module.css'

interface RewriteVariantCardProps {
  task: RewriteModelTask
  isSelected: boolean
  /** Puts it into the document. */
  onSelect: () => void
  onRetry: () => void
}

/** Folded it shows so much. */
const THREE_LINES = 54

/** One version of a passage. */
export function RewriteVariantCard({ task, isSelected, onSelect, onRetry }: RewriteVariantCardProps) {
  const [isOpen, setOpen] = useState(false)
  const { content, status, error } = task
  const name = task.modelName || task.label
  const isDone = status === 'completed'
  // What is neither done nor running has failed or was stopped; both get the retry button, but
  // only stopped text stays readable.
  const isRunning = status === 'waiting' || status === 'generating'
  // Without an inner line break, 54 characters get no fold button and 55 do. Breaks at either end
  // are trimmed off first.
  const isLong = content.length > THREE_LINES || content.trim().includes('\n')
  const handleClick = ({ target }: MouseEvent): void => {
    const isOnControl = target instanceof Element && target.closest('a, button') !== null
    // The footer's button calls onSelect itself and its click bubbles up to here, so without the
    // check for controls it would choose twice. A selection that isn't collapsed means the reader
    // is marking text to copy. When getSelection gives null, the comparison with false still lets
    // the click through.
    if (isDone && !isSelected && !isOnControl && getSelection()?.isCollapsed !== false) onSelect()
  }
  return (
    <section
      aria-label={name}
      aria-busy={isRunning}
      className={css.version}
      data-selected={isSelected}
      data-can-select={isDone && !isSelected}
      onClick={handleClick}
    >
      <header>
        <strong>{name}</strong>
        {isLong && (
          <IconButton
            icon={isOpen ? 'fold' : 'unfold'}
            label={isOpen ? '收起' : '展开'}
            expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          />
        )}
        {isDone && <IconButton icon="copy" label="复制" onClick={() => copyArticle(content, '内容已成功复制')} />}
      </header>
      {content && status !== 'error' && (
        <div className={css.text} data-open={isOpen}>
          <MarkdownContent content={content} isComplete={!isRunning} />
        </div>
      )}
      {isRunning && !content && (
        <p>
          <Running>AI正在思考中...</Running>
        </p>
      )}
      {!isRunning && !isDone && (
        <p role={status === 'error' ? 'alert' : undefined}>
          {status === 'error' ? `生成失败${error ? `：${error}` : ''}` : '已停止回答'}
          <Button size="small" onClick={onRetry}>
            重新生成
          </Button>
        </p>
      )}
      {isDone && (
        <footer>
          <small>{calculateWordCount(content)} 字</small>
          <Button size="small" type={isSelected ? 'primary' : 'default'} aria-pressed={isSelected} onClick={onSelect}>
            {isSelected ? '已选中' : '选择这个'}
          </Button>
        </footer>
      )}
    </section>
  )
}
