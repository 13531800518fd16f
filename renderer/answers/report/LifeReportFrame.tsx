/*
 * Frames a web page inside the answer and lays loading rows over it until the frame has loaded.
 * `sandbox` leaves out `allow-same-origin`, so the page runs in an opaque origin, and it stands
 * after the spread `foreignFrame`, whose value it would override.
 */
import { useState } from 'react'
import { foreignFrame } from '../../shell/foreignFrame'
import { isWebAddress } from '../../shell/openLink'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import css from './LifeReportFrame.module.css'

/** The page of a life report. It has no identity and can't reach the application. */
export function LifeReportFrame({ address }: { address: string }) {
  const [isLoaded, setLoaded] = useState(false)
  // Any other kind of address leaves the answer without a frame.
  if (!isWebAddress(address)) return null
  return (
    <div className={css.frame}>
      <iframe
        {...foreignFrame}
        src={address}
        title="人生报告"
        sandbox="allow-scripts allow-forms allow-popups"
        onLoad={() => setLoaded(true)}
      />
      {!isLoaded && (
        <div className={css.loading}>
          <LoadingRows label="正在加载..." />
        </div>
      )}
    </div>
  )
}
