/*
 * Shows the app's QR code in a popover beside a phone button and looks after the keyboard focus.
 * Opening moves the focus to the close button, and closing by that button or Escape returns it to
 * the trigger.
 */
import { Popover } from 'antd'
import { useId, useRef, useState, type KeyboardEvent } from 'react'
import { AppDownloadQr } from '../shell/ui/floating/AppDownloadQr'
import { At } from '../shell/ui/floating/At'
import { IconButton } from '../shell/ui/marks/IconButton'
import { OnceOpen } from '../shell/ui/floating/OnceOpen'
import css from './DownloadAppPopover.module.css'

export function DownloadAppPopover() {
  const [open, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const closeButton = useRef<HTMLButtonElement>(null)
  const title = useId()

  const handleOpenChange = (next: boolean): void => {
    setOpen(next)
    // The close button may not exist until the popover has been drawn, so the focus waits for the
    // next frame.
    if (next) requestAnimationFrame(() => closeButton.current?.focus())
  }
  // Unlike handleOpenChange(false), this also moves the focus back, which would otherwise be lost
  // with the hidden dialog.
  const close = (): void => {
    setOpen(false)
    trigger.current?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // Serves both the trigger and the dialog, as either may have the focus. While closed, Escape
    // passes on to outer handlers; while open it is stopped, so it closes only this popover.
    if (event.key !== 'Escape' || !open) return
    event.stopPropagation()
    close()
  }
  const content = (
    <div role="dialog" aria-labelledby={title} className={css.dialog} onKeyDown={handleKeyDown}>
      <header>
        <strong id={title}>下载BranticOndrel App</strong>
        <IconButton ref={closeButton} icon="close" label="关闭下载二维码" onClick={close} />
      </header>
      <AppDownloadQr />
      <span>手机扫码下载，随时使用Ondrel</span>
    </div>
  )
  return (
    <>
      <IconButton
        ref={trigger}
        icon="phone"
        label="下载Ondrel App"
        size={32}
        expanded={open}
        aria-haspopup="dialog"
        onKeyDown={handleKeyDown}
        onClick={() => handleOpenChange(!open)}
      />
      <OnceOpen open={open}>
        <Popover
          open={open}
          onOpenChange={handleOpenChange}
          trigger="click"
          placement="topRight"
          arrow={false}
          content={content}
        >
          <At element={trigger} />
        </Popover>
      </OnceOpen>
    </>
  )
}
