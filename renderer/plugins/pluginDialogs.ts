/** The plugins that ask for what they need in a dialog. A new one is an entry here. */
import { type ComponentType, lazy } from 'react'
import {
  AIBID_PLUGINID,
  CHATFILE_PLUGINID,
  EMAIL_PLUGINID,
  INTERVIEW_PLUGINID,
  STRAND_PLUGINID,
  TRANSLATE_PLUGINID,
} from '../markdown'
import type { IconName } from '../shell/ui/marks/Icon'
import type { DialogQuestion } from './dialogQuestion'

export interface PluginDialogProps {
  /** False while its question is on its way: what it holds comes back if that fails. */
  isOpen: boolean
  /** Asks what the dialog holds, which closes then. */
  ask: (question: DialogQuestion) => void
  /** Closed without a question. */
  onClose: () => void
  /** For what isn't a question: closes the dialog when that is done, and shows it again when it fails. */
  hideWhile: (work: Promise<void>) => void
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
  [CHATFILE_PLUGINID]: {
    icon: 'file',
    tip: '点击上传文档',
    Dialog: lazy(async () => ({ default: (await import('./documents/DocumentPluginModal')).DocumentPluginModal })),
  },
  [AIBID_PLUGINID]: {
    icon: 'file',
    tip: '点击上传文档',
    Dialog: lazy(async () => ({ default: (await import('./bids/BidPluginModal')).BidPluginModal })),
  },
  [INTERVIEW_PLUGINID]: {
    icon: 'user',
    tip: '点击此处上传你的简历文档',
    Dialog: lazy(async () => ({ default: (await import('./interview/InterviewPluginModal')).InterviewPluginModal })),
  },
  [STRAND_PLUGINID]: {
    icon: 'edit',
    tip: '点击此处生成运营文章',
    Dialog: lazy(async () => ({ default: (await import('./article/OperationArticleModal')).OperationArticleModal })),
  },
  [TRANSLATE_PLUGINID]: {
    icon: 'translate',
    tip: '点击此处进行文本、图片、生成内容翻译',
    isKept: true,
    Dialog: lazy(async () => ({ default: (await import('./translation/TranslatePluginModal')).TranslatePluginModal })),
  },
}
