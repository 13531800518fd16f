import { Link } from '@tiptap/extension-link'
import { Plugin } from '@tiptap/pm/state'
import { isWebAddress } from '../../../shell/openLink'
import { openConversationLink } from '../../../shell/preferences'
import { isLinkAddress } from '../formats/addresses'
import { endLinks, findUnbroken } from './writtenAddresses'

/** Typed without a scheme, only these become links: "readme.md" has the ending of a country, too. */
const WWW = /^www\./i

const linkAt = ({ target }: Event): HTMLAnchorElement | null =>
  target instanceof Element ? target.closest('a[href]') : null

/** A click opens a link, once. Dragging over its text or a double click selects, and opens nothing more. */
const openOnClick = (): Plugin =>
  new Plugin({
    props: {
      handleClick: ({ editable }, _at, event) => {
        const address = linkAt(event)?.href
        if (!editable || !address || event.button !== 0) return false
        if (isWebAddress(address)) openConversationLink(address)
        else window.open(address, '_blank', 'noopener')
        return true
      },
      handleDOMEvents: {
        // the page would open it again, as it does for links in answers
        click: ({ editable }, event) => {
          if (editable && linkAt(event)) event.preventDefault()
        },
      },
    },
  })

/** Of a link in foreign HTML only address and title are taken: its `target` or `class` could replace or cover the page. */
export const link = Link.extend({
  /** Whoever goes on behind a link writes plain text. */
  inclusive: false,
  addAttributes: () => ({
    href: {
      default: null,
      parseHTML: (element) => element.getAttribute('href')?.trim().replace(WWW, 'https://$&'),
    },
    title: { default: null },
  }),
  addPasteRules() {
    return (this.parent?.() ?? []).map((rule) => findUnbroken(rule, this.type))
  },
  addProseMirrorPlugins() {
    return [...(this.parent?.() ?? []), endLinks(this.type), openOnClick()]
  },
}).configure({
  openOnClick: false,
  defaultProtocol: 'https',
  HTMLAttributes: { target: '_blank', rel: 'noopener noreferrer' },
  isAllowedUri: isLinkAddress,
})
