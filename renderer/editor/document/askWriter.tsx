/*
 * Makes the dialogs and the message through which an article reaches the user when text could be
 * lost. Questions turn the button that was pressed into a boolean, while a left-over text is
 * offered for copying. Questions that come unexpectedly belong after a pause in writing: `offer`
 * waits for it itself, `prefersOwn` relies on its caller to await `pause` first.
 */
import { copyWhole } from '../../markdown'
import { popups } from '../../shell/popups'
import { editorMessage } from '../service/editorMessage'
import css from './EditorPage.module.css'
import { formatTime } from './formatTime'
import { holdArticle } from './keptArticles'
import { type Loss, NO_FILE, type Writer } from './OpenArticle'
import { followWriting, pauseInWriting } from './pauseInWriting'

const REASONS: Record<Loss, string> = {
  noFile: '保存失败: 这篇文档没有对应的文件',
  notSaved: '保存失败: 保存时出现未知错误',
  uploading: '还有文件没有上传完成',
}

const QUESTIONS = {
  closing: { title: '确认关闭编辑器', question: '是否仍要关闭编辑器？未保存的内容将丢失。', okText: '仍要关闭' },
  replacing: { title: '确认替换当前内容', question: '是否仍要替换当前内容？未保存的内容将丢失。', okText: '仍要替换' },
}

const withLines = (text: string) => <span style={{ whiteSpace: 'pre-line' }}>{text}</span>

/** Nobody has asked for it: its text takes the focus, so that only a button that was chosen answers it. */
const unexpected = (text: string) => ({
  autoFocusButton: null, // ignored within `focusable`
  keyboard: false,
  content: (
    <div tabIndex={0} style={{ whiteSpace: 'pre-line', outline: 'none' }}>
      {text}
    </div>
  ),
})

/** The dialogs about what can't be saved, or has been written elsewhere. @param showVersions opens the version history of a file */
export function askWriter(showVersions: (fileId: string) => void): Writer {
  followWriting()
  return {
    pause: pauseInWriting,

    // Cancel has the focus, so an Enter pressed without reading answers false and the text stays.
    agreesToLose: (loss, by) =>
      new Promise((resolve) => {
        const { title, question, okText } = QUESTIONS[by]
        popups.modal.confirm({
          title,
          content: withLines(`${REASONS[loss]}\n\n${question}`),
          cancelText: '取消',
          okText,
          okButtonProps: { danger: true },
          focusable: { autoFocusButton: 'cancel' },
          onOk: () => resolve(true),
          onCancel: () => resolve(false),
        })
      }),

    async offer(article) {
      const { fileId, title, content } = article
      const text = [title, content].filter(Boolean).join('\n\n')
      if (!text.trim()) return
      // Holding begins before the wait and ends in the handlers of the two buttons, so it spans
      // both the pause and the open question.
      const endHolding = holdArticle(article)
      await pauseInWriting()
      popups.modal.confirm({
        ...unexpected(
          `${fileId === NO_FILE ? WITHOUT_FILE : MAYBE_OLDER}不复制的话，内容将丢失。\n\n${beginningOf(text)}`,
        ),
        title: '有一篇文档没有保存',
        cancelText: '放弃',
        okText: '复制全文',
        onCancel: endHolding,
        onOk: () => {
          endHolding()
          copyWhole(text)
        },
      })
    },

    prefersOwn: (_own, { uploadTime }) =>
      new Promise((resolve) => {
        // Without an `uploadTime`, or with 0, the sentence leaves the time out.
        popups.modal.confirm({
          ...unexpected(
            `${uploadTime ? `别处的内容保存于 ${formatTime(uploadTime)}，` : '别处的内容已经保存，'}这里的改动还没有保存。\n\n` +
              '保存这里的内容后，别处的内容仍在“版本历史”中。改用别处的内容，这里的改动将丢失。',
          ),
          title: '这篇文档在别处有了更新的内容',
          cancelText: '改用别处的内容',
          okText: '保存这里的内容',
          onOk: () => resolve(true),
          onCancel: () => resolve(false),
        })
      }),

    tellReplaced(fileId) {
      // `close` is used within its own initializer. That works because the click comes after
      // `info` has returned.
      const close = editorMessage.info({
        content: (
          <span>
            文档换成了新的内容，你刚才写的保存在
            <button type="button" className={css.way} onClick={() => (close(), showVersions(fileId))}>
              版本历史
            </button>
            中
          </span>
        ),
        duration: 12,
      })
    },
  }
}

/**
 * These two are read when a question opens, after the module has loaded, so they may stand below
 * their use.
 */
const WITHOUT_FILE = '编辑器关闭时，它还没有对应的文件。'
const MAYBE_OLDER = '它的文件可能已在别处改动过，所以没有直接保存。'

/**
 * For show in the dialog: 100 characters stay whole, 101 become 100 and an ellipsis. The copy
 * button takes the whole text.
 */
const beginningOf = (text: string): string => (text.length > 100 ? `${text.slice(0, 100)}…` : text)
