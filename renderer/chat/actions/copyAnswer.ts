import type { MouseEvent } from 'react'
import { copyText } from '../../markdown'
import { trackDesktopEvent } from '../../shell/statistics'

/** Copies an answer, and its translation if one is shown. */
export function copyAnswer({ currentTarget }: MouseEvent<HTMLElement>, text: string, deepReport = false): void {
  const translation = currentTarget.closest('[role="group"][aria-busy]')?.querySelector('.translate-result')
  void trackDesktopEvent('copy_button_click')
  copyText({ text: text + (translation?.textContent ?? ''), deepReport })
}
