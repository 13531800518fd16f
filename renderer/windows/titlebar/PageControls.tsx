import { useEffect, useState } from 'react'
import type { TabRecord } from '../../../shared/channels/tabs'
import { isInternalPage } from '../../../shared/pageProgram'
import { ask, onPush } from '../../shell/host'
import { isMac } from '../../shell/platform'
import { mirrorHost } from './mirrorHost'
import css from './PageControls.module.css'
import { TitleButton } from './TitleButton'

/**
 * Asked anew whenever it may have changed: the pushed state leaves out the pages of the service, and doesn't come when a page
 * moves on within its document.
 */
function useHistory(tabId: number, address: string) {
  const [history, setHistory] = useState({ canGoBack: false, canGoForward: false })
  useEffect(() => {
    const load = async (): Promise<void> => setHistory(await ask('tab:navigation-state', tabId))
    void load()
    return onPush('tab:navigation-state-changed', () => void load())
  }, [tabId, address])
  return history
}

function usePanelVisible(): boolean {
  const [isVisible, setVisible] = useState(false)
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('side-panel:visibility', take),
        async () => (await ask('side-panel:visible')) ?? false,
        setVisible,
      ),
    [],
  )
  return isVisible
}

const withKey = (label: string, mac: string, other: string): string => `${label}（${isMac() ? mac : other}）`

/** From the desk back to the web page that was seen last. */
export const ReturnToPage = ({ tab: { id, title } }: { tab: TabRecord }) => (
  <TitleButton
    wide
    icon="back"
    label="返回网页"
    note={title}
    tooltip={withKey(`返回“${title}”`, '⌘[', 'Alt+←')}
    onClick={() => void ask('tab:activate', id)}
  />
)

/** What stands above a page that lies over the desk: the way back, and what a browser offers. */
export function PageControls({ tab: { id, url, title } }: { tab: TabRecord }) {
  const { canGoBack, canGoForward } = useHistory(id, url)
  const isPanelVisible = usePanelVisible()
  // a page that a site has made up is that site's, too
  const address = url.replace(/^blob:/, '')
  const site = /^https?:/.test(address) ? new URL(address) : undefined

  return (
    <div role="toolbar" aria-label="网页" className={css.bar}>
      <TitleButton
        wide
        icon="close"
        label="关闭页面"
        tooltip={withKey('关闭页面', '⌘W', 'Ctrl+W')}
        // the page below comes up at once, and the second click of two would close it, too
        onClick={({ detail }) => detail < 2 && void ask('tab:close-page')}
      />
      <TitleButton
        icon="back"
        label="后退"
        tooltip={withKey('后退', '⌘[', 'Alt+←')}
        disabled={!canGoBack}
        onClick={() => void ask('tab:back', id)}
      />
      <TitleButton
        icon="forward"
        label="前进"
        tooltip={withKey('前进', '⌘]', 'Alt+→')}
        disabled={!canGoForward}
        onClick={() => void ask('tab:forward', id)}
      />
      <TitleButton
        icon="reload"
        label="刷新"
        tooltip={withKey('刷新', '⌘R', 'Ctrl+R')}
        onClick={() => void ask('tab:refresh', id)}
      />
      <div className={css.title}>
        {title !== site?.host && <h1>{title}</h1>}
        {site && (
          <span title={site.href}>
            <bdi dir="ltr">{site.host}</bdi>
          </span>
        )}
      </div>
      {site && !isInternalPage(url) && (
        <TitleButton
          wide
          icon="chat"
          label="AI助手"
          pressed={isPanelVisible}
          // a second click of two may come before this button knows that the panel is there
          onClick={({ detail }) => detail < 2 && void ask('side-panel:toggle')}
        />
      )}
    </div>
  )
}
