/** What a finished report can be had as. */
import { saveArtifactFile } from '../../preview'
import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'

/** Milliseconds for the service to prepare a shared page, which is shared in any case. */
const PATIENCE = 3000

function nameOf(link: string): string {
  const last = URL.parse(link)?.pathname.split('/').at(-1) ?? ''
  try {
    return decodeURIComponent(last) || 'file.md'
  } catch {
    return last
  }
}

/** Tells a failure itself. */
export const downloadReportFile = (link: string, name = nameOf(link)): Promise<void> =>
  saveArtifactFile(link, name).catch(() => void popups.message.error('下载失败，请稍后重试'))

/** Where everybody can read the report's page. */
export const sharedPage = (shareKey: string): string =>
  `${configuration.serviceOrigin}/share/htmlshare?shareKey=${encodeURIComponent(shareKey)}`

/** The service makes the shared page when it is first asked for it. */
export async function prepareSharedPage(shareKey: string): Promise<void> {
  const path = `zidezeze-longcontext/deep_report/share/html?shareKey=${encodeURIComponent(shareKey)}`
  const signal = AbortSignal.timeout(PATIENCE)
  await fetch(`${configuration.serviceOrigin}/${path}`, {
    method: 'HEAD',
    mode: 'no-cors',
    cache: 'no-store',
    signal,
  }).catch((error: unknown) => console.warn('The page of a report was not prepared', error))
}
