import { useAtomValue } from 'jotai'
import { AttachmentChip } from '../../../conversation'
import { openPreview } from '../../../preview'
import { dropPictureOnWay, picturesOnWayAtom, removeNormalPicture, uploadedNoramalPicFileAtom } from '../../../uploads'

/** Pictures that the assistant is to look at. */
export function PictureStrip({ disabled }: { disabled: boolean }) {
  const { fileList = [] } = useAtomValue(uploadedNoramalPicFileAtom)
  const onWay = useAtomValue(picturesOnWayAtom)
  return (
    <>
      {fileList.map(({ fileName, fileUrl }) => (
        <AttachmentChip
          key={fileUrl}
          name={fileName}
          mimeType="image/*"
          imageUrl={fileUrl}
          disabled={disabled}
          onOpen={() => openPreview({ name: fileName, ext: 'image', previewUrl: fileUrl, downloadUrl: fileUrl })}
          onRemove={() => removeNormalPicture(fileUrl)}
        />
      ))}
      {onWay.map(({ id, file }) => (
        <AttachmentChip
          key={id}
          name={file.name}
          mimeType={file.type}
          file={file}
          status="uploading"
          disabled={disabled}
          onRemove={() => dropPictureOnWay(id)}
        />
      ))}
    </>
  )
}
