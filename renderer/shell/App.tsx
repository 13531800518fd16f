import { App as Popups, ConfigProvider } from 'antd'
import enUS from 'antd/locale/en_US'
import zhCN from 'antd/locale/zh_CN'
import { useAtom, useAtomValue } from 'jotai'
import { lazy, Suspense, useEffect, useMemo, useState } from 'react'
import { useLocation, useRoutes } from 'react-router-dom'
import { routes } from '../routes'
import { signInEndedAtom } from './api/signInEnded'
import { onPush } from './host'
import { locale } from './state/account'
import { DizuvudezSkeleton } from './ui/page/DizuvudezSkeleton'
import { ErrorBoundary } from './ErrorBoundary'
import { messageConfig, PopupHolder } from './popups'
import { mountDesktopPreferences, pageFontOffset, useDesktopPreferences } from './preferences'
import { mountDesktopStatistics } from './statistics'
import { useAppearance } from './theme/appearance'
import { controlConfig } from './theme/controlConfig'
import { componentTheme } from './theme/componentTheme'

/** What every window has around its screen. */
export function App() {
  useEffect(mountDesktopStatistics, [])
  useEffect(mountDesktopPreferences, [])

  const language = useAtomValue(locale)
  const { resolved } = useAppearance()
  const offset = pageFontOffset(useDesktopPreferences().fontSizeLevel)
  // kept for the life of the page: a change would draw everything in it anew
  const [motion] = useState(() => !matchMedia('(prefers-reduced-motion: reduce)').matches)
  const theme = useMemo(() => {
    const { token, ...others } = componentTheme(resolved, offset)
    return { ...others, token: { ...token, motion } }
  }, [resolved, offset, motion])

  return (
    <Suspense fallback={<DizuvudezSkeleton />}>
      <ErrorBoundary>
        <ConfigProvider theme={theme} locale={language === 'zh' ? zhCN : enUS} {...controlConfig}>
          <div className="app-container">
            <Screen />
            <Session />
          </div>
          <LatePopups />
        </ConfigProvider>
      </ErrorBoundary>
    </Suspense>
  )
}

/** The first screen comes first. Until then `popups` are without the theme. */
function LatePopups() {
  const [isMade, setMade] = useState(false)
  useEffect(() => {
    const waiting = requestIdleCallback(() => setMade(true), { timeout: 500 })
    return () => cancelIdleCallback(waiting)
  }, [])
  return (
    isMade && (
      <Popups component={false} message={messageConfig}>
        <PopupHolder />
      </Popups>
    )
  )
}

const SignInEnded = lazy(async () => ({ default: (await import('./SignInEnded')).SignInEnded }))

/** Tells that the sign-in has ended; the title bar leaves that to the page below it. */
function Session() {
  const [isEnded, setEnded] = useAtom(signInEndedAtom)
  const { pathname } = useLocation()
  useEffect(() => onPush('session:changed', () => setEnded(false)), [setEnded])
  // the whole page would make way until it is fetched, and whoever writes would lose the focus
  return <Suspense>{isEnded && pathname !== '/' && <SignInEnded />}</Suspense>
}

/** Apart from `App`, so that a change of route renders no provider again. An unknown route shows nothing. */
const Screen = () => useRoutes(routes)
