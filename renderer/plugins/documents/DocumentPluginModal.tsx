/*
 * Takes one document and asks a question about it. A dropped or picked file goes into an upload
 * queue, which sends it off with storeDocument; submitting the frame's form reads the queue and
 * asks only when the file has its stored id. Otherwise a warning appears and the dialog stays as
 * it is.
 */
import { Button } from 'antd'
import { useEffect, useState } from 'react'
import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'
import { type FileRules, UploadQueue } from '../../uploads'
import { DialogFrame } from '../DialogFrame'
import css from '../dialogs.module.css'
import { FileDrop } from '../FileDrop'
import type { PluginDialogProps } from '../pluginDialogs'
import { storeDocument } from '../storing'

const rules: FileRules = {
  kinds: [{ accept: ['pdf', 'txt', 'md', 'doc', 'docx'], size: 10, tooLarge: '文件大小不能超过10MB!' }],
  count: 1,
  isStrict: true,
}

/** Takes the document that the conversation is to be about. */
export function DocumentPluginModal({ isOpen, ask, onClose }: PluginDialogProps) {
  // Made once by the state initialiser, so a new render keeps the running upload. The effect below
  // clears it when the dialog unmounts.
  const [queue] = useState(() => new UploadQueue({ rules, store: storeDocument }))
  useEffect(() => () => queue.clear(), [queue])

  const submit = (): void => {
    // Comes before the look at the file, so that whoever is still uploading is told to wait and
    // not asked for a file.
    if (queue.isUploading) return void popups.message.warning('文件正在上传中')
    const [file] = queue.files.getState()
    // Covers both an empty queue and a file whose upload failed, since neither has a stored id.
    if (!file?.stored) return void popups.message.warning('请上传文件')
    ask({
      text: file.name,
      document: { fileName: file.name, fileId: file.stored },
      failure: '文档问答开小差了，请稍后重试',
    })
  }
  return (
    <DialogFrame
      title="上传文档发起提问"
      className="chatfile-modal"
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      <FileDrop
        queue={queue}
        rules={rules}
        words={['将文件拖到此处或', '\u00A0点击上传\u00A0']}
        wordsAgain={['目前仅支持单文档问答 拖放文件或', '点击此处', '重新上传文档']}
        tips={['上传文件支持pdf(不支持扫描件)、doc、docx、txt、md格式的文档', '文件大小不能超过10MB']}
      />
      <div className={css.footer}>
        <p className={css.note}>
          想体验更多完整功能，请使用
          <a href={configuration.pluginSites.documents} target="_blank" rel="noopener">
            Ondrel文档问答
          </a>
        </p>
        <Button type="primary" htmlType="submit">
          开始问答
        </Button>
      </div>
    </DialogFrame>
  )
}
