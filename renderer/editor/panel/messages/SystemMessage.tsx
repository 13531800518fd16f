/*
 * Draws a notice with its icon, details, buttons, table of metadata and age, leaving out the parts
 * that it doesn't have. Pressing a button changes nothing here: the id of the message and the type
 * of the action go up through onMessageAction, and the caller decides what follows.
 */
import { Icon, type IconName } from '../../../shell/ui/marks/Icon'
import css from './messages.module.css'
import { Missing } from './Missing'
import { formatMetadataLabel, formatMetadataValue, formatRelativeTime } from './noticeTexts'
import type { MessageProps } from './types'

/**
 * Keyed by the type of the notice. The type is a free string, so one that isn't listed gets
 * "about".
 */
const ICONS: Record<string, IconName> = {
  success: 'check',
  warning: 'warning',
  error: 'warning',
  user_join: 'user',
  user_leave: 'user',
  bot_action: 'star',
  setting_change: 'settings',
  connection_status: 'connector',
  security: 'shield',
  database: 'memory',
  download: 'download',
  performance: 'lightning',
}

/** A notice of the service. */
export function SystemMessage({ message: { id, content }, onMessageAction }: MessageProps) {
  const { system } = content
  if (!system) return <Missing>[系统消息内容缺失]</Missing>
  // The buttons use the type of their action as key, so it should differ between the actions of
  // one notice.
  const { type, message, details, actions = [], timestamp, metadata } = system
  return (
    <div className={css.notice} data-kind={type}>
      <Icon name={ICONS[type] ?? 'about'} size={16} />
      <div>
        {message}
        {details && <small>{details}</small>}
        {actions.map(({ type: action, label }) => (
          <button key={action} type="button" className={css.word} onClick={() => onMessageAction(id, action)}>
            {label}
          </button>
        ))}
        {metadata && (
          <dl>
            {Object.entries(metadata).map(([key, value]) => (
              <div key={key}>
                <dt>{formatMetadataLabel(key)}:</dt>
                <dd>{formatMetadataValue(value)}</dd>
              </div>
            ))}
          </dl>
        )}
      </div>
      {timestamp && <time>{formatRelativeTime(timestamp)}</time>}
    </div>
  )
}
