/** Runs in the bridge world before the page world's script, and waits for the line that it opens. */
import { Line } from './line'
import type { PageParameters } from './parameters'

declare const parameters: PageParameters

document.addEventListener(
  parameters.secret,
  (event) => {
    const line = new Line((event as FocusEvent).relatedTarget as EventTarget, 'bridge', 'page')
    Object.defineProperty(globalThis, parameters.secret, { value: line, configurable: true })
  },
  { once: true },
)
