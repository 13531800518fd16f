/*
 * Chooses how the body of a tool call is drawn: the structured views for a command or a read file
 * come first, and the Markdown detail serves calls that have neither.
 */
import { MarkdownAnswer } from '../../markdown'
import { ExecutionPreview } from './ExecutionPreview'
import { FileReadPreview } from './FileReadPreview'
import css from './ToolDetail.module.css'
import type { ToolPreview } from './toolPreview'

export const ToolPreviewBody = ({ preview }: { preview: ToolPreview }) => (
  <div className={css.body} data-kind={preview.kind} tabIndex={0}>
    <Detail preview={preview} />
  </div>
)

function Detail({ preview }: { preview: ToolPreview }) {
  // The order matters: a call with both records shows just the command.
  if (preview.execution) return <ExecutionPreview preview={preview} />
  if (preview.fileRead) return <FileReadPreview preview={preview} />
  if (!preview.detail) return <p className={css.note}>暂无工具详情</p>
  return <MarkdownAnswer mdText={preview.detail} from="task_helper" isAnswerComplete showQuote={false} />
}
