/*
 * Keeps notifications in the shared list `Notification.shown` from `show` until `close` and emits
 * the matching event at each step.
 */
import type { NotificationConstructorOptions } from 'electron'
import { record } from '../record'
import { shellEvent, ShellObject } from '../shellObject'

export class Notification extends ShellObject {
  /** Those that stand on the screen. */
  static readonly shown: Notification[] = []
  static isSupported = (): boolean => true

  title: string
  body: string

  constructor(private readonly options: NotificationConstructorOptions = {}) {
    super()
    this.title = options.title ?? ''
    this.body = options.body ?? ''
  }

  show(): void {
    record('Notification.show', this.options)
    Notification.shown.push(this)
    this.emit('show', shellEvent())
  }

  close(): void {
    const index = Notification.shown.indexOf(this)
    // Closing one that was not shown, or was closed already, sends no event; without this check,
    // `splice` at -1 would remove the last of the others.
    if (index < 0) return
    Notification.shown.splice(index, 1)
    this.emit('close', shellEvent())
  }
}
