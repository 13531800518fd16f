import { useAtomValue } from 'jotai'
import { useEffect, useRef } from 'react'
import { openPreviewQuietly } from '../../../preview'
import { Icon } from '../../../shell/ui/Icon'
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
          <Remove name={fileName} disabled={disabled} onClick={() => remove(() => removeNormalPicture(fileUrl))} />
        </span>
      ))}
      {onWay.map(({ id, file }) => (
        <span key={id} className={css.picture} data-on-way title={file.name}>
          <LocalPicture file={file} />
          <small role="status">上传中</small>
          <Remove name={file.name} disabled={disabled} onClick={() => remove(() => dropPictureOnWay(id))} />
        </span>
      ))}
    </>
  )
}

const Remove = ({ name, ...button }: { name: string; disabled: boolean; onClick: () => void }) => (
  <button type="button" className={css.remove} aria-label={`移除 ${name}`} title={`移除 ${name}`} {...button}>
    <Icon name="close" size={12} />
  </button>
)

function LocalPicture({ file }: { file: File }) {
  const image = useRef<HTMLImageElement>(null)
  useEffect(() => {
    const address = URL.createObjectURL(file)
    image.current!.src = address
    return () => URL.revokeObjectURL(address)
  }, [file])
  return <img ref={image} alt="" />
}
