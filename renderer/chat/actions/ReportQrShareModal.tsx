/*
 * Shows the address made by sharedPage as a QR code in a dialog. It is open for as long as it is
 * mounted, so the parent closes it by removing it.
 */
import { Modal, QRCode } from 'antd'
import { sharedPage } from './reportFiles'
import { useFocusReturn } from '../../shell/ui/floating/useFocusReturn'

interface ReportQrShareModalProps {
  /**
   * LifeReportActions prepares the page for this key before it mounts the dialog.
   */
  shareKey: string
  /**
   * Has to unmount the dialog, which keeps no open state of its own.
   */
  handleCancel: () => void
}

/** A code that opens a report on a phone. */
export function ReportQrShareModal({ shareKey, handleCancel }: ReportQrShareModalProps) {
  useFocusReturn()
  return (
    <Modal open centered width={420} footer={null} title="手机扫码 保存报告" onCancel={handleCancel}>
      <QRCode
        errorLevel="L"
        size={180}
        color="#000000"
        bgColor="#ffffff"
        style={{ margin: '16px auto 8px' }}
        value={sharedPage(shareKey)}
      />
    </Modal>
  )
}
