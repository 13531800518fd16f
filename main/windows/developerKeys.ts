import { app } from 'electron'

/** F12 opens and closes the developer tools of the page that has the focus; only in unpackaged runs. */
export function installDeveloperKeys(): void {
  if (app.isPackaged) return
  app.on('web-contents-created', (_event, page) => {
    page.on('before-input-event', (_key, { type, key }) => {
      if (type === 'keyDown' && key === 'F12') page.toggleDevTools()
    })
  })
}
