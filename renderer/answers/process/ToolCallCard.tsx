/*
 * Draws a tool call as a line of text, or as a button when its result can be opened. Until the
 * call is finished there is no preview, and the line shows the running label. Afterwards the
 * preview is built once per message object and handed to `onOpenToolPreview` on a click.
 */
import { memo, useMemo } from 'react'
import type { TaskHelperMessage } from '../../conversation'
import type { ToolPreview } from '../../preview'
import { Icon } from '../../shell/ui/marks/Icon'
import { isPreviewableExt } from '../../shell/utilities/fileKinds'
import { openReadFile } from '../files/openTaskFile'
import type { OpenToolPreview } from './openToolPreview'
import { Running } from './Running'
import css from './ToolCallCard.module.css'
import { isToolFinished, toolStatusLabel } from './toolLabels'
import { buildToolPreview } from './toolPreview/buildToolPreview'

interface ToolCallCardProps {
  /** Of a tool. */
  msg: TaskHelperMessage
  onOpenToolPreview: OpenToolPreview
}

/** What the assistant does with a tool, or has done: then it opens, if there is something worth reading. */
export const ToolCallCard = memo(function ToolCallCard({ msg, onOpenToolPreview }: ToolCallCardProps) {
  const isFinished = isToolFinished(msg)
  const preview = useMemo(() => (isFinished ? previewOf(msg) : undefined), [msg, isFinished])
  if (!preview) {
    return (
      <p className={css.card}>
        <Running>{toolStatusLabel(msg)}</Running>
      </p>
    )
  }
  // `undefined` leaves the attribute out, so styles can select failed calls by its presence.
  const label = <span data-failed={preview.isError || undefined}>{preview.title}</span>
  if (!preview.canOpen || !hasOpenableResult(msg)) return <p className={css.card}>{label}</p>
  return (
    <button type="button" className={css.card} title={preview.title} onClick={() => onOpenToolPreview(preview)}>
      {label}
      <Icon name="chevron" size={16} />
    </button>
  )
})

/**
 * Keeps what `buildToolPreview` found but replaces title and status, which therefore follow the
 * preview's own `isError`, not just the message's marks. The later spread wins: `fileRead` gains
 * `openFile` only if its extension can be previewed, and otherwise stays as built.
 */
function previewOf(message: TaskHelperMessage): ToolPreview {
  const preview = buildToolPreview(message, '', '')
  const { isError, fileRead } = preview
  return {
    ...preview,
    title: toolStatusLabel(message, isError),
    statusText: isError ? '执行失败' : '执行完成',
    ...(fileRead &&
      isPreviewableExt(fileRead.ext) && { fileRead: { ...fileRead, openFile: () => void openReadFile(fileRead) } }),
  }
}

/** Tools of chat answers may end without a result of their own. */
const hasOpenableResult = ({ metadata }: TaskHelperMessage): boolean =>
  !metadata?.newLineTool || metadata.hasOwnResult === true
