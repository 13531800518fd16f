/*
 * Serves each install function as a script of its own: the function's source text, put in
 * parentheses and called, so that it runs as soon as the page loads it.
 */
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { installCaptcha } from './captcha'
import { installDeviceGuard } from './deviceGuard'

const script = (path: string, install: () => void): Route => ({
  method: 'GET',
  path,
  answer: (call) => send(call, 'text/javascript', `;(${install.toString()})()`),
})

/** Stand-ins for the scripts of outside parties. */
export const scriptRoutes = [
  script('vendor/captcha.js', installCaptcha),
  script('vendor/device-guard.js', installDeviceGuard),
]
