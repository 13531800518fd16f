/**
 * Toasts and dialogs opened by a call instead of being placed in a page: `popups.message.error(text)`,
 * `popups.modal.confirm({ … })`. They follow theme and language once `PopupHolder` is mounted.
 */
import { CheckCircleFilled, ExclamationCircleFilled, InfoCircleFilled, LoadingOutlined } from '@ant-design/icons'
import { App as AntdApp, message, Modal } from 'antd'
import { useLayoutEffect, type ReactNode } from 'react'

/** @param key takes the place of the toast that was shown with the same one */
type Toast = (
  content: ReactNode,
  duration?: number,
  onClose?: () => void,
  key?: string | number,
) => { (): void } & PromiseLike<boolean>
type Toasts = Record<'success' | 'error' | 'warning' | 'info' | 'loading', Toast>
type Dialogs = Pick<typeof Modal, 'confirm' | 'info' | 'success' | 'error' | 'warning'>

const mark = (Icon: typeof InfoCircleFilled, color: string): ReactNode => <Icon style={{ fontSize: 16, color }} />
const icons: Record<keyof Toasts, ReactNode> = {
  success: mark(CheckCircleFilled, 'var(--ui-success)'),
  error: mark(ExclamationCircleFilled, 'var(--ui-error)'),
  warning: mark(ExclamationCircleFilled, 'var(--ui-warning)'),
  info: mark(InfoCircleFilled, 'var(--ui-info)'),
  loading: mark(LoadingOutlined, 'var(--ui-info)'),
}

type MessageApi = Pick<typeof message, 'open'>

function toastsOf(api: MessageApi): Toasts {
  const toast =
    (type: keyof Toasts): Toast =>
    (content, duration, onClose, key) =>
      api.open({ type, content, duration, onClose, key, icon: icons[type] })
  return {
    success: toast('success'),
    error: toast('error'),
    warning: toast('warning'),
    info: toast('info'),
    loading: toast('loading'),
  }
}

const withoutProviders = { message: toastsOf(message), modal: Modal }
export const popups: { message: Toasts; modal: Dialogs } = { ...withoutProviders }

export const messageConfig = { top: 24, maxCount: 3 }

/** Inside antd's `App`: takes over the popups, so that they get the providers around it. */
export function PopupHolder(): null {
  const { message: api, modal } = AntdApp.useApp()
  useLayoutEffect(() => {
    Object.assign(popups, { message: toastsOf(api), modal })
    return () => void Object.assign(popups, withoutProviders)
  }, [api, modal])
  return null
}
