import { notes } from '../../../shared/service/notes'
import { call } from '../../shell/api/call'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'

const INTRODUCTION = '这张图片中的文档内容如下：'

let isSaving = false

/** Makes a note of what was read from a photographed document. @param onSaved shows the notes */
export async function collectNote(message: string, onSaved: () => void): Promise<void> {
  if (isSaving) return
  isSaving = true
  const endNotice = popups.message.loading('OCR笔记总结中，请稍等', 0)
  try {
    // a line break follows the introduction
    const content = message.startsWith(INTRODUCTION) ? message.slice(INTRODUCTION.length + 1) : message
    await call(notes.create, { body: { content } })
    onSaved()
  } catch (error) {
    tellFailure(error, '收藏失败，请稍后重试')
  } finally {
    isSaving = false
    endNotice()
  }
}
