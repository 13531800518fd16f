import { cleanHtml } from '../../../markdown'
import { fitSpans } from '../extensions/foreignHtml'

/** The HTML of a version, fit to be shown. It is shown as it was stored, without passing through the editor. */
export function cleanVersion(html: string): DocumentFragment {
  const text = cleanHtml(html, { mediaOnPress: true })
  // no document holds these, and they load addresses of their own
  for (const element of text.querySelectorAll('svg, track')) element.remove()
  // pasted links were once stored with their classes
  for (const link of text.querySelectorAll('a')) link.removeAttribute('class')
  fitSpans(text)
  return text
}
