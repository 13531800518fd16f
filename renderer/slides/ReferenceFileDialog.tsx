import { Modal } from 'antd'
import { fileNameOf } from '../conversation'
import { FileView } from '../preview'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import { extensionOf } from '../shell/utilities/fileKinds'

interface ReferenceFileDialogProps {
  name: string
  link: string
  onClose: () => void
}

/** Shows a reference file over its outline. There is no room beside an outline, which may itself stand in a dialog. */
export function ReferenceFileDialog({ name, link, onClose }: ReferenceFileDialogProps) {
  useFocusReturn()
  // a report has its title for a name
  const ext = extensionOf(fileNameOf(link)) || extensionOf(name)
  return (
    <Modal
      open
      centered
      width={920}
      title={name}
      footer={null}
      closable={{ 'aria-label': '关闭' }}
      styles={{ body: { height: 'calc(100vh - 200px)' } }}
      onCancel={onClose}
    >
      <FileView file={{ name: extensionOf(name) === ext ? name : `${name}.${ext}`, ext, previewUrl: link }} />
    </Modal>
  )
}
