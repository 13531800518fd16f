import { Button, Popover, Tooltip } from 'antd'
import { useId, useRef, useState, type KeyboardEvent } from 'react'
import { AppDownloadQr } from '../shell/ui/AppDownloadQr'
import { Icon } from '../shell/ui/Icon'
import css from './DownloadAppPopover.module.css'

export function DownloadAppPopover() {
  const [open, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const closeButton = useRef<HTMLButtonElement>(null)
  const title = useId()

  const handleOpenChange = (next: boolean): void => {
    setOpen(next)
    if (next) requestAnimationFrame(() => closeButton.current?.focus())
  }
  const close = (): void => {
    setOpen(false)
    trigger.current?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape' || !open) return
    event.stopPropagation()
    close()
  }
  const content = (
    <div role="dialog" aria-labelledby={title} className={css.dialog} onKeyDown={handleKeyDown}>
      <header>
        <strong id={title}>下载BranticOndrel App</strong>
        <Button
          ref={closeButton}
          type="text"
          size="small"
          aria-label="关闭下载二维码"
          icon={<Icon name="close" size={14} />}
          onClick={close}
        />
      </header>
      <AppDownloadQr />
      <span>手机扫码下载，随时使用Ondrel</span>
    </div>
  )
  return (
    <Popover
      open={open}
      onOpenChange={handleOpenChange}
      trigger="click"
      placement="topRight"
      arrow={false}
      content={content}
    >
      <Tooltip title={open ? '' : '下载Ondrel App'}>
        <Button
          ref={trigger}
          type="text"
          aria-label="下载Ondrel App"
          aria-haspopup="dialog"
          aria-expanded={open}
          icon={<Icon name="phone" size={18} />}
          onKeyDown={handleKeyDown}
        />
      </Tooltip>
    </Popover>
  )
}
