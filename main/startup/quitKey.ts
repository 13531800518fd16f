import { app } from 'electron'
import { isRecording } from '../shortcuts/recording'

/** On Linux closing the window keeps the application, and there may be no tray to end it from. */
export function installQuitKey(): void {
  if (process.platform !== 'linux') return
  app.on('web-contents-created', (_event, page) => {
    page.on('before-input-event', (event, { type, key, control, alt, shift, meta }) => {
      if (type !== 'keyDown' || key.toLowerCase() !== 'q' || !control || alt || shift || meta) return
      if (isRecording(page)) return // the settings refuse it
      event.preventDefault()
      app.quit()
    })
  })
}
