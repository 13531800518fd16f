import type { Host } from './host'

/** Tells the host of each press by a person; what a script makes up doesn't count. */
export function watchPresses(host: Host): void {
  const kinds = { pointerdown: 'mouseDown', keydown: 'rawKeyDown' } as const
  for (const [name, kind] of Object.entries(kinds)) {
    addEventListener(name, ({ isTrusted }) => isTrusted && host.tell({ type: 'input', kind }), { capture: true })
  }
}
