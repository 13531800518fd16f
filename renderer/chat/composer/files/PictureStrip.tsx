import { useAtomValue } from 'jotai'
import { useEffect, useRef } from 'react'
import { openPreviewQuietly } from '../../../preview'
import { RemoveButton } from '../../../shell/ui/things/RemoveButton'
import { dropPictureOnWay, picturesOnWayAtom, removeNormalPicture, uploadedNoramalPicFileAtom } from '../../../uploads'
import type { ControlProps } from '../places'
import css from './files.module.css'

/** Pictures that the assistant is to look at. */
export function PictureStrip({ disabled, input }: Pick<ControlProps, 'disabled' | 'input'>) {
  const { fileList = [] } = useAtomValue(uploadedNoramalPicFileAtom)
  const onWay = useAtomValue(picturesOnWayAtom)
  const remove = (leave: () => void): void => {
    leave()
    input.current?.focus() // the button is gone
  }
  const imageItems = fileList.map(({ fileName, fileUrl }) => ({ fileName, url: fileUrl }))
  return (
    <>
      {fileList.map(({ fileName, fileUrl }, activeImageIndex) => (
        <span key={fileUrl} className={css.picture}>
          <button
            type="button"
            aria-label={`预览 ${fileName}`}
            title={fileName}
            disabled={disabled}
            onClick={() =>
              void openPreviewQuietly({
                name: fileName,
                ext: 'image',
                previewUrl: fileUrl,
                imageItems,
                activeImageIndex,
              })
            }
          >
            <img src={fileUrl} alt="" />
          </button>
          <RemoveButton
            label={`移除 ${fileName}`}
            disabled={disabled}
            onClick={() => remove(() => removeNormalPicture(fileUrl))}
          />
        </span>
      ))}
      {onWay.map(({ id, file }) => (
        <span key={id} className={css.picture} data-on-way title={file.name}>
          <LocalPicture file={file} />
          <small role="status">上传中</small>
          <RemoveButton
            label={`移除 ${file.name}`}
            disabled={disabled}
            onClick={() => remove(() => dropPictureOnWay(id))}
          />
        </span>
      ))}
    </>
  )
}

function LocalPicture({ file }: { file: File }) {
  const image = useRef<HTMLImageElement>(null)
  useEffect(() => {
    const address = URL.createObjectURL(file)
    image.current!.src = address
    return () => URL.revokeObjectURL(address)
  }, [file])
  return <img ref={image} alt="" />
}
