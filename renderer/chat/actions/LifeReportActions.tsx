import { lazy, Suspense, useState } from 'react'
import { saveArtifactFile } from '../../preview'
import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'
import { IconButton } from '../../shell/ui/IconButton'

const ReportQrShareModal = lazy(async () => ({ default: (await import('./ReportQrShareModal')).ReportQrShareModal }))

/** Milliseconds for the service to prepare the page. The code is shown in any case. */
const PATIENCE = 3000

interface LifeReportActionsProps {
  /** Of the finished document. */
  lifeLink: string
  shareKey: string
}

/** A life report is saved or taken to a phone. */
export function LifeReportActions({ lifeLink, shareKey }: LifeReportActionsProps) {
  const [isShared, setShared] = useState(false)
  const downloadReportFile = (): void => {
    const name = decodeURIComponent(URL.parse(lifeLink)?.pathname.split('/').at(-1) ?? '') || 'file.md'
    saveArtifactFile(lifeLink, name).catch(() => void popups.message.error('下载失败，请稍后重试'))
  }
  const shareReportToPhone = async (): Promise<void> => {
    const page = `zidezeze-longcontext/deep_report/share/html?shareKey=${encodeURIComponent(shareKey)}`
    const signal = AbortSignal.timeout(PATIENCE)
    await fetch(`${configuration.serviceOrigin}/${page}`, {
      method: 'HEAD',
      mode: 'no-cors',
      cache: 'no-store',
      signal,
    }).catch((error: unknown) => console.warn('The page of a report was not prepared', error))
    setShared(true)
  }
  return (
    <>
      <IconButton icon="download" label="下载" onClick={downloadReportFile} />
      {shareKey && <IconButton icon="phone" label="分享到手机" onClick={() => void shareReportToPhone()} />}
      {isShared && (
        <Suspense>
          <ReportQrShareModal shareKey={shareKey} handleCancel={() => setShared(false)} />
        </Suspense>
      )}
    </>
  )
}
