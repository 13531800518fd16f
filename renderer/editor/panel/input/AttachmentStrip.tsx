/*
 * Shows the queued files as a scrolling row of chips and reports removal and retry by the id of
 * the file. The order is worked out at each render and the queue itself stays as it is, so the
 * callers' ids keep their meaning whatever the position of a chip.
 */
import { AttachmentChip } from '../../../answers'
import { fileSizeText, tileStateOf, type QueuedFile } from '../../../uploads'
import { HorizontalScroller } from '../../../shell/ui/page/HorizontalScroller'
import { extensionOf } from '../../../shell/utilities/fileKinds'
import type { ChatAttachment } from '../../chat/EditorChatMessage'
import css from './ChatInput.module.css'

interface AttachmentStripProps {
  files: readonly QueuedFile<ChatAttachment>[]
  onRemove: (id: string) => void
  onRetry: (id: string) => void
}

/** The files that will go along, the newest first and pictures before the others. */
export function AttachmentStrip({ files, onRemove, onRetry }: AttachmentStripProps) {
  if (files.length === 0) return null
  // An entry without a file, or whose file has an empty type, counts as no picture.
  const isImage = ({ file }: QueuedFile<ChatAttachment>): boolean => file?.type.startsWith('image/') ?? false
  const newest = files.toReversed()
  // Both filters keep the reversed order. If a.png, b.pdf and c.png were added in that order, the
  // row shows c.png, a.png, b.pdf.
  const ordered = [...newest.filter(isImage), ...newest.filter((file) => !isImage(file))]
  return (
    <HorizontalScroller
      className={css.files}
      scrollerClassName={css.strip}
      itemCount={files.length}
      previousLabel="向左滚动"
      nextLabel="向右滚动"
    >
      {ordered.map((item) => (
        <AttachmentChip
          key={item.id}
          name={item.name}
          mimeType={item.file?.type}
          file={item.file}
          size={[extensionOf(item.name).toUpperCase(), fileSizeText(item.size ?? 0)].join(' · ')}
          state={tileStateOf(item)}
          onRemove={() => onRemove(item.id)}
          onRetry={() => onRetry(item.id)}
        />
      ))}
    </HorizontalScroller>
  )
}
