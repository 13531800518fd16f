import type { ViewerMessage } from '../messages'
import { element, place } from './element'
import { tell } from './host'

/** In milliseconds. So long the second press of a double click may still come: it would close what is open. */
const PATIENCE = 200

/** Opens this browser's own calendar, clock or colours at the field of a page. */
export function openPicker({ page, picker }: Extract<ViewerMessage, { type: 'pick' }>): void {
  // both presses of a double click ask for it
  if (CSS.supports('selector(:open)') && document.querySelector('.picker:open')) return
  document.querySelector('.picker')?.remove()
  const picture = document.querySelector(`[data-page="${page}"]`)
  if (!picture) return
  const { left, top } = picture.getBoundingClientRect()
  const { x, y, width, height } = picker.place
  const field = element('input', { ...picker.attributes, className: 'picker', tabIndex: -1 })
  field.oninput = field.onchange = ({ type }) => tell({ type: 'picked', page, value: field.value, event: type })
  place(field, { x: left + x, y: top + y, width, height })
  document.body.append(field)
  setTimeout(() => field.isConnected && field.showPicker(), PATIENCE)
}
