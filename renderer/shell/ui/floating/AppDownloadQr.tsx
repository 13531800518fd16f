import { useEffect, useState } from 'react'
import { configuration } from '../../configuration'

const SIZE = 180

/** Leads a phone to the mobile app. Black on white in both themes: many cameras read nothing else. */
export function AppDownloadQr() {
  const [picture, setPicture] = useState<string>()
  useEffect(() => {
    void import('qrcode').then(async ({ toDataURL }) =>
      setPicture(await toDataURL(configuration.sites.MOBILE, { width: SIZE * 2, margin: 2 })),
    )
  }, [])
  return (
    <img
      src={picture}
      alt="BranticOndrel App 下载二维码"
      width={SIZE}
      height={SIZE}
      style={{ display: 'block', borderRadius: 8, background: '#ffffff' }}
    />
  )
}
