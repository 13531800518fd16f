/*
 * Shows what a newer version brings, how far its download is, and one main button whose meaning
 * follows the state. Host pushes and the user's presses both become events for `applyEvent`, which
 * holds the rules; presses also tell the host to act. The component keeps just one thing outside
 * that state, the time of the last download press. Listeners must stand before the host is told
 * that the window is ready.
 */
import { Button } from 'antd'
import { useEffect, useReducer, useRef } from 'react'
import { cleanHtml } from '../../markdown'
import { onPush, tell } from '../../shell/host'
import { isMac } from '../../shell/platform'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import { ProgressBar } from '../../shell/ui/marks/ProgressBar'
import { SmallWindow } from '../../shell/ui/floating/SmallWindow'
import css from './Update.module.css'
import { applyEvent, initialState, type UpdateState } from './updateState'

/** In milliseconds: a double click asks once. */
const PRESS_INTERVAL = 1000

const hide = (): void => tell('update:hide-window')

/** A newer version: what is new in it, how far its package is, and the button that installs it. */
export function Update() {
  const [state, dispatch] = useReducer(applyEvent, initialState)
  // A ref, since no drawing depends on it. The starting 0 lies so far back that the first press
  // passes.
  const lastPress = useRef(0)
  const { info, progress, path, message } = state

  useEffect(() => {
    const ends = [
      onPush('update:info', (news) => dispatch({ kind: 'info', info: news })),
      onPush('update:progress', (percent) => dispatch({ kind: 'progress', percent })),
      onPush('update:download-failed', () => {
        lastPress.current = 0 // the next press is no second click
        dispatch({ kind: 'download-failed' })
      }),
      onPush('update:downloaded', (there) => dispatch({ kind: 'downloaded', path: there })),
      onPush('update:install-started', () => dispatch({ kind: 'install-started' })),
      onPush('update:install-failed', (result) => dispatch({ kind: 'install-failed', result })),
    ]
    // Comes after the subscriptions, so that what the host pushes in reply finds its listener.
    tell('update:ready')
    return () => {
      for (const end of ends) end()
    }
  }, [])

  // Asking for a download doesn't raise `progress`, so the button stays pressable until the host's
  // first figure arrives. The time check covers that gap.
  const download = (): void => {
    const isRepeated = Date.now() - lastPress.current < PRESS_INTERVAL
    // Stored for a refused press too, so the pause is counted from the latest press: of presses at
    // 0, 800 and 1600 ms only the first asks, as each later one follows within 1000 ms.
    lastPress.current = Date.now()
    if (isRepeated) return
    dispatch({ kind: 'download-asked' })
    tell('telemetry:relay', { eid: 'download_update_click', params: {}, mid: 'chat_page' })
    tell('update:download', info)
  }
  const install = (): void => {
    // Dispatched even without a path: the reducer then sets a message and offers the download
    // again, while the host is told nothing.
    dispatch({ kind: 'install-asked' })
    if (path) tell('update:install', path)
  }

  return (
    <SmallWindow
      label="更新"
      header={
        <header className={css.header}>
          <ProductLogo width={24} height={28} />
          <div>
            <h1>BranticOndrel</h1>
            <p>
              {info.latestVersion && <span>V{info.latestVersion}</span>}
              {info.upgradeRequired && <span className={css.tag}>NEW</span>}
            </p>
          </div>
          <IconButton icon="close" label="关闭" onClick={hide} />
        </header>
      }
      onClose={hide}
    >
      <div className={css.notes}>{info.upgradeNote && <Notes html={info.upgradeNote} />}</div>
      <footer className={css.footer}>
        {message && (
          <p role="alert" className={css.failure}>
            <Icon name="warning" size={16} />
            {message}
          </p>
        )}
        {progress > 0 && progress < 100 && (
          <div className={css.progress}>
            <span>下载中···</span>
            <span>{Math.round(progress)}%</span>
            <ProgressBar label="下载" progress={progress / 100} />
          </div>
        )}
        <MainButton state={state} onDownload={download} onInstall={install} />
      </footer>
    </SmallWindow>
  )
}

/** They come from the service as HTML. */
function Notes({ html }: { html: string }) {
  const place = useRef<HTMLDivElement>(null)
  // React knows just an empty div, so its renders leave the notes alone. New notes replace the
  // former ones instead of piling up behind them.
  useEffect(() => place.current?.replaceChildren(cleanHtml(html)), [html])
  return <div ref={place} />
}

interface MainButtonProps {
  state: UpdateState
  onDownload: () => void
  onInstall: () => void
}

/**
 * The order of the checks decides: a running install comes first, then the lack of an upgrade,
 * then a running download, and last the choice between installing and downloading.
 */
function MainButton({ state, onDownload, onInstall }: MainButtonProps) {
  const { info, progress, installing, needsPackage } = state
  // The empty `info` of the start lands here too, so the button is disabled until the host has
  // told of an upgrade.
  if (installing || !info.upgradeRequired)
    return (
      <Button block disabled>
        {installing ? '安装中' : '已是最新版本'}
      </Button>
    )
  // The same range in which the footer shows its progress bar, which stands in for the button.
  if (progress > 0 && progress < 100) return null
  const [text, press] =
    progress >= 100
      ? [isMac() ? '重启完成更新' : '开始安装', onInstall]
      : [needsPackage ? '重新下载' : '开始更新', onDownload]
  // After a download the button is mounted anew, so `autoFocus` puts the focus on the install
  // button at that moment.
  return (
    <Button block type="primary" autoFocus onClick={press}>
      {text}
    </Button>
  )
}
