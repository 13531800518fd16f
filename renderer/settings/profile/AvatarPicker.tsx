/*
 * Lets the user try out a picture before it is taken over. An uploaded file and a click in the
 * gallery both set the same `candidate`, which the preview shows in place of the present picture,
 * and the last choice wins. Confirming hands the candidate to `onChoose` and cancelling calls
 * `onClose`. The dialog doesn't close itself: the parent has to change `open`.
 */
import { Button, Modal, Upload } from 'antd'
import { useEffect, useState } from 'react'
import { isCancelled } from '../../shell/api'
import { popups } from '../../shell/popups'
import { Avatar } from '../../shell/ui/things/Avatar'
import css from './Profile.module.css'
import { getAllAvatarList } from './profileApi'
import { faultOfPicture, type Picture } from './profileRules'

interface AvatarPickerProps {
  open: boolean
  /** Address of the present picture. */
  shown: string
  /**
   * Called on cancelling only, so `onChoose` has to see to the closing after a choice.
   */
  onClose: () => void
  /**
   * Gets the source to save together with an address to show. For a file these are the `File` and
   * an object URL, for a gallery picture the same string twice.
   */
  onChoose: (picture: Picture) => void
}

/** Takes a picture from a file or from those that the service offers. It is sent with the rest of the profile. */
export function AvatarPicker({ open, shown, onClose, onChoose }: AvatarPickerProps) {
  const [gallery, setGallery] = useState<string[]>([])
  // Undefined until something is picked, which keeps the confirm button disabled. It is cleared
  // after the dialog has closed, so the preview doesn't jump back while it is still in sight.
  const [candidate, setCandidate] = useState<Picture>()

  useEffect(() => {
    // The gallery is fetched at each opening and not before the first one. Until the new list
    // comes, the former one is shown.
    if (!open) return
    // The gallery is an extra: when it can't be loaded, uploading still works, so a failure is
    // only logged and a cancelled request passes in silence.
    getAllAvatarList().then(
      (list) => setGallery(list ?? []),
      (error: unknown) => isCancelled(error) || console.warn('The pictures could not be loaded', error),
    )
  }, [open])

  const takeFile = (file: File): false => {
    // A file with a fault is refused with a message, and the candidate chosen before it stays.
    const fault = faultOfPicture(file)
    if (fault) void popups.message.info(fault)
    else setCandidate({ source: file, address: URL.createObjectURL(file) })
    // In antd, false from `beforeUpload` keeps `Upload` from sending the file by itself.
    return false // it travels with the profile
  }
  return (
    <Modal
      open={open}
      title="更换头像"
      width={420}
      centered
      closable={{ 'aria-label': '关闭' }}
      okText="使用"
      cancelText="取消"
      okButtonProps={{ disabled: !candidate }}
      onOk={() => candidate && onChoose(candidate)}
      onCancel={onClose}
      afterClose={() => setCandidate(undefined)}
    >
      <div className={css.preview}>
        <Avatar kind="person" size={72} src={candidate?.address ?? shown} name="预览" />
        <Upload accept=".png,.jpeg,.jpg,.bmp,.webp" showUploadList={false} beforeUpload={takeFile}>
          <Button>上传图片</Button>
        </Upload>
      </div>
      <div className={css.gallery} role="group" aria-label="推荐头像">
        {gallery.map((picture, index) => (
          <button
            key={picture}
            type="button"
            aria-label={`推荐头像 ${index + 1}`}
            aria-pressed={picture === candidate?.source}
            onClick={() => setCandidate({ source: picture, address: picture })}
          >
            <Avatar kind="person" size={48} src={picture} name="" />
          </button>
        ))}
      </div>
    </Modal>
  )
}
