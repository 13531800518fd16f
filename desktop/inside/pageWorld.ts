/** Runs in a page's own world before its first script: opens the line to the bridge world and shows what that exposes. */
import { Line } from './line'
import { guardPermissions } from './permissions'
import type { PageParameters } from './parameters'

declare const parameters: PageParameters

function openLine(): void {
  // an EventTarget can be handed from world to world, since it belongs to the document
  const port = new EventTarget()
  document.dispatchEvent(new FocusEvent(parameters.secret, { relatedTarget: port }))
  const line = new Line(port, 'page', 'bridge')
  line.on('expose', ({ name, value }: { name: string; value: unknown }) =>
    Object.defineProperty(window, name, { value: line.decode(value, true), enumerable: true }),
  )
  guardPermissions(line)
}

openLine()
