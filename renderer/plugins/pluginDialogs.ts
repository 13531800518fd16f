/** The plugins that ask for what they need in a dialog. A new one is an entry here. */
import { type ComponentType, lazy } from 'react'
import { EMAIL_PLUGINID } from '../markdown'
import type { IconName } from '../shell/ui/marks/Icon'
import type { DialogQuestion } from './dialogQuestion'

export interface PluginDialogProps {
  /** False while its question is on its way: what it holds comes back if that fails. */
  isOpen: boolean
  /** Asks what the dialog holds, which closes then. */
  ask: (question: DialogQuestion) => void
  /** Closed without a question. */
  onClose: () => void
  /** Closed after something else than a question. */
  onDone: () => void
}

interface PluginDialog {
  /** Of the composer's button. */
  icon: IconName
  tip: string
  /** The button stays when the conversation has the plugin. */
  isKept?: boolean
  /** Opened again, it leaves what was said before behind. */
  beginsTopic?: boolean
  Dialog: ComponentType<PluginDialogProps>
}

export const pluginDialogs: Readonly<Record<string, PluginDialog>> = {
  [EMAIL_PLUGINID]: {
    icon: 'mail',
    tip: '点击此按钮前往生成专属邮件内容文案',
    isKept: true,
    beginsTopic: true,
    Dialog: lazy(async () => ({ default: (await import('./mail/MailPluginModal')).MailPluginModal })),
  },
}
