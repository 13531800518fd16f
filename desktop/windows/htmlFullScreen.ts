import { app } from '../app/app'
import type { WebContents } from '../contents/webContents'
import type { ShellEvent } from '../shellObject'
import type { BaseWindow } from './baseWindow'
import { windowOf } from './windowOf'

/** An element that fills the screen, such as a video, takes its window along, if that may fill the screen at all. */
export function followHtmlFullScreen(): void {
  app.on('web-contents-created', (_event: ShellEvent, contents: WebContents) => {
    let entered = false
    let enlarged: BaseWindow | undefined
    const endInPage = (): void =>
      void contents.executeJavaScript('document.fullscreenElement && document.exitFullscreen()').catch(() => {})

    contents.on('enter-html-full-screen', () => {
      entered = true
      const window = windowOf(contents)
      if (window && !window.isFullScreen()) {
        enlarged = window
        window.setFullScreen(true)
        window.once('leave-full-screen', endInPage)
      }
      window?.emit('enter-html-full-screen')
    })
    const shrink = (): void => {
      enlarged?.off('leave-full-screen', endInPage)
      if (!enlarged?.isDestroyed()) enlarged?.setFullScreen(false)
      enlarged = undefined
    }
    contents.on('destroyed', shrink)
    // the element is gone without a word of its page
    contents.on('did-navigate', () => entered && contents.emit('leave-html-full-screen'))
    contents.on('leave-html-full-screen', () => {
      entered = false
      shrink()
      windowOf(contents)?.emit('leave-html-full-screen')
    })
  })
}
