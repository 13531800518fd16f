import { openLink } from '../../../shell/openLink'

/** @param link a web page, or "#" and the name of a place in the document */
export function leadTo(element: HTMLAnchorElement, link: string): void {
  element.href = link.startsWith('#') ? '#' : link
  element.dataset.leadsTo = link
}

/** For the element around all pages: what goes on on the next page is a copy, without listeners of its own. */
export function followLink(event: MouseEvent): void {
  const element = event.target instanceof Element ? event.target.closest<HTMLElement>('[data-leads-to]') : null
  if (!element) return
  event.preventDefault()
  const link = element.dataset.leadsTo!
  if (!link.startsWith('#')) return openLink(link)
  const places = (event.currentTarget as Element).querySelectorAll<HTMLElement>('[data-bookmark]')
  Array.from(places)
    .find(({ dataset }) => dataset.bookmark === link.slice(1))
    ?.scrollIntoView()
}
