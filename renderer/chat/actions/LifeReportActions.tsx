/*
 * Gives a report a download button and, if there is a share key, one that shows a code for the
 * phone. The code's dialog is loaded when first needed and stays mounted until it is cancelled.
 */
import { lazy, Suspense, useState } from 'react'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { downloadReportFile, prepareSharedPage } from './reportFiles'

/**
 * lazy expects a default export, so the named one is wrapped as default.
 */
const ReportQrShareModal = lazy(async () => ({ default: (await import('./ReportQrShareModal')).ReportQrShareModal }))

interface LifeReportActionsProps {
  /** Of the finished document. */
  lifeLink: string
  /**
   * Empty where the report can't be taken to a phone; then only the download remains.
   */
  shareKey: string
}

/** A life report is saved or taken to a phone. */
export function LifeReportActions({ lifeLink, shareKey }: LifeReportActionsProps) {
  const [isShared, setShared] = useState(false)
  const shareReportToPhone = async (): Promise<void> => {
    // Awaited first, so the code appears only after the page behind it was prepared.
    await prepareSharedPage(shareKey)
    setShared(true)
  }
  return (
    <>
      <IconButton icon="download" label="下载" onClick={() => void downloadReportFile(lifeLink)} />
      {shareKey && <IconButton icon="phone" label="分享到手机" onClick={() => void shareReportToPhone()} />}
      {isShared && (
        <Suspense>
          <ReportQrShareModal shareKey={shareKey} handleCancel={() => setShared(false)} />
        </Suspense>
      )}
    </>
  )
}
