/*
 * Shows a button while `useUpdateNotice` gives a notice, and on a click sends the host that notice
 * together with the button's place.
 */
import { Button } from 'antd'
import { useRef } from 'react'
import { Icon } from '../../shell/ui/marks/Icon'
import { tell } from '../../shell/host'
import css from './TitleBarPage.module.css'
import { useUpdateNotice } from './useUpdateNotice'

/** What stands at the right end of the title bar, beside the system's window buttons. */
export function TabBar() {
  const notice = useUpdateNotice()
  const button = useRef<HTMLButtonElement>(null)

  const showUpdate = (): void => {
    if (!notice || !button.current) return
    // Measured at each click, because the button moves with the window's width. `x` and `y` are
    // its lower left corner, counted from the page's own edges.
    const { left, bottom, right, width, height } = button.current.getBoundingClientRect()
    tell('update:show', { ...notice, buttonPosition: { x: left, y: bottom, right, width, height } })
  }
  return (
    <div className={css.controls}>
      {notice && (
        <Button ref={button} size="small" icon={<Icon name="download" size={14} />} onClick={showUpdate}>
          更新Ondrel
        </Button>
      )}
    </div>
  )
}
