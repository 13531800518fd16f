/*
 * Has the brightness of an agent's picture judged and draws the picture behind the conversation
 * once there is a verdict. The verdict becomes the theme of this ground, goes into groundThemeAtom
 * for other readers, and may change the look of the Ant Design controls inside. Until then the
 * children stand on the plain ground.
 */
import { ConfigProvider, type ThemeConfig } from 'antd'
import { useSetAtom } from 'jotai'
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { judgeBrightness } from '../../../agents'
import { useBotStore } from '../../../conversationList'
import { isWebAddress } from '../../../shell/openLink'
import { pageFontOffset, useDesktopPreferences } from '../../../shell/preferences'
import { useAppearance } from '../../../shell/theme/appearance'
import { componentTheme } from '../../../shell/theme/componentTheme'
import css from './AgentBackground.module.css'
import { groundThemeAtom } from './groundTheme'

interface AgentBackgroundProps {
  className?: string
  children: ReactNode
}

/** The agent's picture behind its conversation: light text on a dark one, dark text on a light one. */
export function AgentBackground({ className = '', children }: AgentBackgroundProps) {
  const address = useBotStore(({ botDetailInfo }) => botDetailInfo?.pc_background ?? '')
  // a picture that can't be judged isn't shown: it might swallow the text
  const [judged, setJudged] = useState<{ address: string; theme?: 'light' | 'dark' }>({ address: '' })
  // A verdict counts just for the address it was made for. When the agent changes, the old one is
  // dropped in the same render, so the new picture never appears with the theme of the previous
  // one.
  const theme = judged.address === address ? judged.theme : undefined
  useEffect(() => {
    if (!isWebAddress(address)) return
    // Belongs to one run of the effect: a verdict that arrives after the address changed or the
    // component went is ignored.
    let isLeft = false
    judgeBrightness({ pc_background: address }, (isDark) => {
      if (!isLeft) setJudged({ address, theme: isDark ? 'dark' : 'light' })
    })
    return () => void (isLeft = true)
  }, [address])

  const tellTheme = useSetAtom(groundThemeAtom)
  useLayoutEffect(() => {
    tellTheme(theme)
    // Clears the shared theme, or it would outlive this background.
    return () => tellTheme(undefined)
  }, [theme, tellTheme])

  const ground = useRef<HTMLDivElement>(null)
  const [controls, setControls] = useState<ThemeConfig>()
  const { resolved } = useAppearance()
  const offset = pageFontOffset(useDesktopPreferences().fontSizeLevel)
  useLayoutEffect(() => {
    // componentTheme is given the element itself, so this has to wait until the element is mounted
    // with its data-theme. A dark picture in a light app gives dark controls; a dark one in a dark
    // app gives undefined, and the controls keep the surrounding theme.
    setControls(theme && theme !== resolved ? componentTheme(theme, offset, ground.current!) : undefined)
  }, [theme, resolved, offset])
  return (
    <div ref={ground} className={`${css.ground} ${className}`} data-theme={theme}>
      {theme && <img src={address} alt="" crossOrigin="anonymous" />}
      <ConfigProvider theme={controls}>{children}</ConfigProvider>
    </div>
  )
}
