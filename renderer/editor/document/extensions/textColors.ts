/**
 * Copied text brings the black and white of its page along, and one of the two themes could not show it. Those are read
 * as no colour, as "黑色" in the toolbar is. Real colours stay, and so does any text on a shade of its own.
 */
import type { GlobalAttributes } from '@tiptap/core'
import { BackgroundColor, Color } from '@tiptap/extension-text-style'
import { mapValues } from 'lodash-es'
import { readColor } from '../readColor'

/** Whether a colour is none, or a grey that is darker than `dark` or lighter than `light` (0 to 255). */
function isPlain(color: string, dark: number, light: number): boolean {
  const channels = readColor(color)?.channels
  if (!channels) return true
  const [least, most] = [Math.min(...channels), Math.max(...channels)]
  return most - least < 48 && (most < dark || least > light)
}

// the lightest shade of the toolbar is #F0F1F3
const hasShade = ({ style }: HTMLElement): boolean => !isPlain(style.backgroundColor, 64, 245)
const hasColor = (element: HTMLElement): boolean => hasShade(element) || !isPlain(element.style.color, 112, 200)

/** Through a translucent shade the dark theme's ground would show, under text that was written for white paper. */
function toOpaque(color: unknown): unknown {
  const read = typeof color === 'string' && readColor(color)
  return read && !read.isOpaque ? `rgb(${read.channels.join(', ')})` : color
}

/** The same attributes, read only from elements that pass the check. */
const readOnlyIf = (check: (element: HTMLElement) => boolean, groups: GlobalAttributes = []): GlobalAttributes =>
  groups.map(({ types, attributes }) => ({
    types,
    attributes: mapValues(attributes, (attribute) => ({
      ...attribute,
      parseHTML: (element: HTMLElement): unknown => (check(element) ? toOpaque(attribute?.parseHTML?.(element)) : null),
    })),
  }))

export const textColor = Color.extend({
  addGlobalAttributes() {
    return readOnlyIf(hasColor, this.parent?.())
  },
})

export const backgroundColor = BackgroundColor.extend({
  addGlobalAttributes() {
    return readOnlyIf(hasShade, this.parent?.())
  },
})
