/*
 * Draws the draft's pictures as tiles, with retry, removal and a preview that can page through
 * them. Tiles appear for pictures in whatever state, but only those that are ready can be opened
 * and are offered in the preview.
 */
import { useAtomValue } from 'jotai'
import { draftPicturesAtom, openDraft } from '../../../conversation'
import { openPreviewQuietly } from '../../../preview'
import { PictureTile } from '../../../shell/ui/things/PictureTile'
import { canRetry, tileStateOf } from '../../../uploads'
import type { ControlProps } from '../places'

/** Pictures that the assistant is to look at. */
export function PictureStrip({ disabled, input }: Pick<ControlProps, 'disabled' | 'input'>) {
  const pictures = useAtomValue(draftPicturesAtom)
  const ready = pictures.filter(({ status }) => status === 'ready')
  const imageItems = ready.map(({ name, stored = '' }) => ({ fileName: name, url: stored }))
  return pictures.map((picture) => {
    const { id, name, stored = '', file } = picture
    // The position among the ready pictures, not in the strip: if the second of three is still
    // uploading, the third gets 1. The second gets -1 and can't be opened. Searching by identity
    // works because filter keeps the same objects.
    const activeImageIndex = ready.indexOf(picture)
    const open = (): Promise<void> =>
      openPreviewQuietly({ name, ext: 'image', previewUrl: stored, imageItems, activeImageIndex })
    return (
      <PictureTile
        key={id}
        name={name}
        source={file ?? stored}
        state={tileStateOf(picture)}
        disabled={disabled}
        onOpen={activeImageIndex < 0 ? undefined : () => void open()}
        onRetry={canRetry(picture) ? () => openDraft().pictures.retry(id) : undefined}
        onRemove={() => {
          openDraft().pictures.remove(id)
          input.current?.focus() // the button is gone
        }}
      />
    )
  })
}
