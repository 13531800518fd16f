/*
 * Collects bids, has the service compare them and opens the page with the result. Files are stored
 * as soon as they are added, and the comparison sends what the queue has stored. Submitting checks
 * the uploads and their number, then hides the dialog while the comparison runs; a failure is told
 * and brings the dialog back with its files.
 */
import { Button } from 'antd'
import { useEffect, useState } from 'react'
import { openLink } from '../../shell/openLink'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { type FileRules, UploadQueue } from '../../uploads'
import { DialogFrame } from '../DialogFrame'
import css from '../dialogs.module.css'
import { FileDrop } from '../FileDrop'
import type { PluginDialogProps } from '../pluginDialogs'
import { getBidEvaluationResult } from '../pluginsApi'
import { storeFile } from '../storing'

const FEWEST = 4
const rules: FileRules = { kinds: [{ accept: ['pdf', 'doc', 'docx'] }], isStrict: true }

/** One that fails leaves the list: what is compared stands there whole. */
function createQueue(): UploadQueue {
  // The type is written out because the initializer refers to `queue` itself, which TypeScript
  // can't infer.
  const queue: UploadQueue = new UploadQueue({
    rules,
    store: (item, news) =>
      storeFile(item, news).catch((error: unknown) => {
        // An aborted upload ended on purpose, so the user isn't told of it.
        if (!news.signal.aborted) tellFailure(error, '上传失败，请重试')
        queue.remove(item.id)
        // Passed on, or the queue would take the upload for stored.
        throw error
      }),
  })
  return queue
}

/** Compares bids, whose comparison is a page of its own. */
export function BidPluginModal({ isOpen, hideWhile, onClose }: PluginDialogProps) {
  const [queue] = useState(createQueue)
  useEffect(() => () => queue.clear(), [queue])

  const compare = async (): Promise<void> => {
    try {
      const answer = await getBidEvaluationResult({ fileUrls: queue.stored })
      openLink(answer!.retUlr)
    } catch (error) {
      tellFailure(error, '评标失败，请稍后重试')
      // Thrown again after the message, since `hideWhile` shows the dialog only when the work
      // rejects.
      throw error
    }
  }
  const submit = (): void => {
    // Checked before the number: with three stored and a fourth on its way, waiting is the right
    // advice.
    if (queue.isUploading) return void popups.message.warning('文件正在上传中')
    // Three stored bids are refused, four are compared.
    if (queue.stored.length < FEWEST) return void popups.message.warning('标书数量不够')
    hideWhile(compare())
  }
  return (
    <DialogFrame
      title="智能评标"
      className="chatfile-modal bidfile"
      isOpen={isOpen}
      onClose={onClose}
      onSubmit={submit}
    >
      <FileDrop
        queue={queue}
        rules={rules}
        words={['将文件拖到此处或', '\u00A0点击上传\u00A0']}
        tips={['上传文件支持pdf、doc、docx格式的文档']}
      />
      <div className={css.footer}>
        <Button type="primary" htmlType="submit">
          开始评标
        </Button>
      </div>
    </DialogFrame>
  )
}
