/*
 * Replaces the browser's functions for camera and microphone, screen capture, reading the
 * clipboard, notifications and location by ones that await an answer over the line before they run
 * or refuse. They share the variable `ask`, which refuses everything until the message
 * 'permissions' brings the function that really asks. Since they read it at each call, replacing
 * it later also reaches the functions that are already in place.
 */
import type { Line } from './line'

type Ask = (permission: string, mediaTypes?: string[]) => Promise<boolean>

/** Chromium can't ask the host, so the functions that need a permission ask it themselves before they run. */
export function guardPermissions(line: Line): void {
  let ask: Ask = () => Promise.resolve(false)
  line.on('permissions', (encoded) => {
    ask = line.decode(encoded) as Ask
  })
  const refused = (): DOMException => new DOMException('Permission denied', 'NotAllowedError')

  const guard = <Host extends object>(
    host: Host | undefined,
    name: keyof Host,
    may: (value: unknown) => Promise<boolean>,
  ) => {
    const original = host?.[name] as ((...values: unknown[]) => Promise<unknown>) | undefined
    // Where the browser lacks the class or the method nothing is put in its place, so a page that
    // looks for it still finds it missing.
    if (!host || !original) return
    const guarded = async function (this: unknown, ...values: unknown[]): Promise<unknown> {
      if (!(await may(values[0]))) throw refused()
      // These are methods of a prototype, so the original needs the object on which the page
      // called it.
      return original.apply(this, values)
    }
    host[name] = guarded as Host[keyof Host]
  }

  // `{ audio: true, video: false }` asks for 'media' with `['audio']`; a call without constraints
  // asks with an empty list.
  guard(window.MediaDevices?.prototype, 'getUserMedia', (wanted) =>
    ask(
      'media',
      (['audio', 'video'] as const).filter((kind) => (wanted as MediaStreamConstraints | undefined)?.[kind]),
    ),
  )
  guard(window.MediaDevices?.prototype, 'getDisplayMedia', () => ask('display-capture'))
  guard(window.Clipboard?.prototype, 'read', () => ask('clipboard-read'))
  guard(window.Clipboard?.prototype, 'readText', () => ask('clipboard-read'))
  guardNotifications(() => ask('notifications'))
  guardLocation(() => ask('geolocation'))
}

function guardNotifications(may: () => Promise<boolean>): void {
  if (!window.Notification) return
  const original = Notification.requestPermission.bind(Notification)
  // A refusal is the ordinary answer 'denied' here, not an exception as in `guard`.
  Notification.requestPermission = async () => ((await may()) ? original() : 'denied')
}

function guardLocation(may: () => Promise<boolean>): void {
  const prototype = window.Geolocation?.prototype
  if (!prototype) return
  // The location functions report by callback, so a refusal goes to `onError`, if the page gave
  // one, and nothing is thrown.
  const refusal = { code: 1, message: 'User denied Geolocation', PERMISSION_DENIED: 1 } as GeolocationPositionError
  // oxlint-disable-next-line unbound-method -- called with its object below
  const { getCurrentPosition } = prototype
  prototype.getCurrentPosition = function (onPosition, onError, options) {
    void may().then((granted) =>
      granted ? getCurrentPosition.call(this, onPosition, onError, options) : onError?.(refusal),
    )
  }
}
