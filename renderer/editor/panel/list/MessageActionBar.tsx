/*
 * Shows a button for each action that `actionsOf` allows for an answer and reports a click by the
 * action's name.
 */
import { ActionButton } from '../../../answers'
import { Icon } from '../../../shell/ui/marks/Icon'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'
import { actionsOf } from './messageActions'
import css from './MessageList.module.css'

interface MessageActionBarProps {
  message: EditorChatMessage
  isLastAnswer: boolean
  onAction: (action: string) => void
}

/**
 * The keys must match the names from `actionsOf`, as they are looked up by them.
 */
const BUTTONS = {
  regenerate: { action: 'retry', label: '重新生成' },
  copy: { action: 'copy', label: '复制' },
  insert: { label: '插入到编辑器', icon: <Icon name="indent" size={18} /> },
} as const

/** What can be done with an answer. */
export function MessageActionBar({ message, isLastAnswer, onAction }: MessageActionBarProps) {
  const actions = actionsOf(message, isLastAnswer)
  // Without actions there is no empty toolbar for screen readers to announce.
  if (actions.length === 0) return null
  return (
    <div role="toolbar" aria-label="回答操作" className={css.actions} data-quiet={!isLastAnswer}>
      {actions.map((name) => (
        <ActionButton key={name} {...BUTTONS[name]} onClick={() => onAction(name)} />
      ))}
    </div>
  )
}
