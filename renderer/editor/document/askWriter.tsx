import { copyText } from '../../markdown'
import { popups } from '../../shell/popups'
import type { Loss, Writer } from './OpenArticle'

const REASONS: Record<Loss, string> = {
  noFile: '保存失败: 这篇文档没有对应的文件',
  notSaved: '保存失败: 保存时出现未知错误',
  uploading: '还有文件正在上传',
}

const QUESTIONS = {
  closing: { title: '确认关闭编辑器', question: '是否仍要关闭编辑器？未保存的内容将丢失。', okText: '仍要关闭' },
  replacing: { title: '确认替换当前内容', question: '是否仍要替换当前内容？未保存的内容将丢失。', okText: '仍要替换' },
}

const withLines = (text: string) => <span style={{ whiteSpace: 'pre-line' }}>{text}</span>

/** The dialogs about what can't be saved. */
export const askWriter: Writer = {
  agreesToLose: (loss, by) =>
    new Promise((resolve) => {
      const { title, question, okText } = QUESTIONS[by]
      popups.modal.confirm({
        title,
        content: withLines(`${REASONS[loss]}\n\n${question}`),
        cancelText: '取消',
        okText,
        okButtonProps: { danger: true },
        autoFocusButton: 'cancel',
        onOk: () => resolve(true),
        onCancel: () => resolve(false),
      })
    }),

  offer({ title, content }) {
    const text = [title, content].filter(Boolean).join('\n\n')
    popups.modal.confirm({
      title: '有一篇文档没有保存',
      content: withLines(`编辑器关闭时，它还没有对应的文件。不复制的话，内容将丢失。\n\n${beginningOf(text)}`),
      cancelText: '放弃',
      okText: '复制全文',
      keyboard: false,
      onOk: () => void copyText({ text }),
    })
  },
}

const beginningOf = (text: string): string => (text.length > 100 ? `${text.slice(0, 100)}…` : text)
