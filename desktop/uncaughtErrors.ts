import { dialog } from './system/dialog'

/** As in the real shell, an error that nobody caught is shown, and the application goes on. */
export function showUncaughtErrors(): void {
  process.on('uncaughtException', (error) => {
    if (process.listenerCount('uncaughtException') > 1) return
    const stack = error.stack ?? `${error.name}: ${error.message}`
    dialog.showErrorBox('A JavaScript error occurred in the main process', `Uncaught Exception:\n${stack}`)
  })
  process.on('unhandledRejection', (reason) => {
    if (process.listenerCount('unhandledRejection') === 1) console.warn('UnhandledPromiseRejectionWarning:', reason)
  })
}
