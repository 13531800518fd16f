import { readColor } from '../../readColor'

/** A colour of CSS as it looks on white paper, in the six digits that Word wants. Undefined: it is transparent, or none. */
export function toColorHex(color: string | null | undefined): string | undefined {
  const read = readColor(color ?? '')
  return read?.channels.map((channel) => channel.toString(16).padStart(2, '0').toUpperCase()).join('')
}
