/*
 * Takes the subject of a text that is to be written and translated later. The form has no button
 * of its own: the dialog around it calls getData through the ref and gets either a question or
 * undefined, after a warning.
 */
import { Input } from 'antd'
import { type Ref, useImperativeHandle, useState } from 'react'
import { cutName } from '../../../shared/cutName'
import { popups } from '../../shell/popups'
import type { DialogForm } from '../DialogForm'
import css from '../dialogs.module.css'
import type { DialogQuestion } from '../dialogQuestion'

const NAME_LENGTH = 8

/** A text that is written first, and can be translated then. */
export function GeneratedTranslateForm({ ref }: { ref: Ref<DialogForm<DialogQuestion>> }) {
  const [content, setContent] = useState('')
  // Without a list of dependencies the handle is renewed with each render, so getData reads the
  // text as it stands now.
  useImperativeHandle(ref, () => ({
    getData() {
      if (!content.trim()) {
        void popups.message.warning('请输入内容')
        return undefined
      }
      // The full text goes out twice, as the question and as the content to translate; only the
      // conversation's name is cut.
      return {
        text: content,
        conversationName: `AI生成翻译：${cutName(content, NAME_LENGTH)}`,
        translation: { type: 'generate', content, imgUrl: '' },
      }
    },
  }))
  return (
    <>
      <p className={css.note}>* 生成翻译支持对Ondrel大模型创作的内容进行翻译，快快开始创作吧！</p>
      <div className={css.field}>
        <Input.TextArea
          autoFocus
          aria-label="创作文案的主题"
          placeholder="请输入创作文案的主题，例如帮我写一篇以“人工智能”为主题的分享演讲稿 "
          style={{ height: 180 }}
          maxLength={2000}
          showCount
          value={content}
          onChange={({ target }) => setContent(target.value)}
        />
      </div>
    </>
  )
}
