import { CloseOutlined } from '@ant-design/icons'
import type { ReactNode } from 'react'

import { popups } from '../../shell/popups'
import css from './editorMessage.module.css'

export interface EditorNotice {
  content: ReactNode
  /** A notice with the same key takes the place of the one that is shown. */
  key?: string | number
  /** Seconds until it goes by itself; 0: it stays. */
  duration?: number
  /** It went by itself or by its button. */
  onClose?: () => void
}

type Show = (notice: string | EditorNotice) => () => void

const shown = new Map<string | number, () => void>()
let count = 0

function showAs(type: keyof typeof popups.message): Show {
  return (notice) => {
    const {
      content,
      key = `message-${++count}`,
      duration,
      onClose,
    } = typeof notice === 'string' ? { content: notice } : notice
    const text = (
      <span className={css.notice}>
        {content}
        <button type="button" className={css.close} aria-label="关闭消息" onClick={() => leave()}>
          <CloseOutlined />
        </button>
      </span>
    )
    let isOpen = true
    const leave = (isTold = true): void => {
      if (!isOpen) return
      isOpen = false
      if (shown.get(key) === take) shown.delete(key)
      close()
      if (isTold) onClose?.()
    }
    const take = (): void => leave(false)
    const close = popups.message[type](text, duration, leave, key)
    shown.set(key, take)
    return take
  }
}

/** The editor's notices; each answers a function that takes it away. */
export const editorMessage = {
  success: showAs('success'),
  error: showAs('error'),
  info: showAs('info'),
  warning: showAs('warning'),
  loading: showAs('loading'),
  /** Takes away one notice, or all. */
  destroy(key?: string | number): void {
    for (const [known, take] of shown) if (key === undefined || known === key) take()
  },
}
