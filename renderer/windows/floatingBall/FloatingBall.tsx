import { useEffect, useState } from 'react'
import { ask, onPush, tell } from '../../shell/host'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { ProductLogo } from '../../shell/ui/marks/ProductLogo'
import css from './FloatingBall.module.css'
import { useDrag } from './useDrag'

/** In milliseconds: on its way from the ball to the menu the pointer may leave both. */
const PATIENCE = 100
/** So near to the top of the screen there is no room above the ball. */
const MENU_BELOW_DISTANCE = 170

const logFailure = (error: unknown): void => console.warn('The floating ball was not answered', error)
/** Where the menu was, clicks must pass at once; then the host tells again where the pointer is. */
const leaveMenu = (): void => {
  ask('floating-ball:ignore-mouse', true).catch(logFailure)
  ask('floating-ball:reset-mouse').catch(logFailure)
}

/** Floats at the edge of the screen: a click asks, the menu beside it captures the screen and opens the settings. */
export function FloatingBall() {
  const menu = useMenu()
  const { isPressed, press, wasDrag } = useDrag()

  const choose = (act: () => void) => (): void => {
    menu.hide()
    leaveMenu()
    // a picture of the screen must not show it any more
    requestAnimationFrame(() => requestAnimationFrame(act))
  }
  return (
    <main className={css.window} aria-label="悬浮球" onContextMenu={(event) => event.preventDefault()}>
      <h1 className="visually-hidden">悬浮球</h1>
      {menu.place && !isPressed && (
        <div className={css.menu} data-place={menu.place} role="toolbar" aria-label="悬浮球菜单">
          <IconButton icon="close" label="关闭悬浮球" onClick={choose(() => tell('floating-ball:switch', false))} />
          <IconButton icon="cut" label="截图" onClick={choose(() => tell('capture:start'))} />
          <IconButton icon="settings" label="打开设置" onClick={choose(() => tell('settings:open'))} />
        </div>
      )}
      <button
        type="button"
        className={css.ball}
        data-pressed={isPressed || undefined}
        aria-label="快捷提问"
        onPointerDown={(event) => {
          if (event.button !== 0) return
          menu.hide()
          press(event)
        }}
        onClick={({ detail }) => {
          // many people double-click what floats on their desktop, which would open and close the launcher
          if (!wasDrag.current && detail < 2) tell('launcher:toggle')
        }}
      >
        <ProductLogo width={20} height={24} />
      </button>
    </main>
  )
}

/** Shows beside the ball while the pointer is on one of the two. */
function useMenu() {
  const [place, setPlace] = useState<'above' | 'below'>()
  useEffect(() => {
    let hiding: ReturnType<typeof setTimeout> | undefined
    const end = onPush('floating-ball:pointer', (pointer) => {
      clearTimeout(hiding)
      if (pointer === 'away') hiding = setTimeout(() => setPlace(undefined), PATIENCE)
      if (pointer !== 'ball') return
      ask('floating-ball:near-top').then(
        ({ distanceFromTop }) => setPlace(distanceFromTop < MENU_BELOW_DISTANCE ? 'below' : 'above'),
        logFailure,
      )
    })
    // the pointer may have been there before this page listened
    ask('floating-ball:reset-mouse').catch(logFailure)
    return () => {
      clearTimeout(hiding)
      end()
    }
  }, [])
  return { place, hide: () => setPlace(undefined) }
}
