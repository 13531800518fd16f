/*
 * Draws a task message as a question, a step of the work or an answer, depending on its role and
 * presentation. The outer element carries the entrance animation and the data attributes,
 * whichever of the three is inside. Entrances is shared by the messages of a list and remembers
 * which have come in, so each item asks it once, when it mounts.
 */
import { memo, type ReactNode, useState } from 'react'
import {
  skillsToMessageText,
  isBlank,
  isRenderableTaskMessage,
  type TaskHelperMessage,
  listOfFields,
} from '../../conversation'
import { copyText } from '../../markdown'
import { ArtifactGallery } from '../files/gallery/ArtifactGallery'
import type { OpenToolPreview } from '../process/openToolPreview'
import { ProcessStep } from '../process/ProcessStep'
import { StepText } from '../process/StepText'
import { Thinking } from '../process/Thinking'
import { ActionButton } from '../turns/ActionButton'
import { CopyQuestion } from '../turns/CopyQuestion'
import { FailureLine, RetryWord } from '../turns/FailureLine'
import { FoldedText } from '../turns/FoldedText'
import { Question } from '../turns/Question'
import type { Entrances } from './Entrances'
import { SkillChipsText } from './SkillChipsText'
import css from './taskList.module.css'

interface TaskHelperMessageItemProps {
  msg: TaskHelperMessage
  /** Plain, on the way to the answer, or the answer. */
  presentation?: 'default' | 'process' | 'result'
  /** It may still turn out to be the answer, and looks like it. */
  isLastWord?: boolean
  entrances: Entrances
  onOpenToolPreview?: OpenToolPreview
  /** It tells why its question never arrived. */
  onRetry?: () => void
}

const openNothing: OpenToolPreview = () => {}

/** One message of a task's conversation. */
export const TaskHelperMessageItem = memo(function TaskHelperMessageItem(props: TaskHelperMessageItemProps) {
  const { msg, presentation = 'default', isLastWord = false, entrances, onRetry } = props
  const { onOpenToolPreview = openNothing } = props
  // Asking marks the id as seen, so a second call would return undefined and drop the animation
  // class at the next render. The state's initializer keeps the first reply. It must also stay
  // above the early return, as hooks have to run in the same order each time.
  const [delay] = useState(() => entrances.delayOf(msg))
  if (!isRenderableTaskMessage(msg)) return null

  const draw = (): ReactNode => {
    if (msg.role === 'user') return <TaskQuestion msg={msg} />
    // Last words skip the step form even in mid-task, so that becoming the result changes only the
    // props of the same TaskAnswer and its text isn't mounted anew.
    if (presentation === 'process' && !isLastWord)
      return <ProcessStep message={msg} onOpenToolPreview={onOpenToolPreview} />
    return <TaskAnswer msg={msg} isComplete={presentation === 'result'} onRetry={onRetry} />
  }
  // A delay of 0 still animates but needs no inline style; undefined means no animation at all.
  return (
    <div
      data-task-message-role={msg.role}
      data-task-message-presentation={presentation}
      data-task-message-error={Boolean(msg.error)}
      className={delay === undefined ? undefined : css.entering}
      style={delay ? { animationDelay: `${delay}s` } : undefined}
    >
      {draw()}
    </div>
  )
})

function TaskQuestion({ msg: { content, skills, attachments = [] } }: { msg: TaskHelperMessage }) {
  // Copying yields the skills as text together with the words, while the screen shows them as
  // chips.
  const copied = skillsToMessageText(content, skills)
  return (
    <Question
      request={{ origin: 'req', message: copied, artifacts: listOfFields(attachments) }}
      content={<FoldedText text={content} draw={(text) => <SkillChipsText content={text} skills={skills} />} />}
      actions={<CopyQuestion text={copied} label="复制" />}
    />
  )
}

interface TaskAnswerProps {
  msg: TaskHelperMessage
  isComplete: boolean
  onRetry?: () => void
}

function TaskAnswer({ msg, isComplete, onRetry }: TaskAnswerProps) {
  const { content, streaming = false, artifacts } = msg
  const hasText = !isBlank(content)
  // An error without text has no line to show and goes on to the ordinary form below.
  if (msg.error && hasText)
    return <FailureLine text={content}>{onRetry && <RetryWord label="重试" onClick={onRetry} />}</FailureLine>
  // Text, thinking note and files can show together. The copy button waits until the answer is
  // final, has text and no longer streams.
  return (
    <>
      {hasText && <StepText text={content} streaming={streaming} />}
      {streaming && <Thinking text={hasText ? '正在思考' : '思考中...'} />}
      <ArtifactGallery artifacts={artifacts} />
      {isComplete && hasText && !streaming && (
        <div role="toolbar" aria-label="工作回答操作" className={css.toolbar}>
          <ActionButton
            action="copy"
            label="复制"
            onClick={() => copyText({ text: content, successText: '复制成功' })}
          />
        </div>
      )}
    </>
  )
}
