import { useRef, useState } from 'react'
import { copyWhole } from '../../../markdown'
import { closeBeside, EndedFrameNotice, HANDED_OVER, useEndedFrame, withFirstScripts } from '../../../preview'
import { configuration } from '../../../shell/configuration'
import { foreignFrame } from '../../../shell/foreignFrame'
import { isWebAddress } from '../../../shell/openLink'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../../shell/ui/page/LoadingRows'
import { PanelHeader } from '../../../shell/ui/floating/PanelHeader'
import { downloadReportFile, prepareSharedPage, sharedPage } from '../../actions/reportFiles'
import css from './report.module.css'

interface CodeCanvasProps {
  /** The address of a page, or its HTML. */
  code: string
  /** Empty: the page can't be shared. */
  shareKey?: string
}

/**
 * Runs a generated page in a frame that has no identity and reaches nothing outside itself. Another page needs another
 * canvas: what takes the code goes with the frame's document.
 */
export function CodeCanvas({ code, shareKey = '' }: CodeCanvasProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [isLoaded, setLoaded] = useState(false)
  const [hasEnded, restart] = useEndedFrame()
  const isAddress = isWebAddress(code)

  const handleLoad = (): void => {
    // a frame without an identity has no address that a message could be meant for
    if (!isAddress && !isLoaded) frame.current?.contentWindow?.postMessage({ code: withFirstScripts(code) }, '*')
    setLoaded(true)
  }
  const handleRestart = (): void => {
    setLoaded(false)
    restart()
  }
  const share = async (): Promise<void> => {
    await prepareSharedPage(shareKey)
    copyWhole(`分享生成的代码画布，点击链接查看：${sharedPage(shareKey)}`, '分享链接复制成功')
  }
  return (
    <div className={css.panel}>
      <PanelHeader title="HTML" onClose={closeBeside}>
        {shareKey && <IconButton icon="share" label="分享" onClick={() => void share()} />}
        <IconButton
          icon="download"
          label="下载"
          onClick={() => void (isAddress ? downloadReportFile(code, 'download.html') : saveText(code))}
        />
      </PanelHeader>
      <div className={css.canvas}>
        {hasEnded ? (
          <EndedFrameNotice onRestart={handleRestart} />
        ) : (
          <iframe
            {...foreignFrame}
            ref={frame}
            src={isAddress ? code : configuration.codeRunner}
            title="生成的网页"
            sandbox={`${isAddress ? 'allow-scripts allow-forms' : HANDED_OVER} allow-popups`}
            onLoad={handleLoad}
          />
        )}
        {!isLoaded && !hasEnded && (
          <div className={css.loading}>
            <LoadingRows label="正在加载..." />
          </div>
        )}
      </div>
    </div>
  )
}

function saveText(html: string): void {
  const href = URL.createObjectURL(new Blob([html], { type: 'text/html' }))
  Object.assign(document.createElement('a'), { href, download: 'code.html' }).click()
  URL.revokeObjectURL(href)
}
