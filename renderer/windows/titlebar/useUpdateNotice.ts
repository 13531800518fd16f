import { useEffect, useState } from 'react'
import type { UpdateInfo } from '../../../shared/channels/update'
import { checkUpdateInfo } from '../../shell/api'
import { ask, onPush, tell } from '../../shell/host'

/** Looks for a newer version once a page load, and only for signed-in users. */
async function runUpdateCheck(): Promise<UpdateInfo | undefined> {
  if (!(await ask('store:get', 'ssoSessionId', false))) return undefined
  const notice = (await checkUpdateInfo()) ?? {}
  if (notice.upgradeRequired) {
    tell('update:download', notice)
    tell('update:create-window', notice)
  }
  return notice
}

/** The notice of a newer version whose package lies ready, if there is one. */
export function useUpdateNotice(): UpdateInfo | null {
  const [notice, setNotice] = useState<UpdateInfo>({})
  const [downloadedPath, setDownloadedPath] = useState('')

  useEffect(() => {
    const end = onPush('update:package-ready', (ready) => {
      if (!ready.downloadedPath) return
      setNotice(ready.updateInfo ?? {})
      setDownloadedPath(ready.downloadedPath)
    })
    runUpdateCheck().then(
      (found) => {
        if (!found) return
        setNotice(found)
        if (!found.upgradeRequired) setDownloadedPath('')
      },
      (error: unknown) => console.error('检查更新出错', error),
    )
    return end
  }, [])
  return notice.upgradeRequired && downloadedPath ? { ...notice, downloadedPath } : null
}
