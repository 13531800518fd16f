/*
 * Takes one résumé and the kind of interview, and asks for the interview. The file is stored
 * through an upload queue while the kind is kept in the component's state; submitting checks first
 * the upload, then the file, then the kind, and stops with a warning at the first that isn't
 * ready.
 */
import { Button, Radio } from 'antd'
import { useEffect, useState } from 'react'
import { popups } from '../../shell/popups'
import { type FileRules, UploadQueue } from '../../uploads'
import { DialogFrame } from '../DialogFrame'
import css from '../dialogs.module.css'
import { FileDrop } from '../FileDrop'
import type { PluginDialogProps } from '../pluginDialogs'
import { storeFile } from '../storing'

const rules: FileRules = {
  kinds: [{ accept: ['pdf', 'jpg', 'jpeg', 'png'], size: 5, tooLarge: '文件大小不能超过5MB!' }],
  count: 1,
  isStrict: true,
}
/**
 * The values go out as `roleType`. None may be 0, which stands for no choice below.
 */
const ROLES = [
  { value: 1, label: '社招' },
  { value: 2, label: '校招' },
]

/** Takes the résumé about which an interview is held. */
export function InterviewPluginModal({ isOpen, ask, onClose }: PluginDialogProps) {
  const [queue] = useState(() => new UploadQueue({ rules, store: storeFile }))
  // 0 matches no entry of ROLES, so no radio is marked at first and the user has to choose.
  const [roleType, setRoleType] = useState(0)
  // Clears the queue on unmounting, not on closing: a dialog that is merely hidden keeps its file
  // in case the question fails.
  useEffect(() => () => queue.clear(), [queue])

  const submit = (): void => {
    if (queue.isUploading) return void popups.message.warning('文件正在上传中')
    const [file] = queue.files.getState()
    if (!file?.stored) return void popups.message.warning('请上传文件')
    // Reached only with a stored file. With 0 it warns and asks nothing; with 1 or 2 the question
    // goes out.
    if (!roleType) return void popups.message.warning('请选择面试类型')
    ask({
      text: file.name,
      interview: { fileUrl: file.stored, fileName: file.name, roleType },
      failure: '面试插件开小差了，请稍后重试',
    })
  }
  return (
    <DialogFrame
      title="上传简历"
      className="interview_plugin_modal"
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      <p className={css.note}>我们会根据您上传的简历，进行分析整理，再给您生成相关的面试问题及参考答案</p>
      <FileDrop
        queue={queue}
        rules={rules}
        words={['', '点击上传', '或直接拖入简历文件']}
        wordsAgain={['目前仅支持单文档问答 拖放文件或', '点击此处', '重新上传文档']}
        tips={['可上传pdf、jpg、jpeg、png等格式文件', '大小不超过5M']}
      />
      <div className={css.row}>
        <span id="interview-kind">面试类型：</span>
        <Radio.Group
          aria-labelledby="interview-kind"
          options={ROLES}
          value={roleType}
          onChange={({ target }) => setRoleType(Number(target.value))}
        />
      </div>
      <div className={css.footer}>
        <Button type="primary" htmlType="submit">
          开始面试
        </Button>
      </div>
    </DialogFrame>
  )
}
