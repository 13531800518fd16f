import css from './OfflinePage.module.css'
import illustration from './offline.svg'

const isMac = /Macintosh|Mac OS X/.test(navigator.userAgent)

/** Lies over every tab while there is no connection, and goes by itself. */
export function OfflinePage() {
  return (
    <main className={css.page}>
      <img src={illustration} alt="offline" width={160} height={120} />
      <h1>未连接到互联网</h1>
      <div className={css.advice}>
        <p>请试试以下办法:</p>
        <p>· 检查网络连接</p>
        <p>· 重新连接到 Wi-Fi 网络</p>
        {!isMac && <p>· 检查代理服务器和防火墙，运行 Windows 网络诊断</p>}
      </div>
    </main>
  )
}
