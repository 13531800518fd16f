import type { Host } from './host'
import { listenForGood } from './listenForGood'

/** Tells the host of each press by a person; what a script makes up doesn't count. */
export function watchPresses(host: Host): void {
  listenForGood('pointerdown', ({ isTrusted }) => isTrusted && host.tell({ type: 'input', kind: 'mouseDown' }))
  listenForGood('keydown', ({ isTrusted }) => isTrusted && host.tell({ type: 'input', kind: 'rawKeyDown' }))
}
