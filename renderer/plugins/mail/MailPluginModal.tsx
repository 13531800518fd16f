/*
 * Collects what a letter should say and, if there is one, the letter it refers to, and asks for
 * the mail to be written. Both texts live in this component's state and not in the fields, so they
 * are still there when the dialog is hidden and shown again. Submitting needs only the first.
 */
import { Button, Input } from 'antd'
import { useState } from 'react'
import { popups } from '../../shell/popups'
import { DialogFrame } from '../DialogFrame'
import css from '../dialogs.module.css'
import type { PluginDialogProps } from '../pluginDialogs'

/**
 * Each sentence is also the key of its list item, so no two may be the same.
 */
const EXAMPLES = [
  '示例1：（如果是回复他人邮件）告知对方我由于其他会议冲突问题无法参加会议',
  '示例2：（如果是新写一封邮件）请帮我写一封邮件，主题为自动扣费提醒',
  '示例3：（如果是新写一封邮件）请帮我参考下方内容写一封汇报邮件',
]

/** Asks what a letter should say, and for the letter that it answers. */
export function MailPluginModal({ isOpen, ask, onClose }: PluginDialogProps) {
  const [textExpected, setExpected] = useState('')
  const [textReference, setReference] = useState('')

  const submit = (): void => {
    // Trimming serves the check only: '   ' is refused, while ' hello ' goes out with its spaces.
    if (!textExpected.trim()) return void popups.message.warning('请填写邮件内容')
    // An empty reference is sent as ''. That is enough for refuseUnfilled, which looks only for an
    // `email` object and not into it.
    ask({
      text: textExpected,
      email: { textExpected, textReference },
      failure: '邮件插件开小差了，请稍后重试',
    })
  }
  return (
    <DialogFrame
      title="简单描述你想写哪些内容"
      className="email_plugin_modal"
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      <div className={css.note}>
        使用示例
        <ul>
          {EXAMPLES.map((example) => (
            <li key={example}>{example}</li>
          ))}
        </ul>
      </div>
      <div className={css.field}>
        <Input.TextArea
          autoFocus
          aria-label="邮件的主题或回复的观点"
          placeholder="请在此输入想要生成邮件的主题/回复邮件的观点 "
          autoSize={{ minRows: 3, maxRows: 6 }}
          maxLength={500}
          showCount
          value={textExpected}
          onChange={({ target }) => setExpected(target.value)}
        />
      </div>
      <label className={css.field}>
        参考邮件（回复邮件需在此粘贴原邮件）
        <Input.TextArea
          placeholder="请在此粘贴需要回复或参考的邮件，如果你要生成一个新的邮件可以不填写此处文本"
          style={{ height: 84 }}
          maxLength={4000}
          showCount
          value={textReference}
          onChange={({ target }) => setReference(target.value)}
        />
      </label>
      <div className={css.footer}>
        <Button type="primary" htmlType="submit">
          立即生成
        </Button>
      </div>
    </DialogFrame>
  )
}
