import type { RefusalRule } from '../conversation'
import { CHATFILE_PLUGINID, EMAIL_PLUGINID, INTERVIEW_PLUGINID, STRAND_PLUGINID } from '../markdown'

/** The dialogs of these plugins have to be filled in before a conversation begins with them. */
export const refuseUnfilled: RefusalRule = ({ plugins }) => {
  const { selected = [], enabled, document, email, interview, article } = plugins ?? {}
  if (enabled) return undefined
  const missing: [id: string, given: unknown, sentence: string][] = [
    [CHATFILE_PLUGINID, document, '请先在弹窗内上传文档后再开始对话'],
    [EMAIL_PLUGINID, email, '请先在弹窗内上传你想要生成邮件的主题'],
    [INTERVIEW_PLUGINID, interview, '请先在弹窗内上传你的简历'],
    [STRAND_PLUGINID, article, '请先在弹窗内上传你的创作要点'],
  ]
  return missing.find(([id, given]) => !given && selected.some((one) => String(one) === id))?.[2]
}
