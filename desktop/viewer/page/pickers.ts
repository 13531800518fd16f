import type { ViewerMessage } from '../messages'
import { element, place } from './element'
import { tell } from './host'

/** Opens this browser's own calendar, clock or colours at the field of a page. */
export function openPicker({ page, picker }: Extract<ViewerMessage, { type: 'pick' }>): void {
  document.querySelector('.picker')?.remove()
  const picture = document.querySelector(`[data-page="${page}"]`)
  if (!picture) return
  const { left, top } = picture.getBoundingClientRect()
  const { x, y, width, height } = picker.place
  const field = element('input', { ...picker.attributes, className: 'picker', tabIndex: -1 })
  field.oninput = field.onchange = ({ type }) => tell({ type: 'picked', page, value: field.value, event: type })
  place(field, { x: left + x, y: top + y, width, height })
  document.body.append(field)
  field.showPicker()
}
