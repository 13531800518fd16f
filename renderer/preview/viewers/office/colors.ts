/** Colours of drawings: named by the theme or given, then made lighter or darker. */
import colorNames from 'color-name'
import { childrenOf, descend, type XmlNode } from './xml'

/** Colours like "#4472c4" by the names that a theme gives them. */
export type Theme = Readonly<Record<string, string>>

export const ACCENTS = ['accent1', 'accent2', 'accent3', 'accent4', 'accent5', 'accent6']
const OFFICE: Theme = {
  dk1: '#000000',
  lt1: '#ffffff',
  dk2: '#44546a',
  lt2: '#e7e6e6',
  accent1: '#4472c4',
  accent2: '#ed7d31',
  accent3: '#a5a5a5',
  accent4: '#ffc000',
  accent5: '#5b9bd5',
  accent6: '#70ad47',
}
/**
 * Asked only when the theme lacks the name itself, so a theme with its own "tx1" wins over "dk1".
 */
const ALIASES: Record<string, string> = { tx1: 'dk1', bg1: 'lt1', tx2: 'dk2', bg2: 'lt2' }
/** Of the system, by the use that it makes of them. */
const SYSTEM = new Map([
  ['window', '#ffffff'],
  ['windowText', '#000000'],
])
const SHORTENED: Record<string, string> = { dk: 'dark', lt: 'light', med: 'medium' }

/** Offices name colours as the web does, but shorten some: "dkBlue". */
function namedColor(name: string): string | undefined {
  // The capital must follow, so "ltGray" turns into "lightgray", but a plain "dkblue" stays as it
  // is.
  const whole = name.replace(/^(dk|lt|med)(?=[A-Z])/, (short) => SHORTENED[short]!).toLowerCase()
  // `hasOwn` keeps inherited names such as "constructor" from passing as colours. The system's
  // names are looked up as written, with their capitals.
  return Object.hasOwn(colorNames, whole) ? toColor(colorNames[whole as keyof typeof colorNames]) : SYSTEM.get(name)
}

export function readTheme(theme: XmlNode | undefined): Theme {
  const colors = descend(theme, 'themeElements', 'clrScheme')?.children ?? []
  const named = colors.flatMap(({ name, children: [color] }) => {
    // Where both are given, `lastClr` wins: `val` may then hold a name such as "windowText", which
    // the test for six digits would drop.
    const value = color?.attributes.lastClr ?? color?.attributes.val
    return value && /^[\da-f]{6}$/i.test(value) ? [[name, `#${value}`]] : []
  })
  // The theme's own colours come last and replace the defaults; those that it lacks or gives
  // unreadably keep the default.
  return { ...OFFICE, ...(Object.fromEntries(named) as Theme) }
}

type Channels = [red: number, green: number, blue: number]

/**
 * Reads just the first six digits: an opacity behind them is left to the caller.
 */
const toChannels = (color: string): Channels =>
  [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)) as Channels
/**
 * Results may leave the range or have fractions: 300 gives "ff", -5 gives "00" and 7.6 gives "08".
 */
const hexOf = (channel: number): string =>
  Math.round(Math.min(255, Math.max(0, channel)))
    .toString(16)
    .padStart(2, '0')
const toColor = (channels: number[]): string => `#${channels.map(hexOf).join('')}`

/** @param amount from -1, black, to 1, white */
export function tinted(color: string, amount: number): string {
  // Each channel goes that share of the way to its goal: 100 becomes 178 with 0.5 and 50 with
  // -0.5. The digits of the opacity, if there are any, are put back unchanged.
  const goal = amount < 0 ? 0 : 255
  return toColor(toChannels(color).map((one) => one + (goal - one) * Math.abs(amount))) + color.slice(7)
}

/** @param part of the first colour, as a share */
export function blend(one: string, other: string, part: number): string {
  // A colour weighs its share times its opacity, so a nearly transparent one hardly shows in the
  // mixture. Black and white with a part of 0.25 give 191 in each channel.
  const parts = [one, other].map((color, index): [channels: Channels, weight: number] => {
    const opacity = color.length > 7 ? Number.parseInt(color.slice(7), 16) / 255 : 1
    return [toChannels(color), opacity * (index === 0 ? part : 1 - part)]
  })
  // Two colours without any weight would otherwise lead to a division by zero.
  const opacity = parts.reduce((sum, [, weight]) => sum + weight, 0) || 1
  const channel = (at: number): number => parts.reduce((sum, [from, weight]) => sum + from[at]! * weight, 0) / opacity
  return toColor([0, 1, 2].map(channel)) + (opacity < 1 ? hexOf(opacity * 255) : '')
}

/** The colour inside an element such as `solidFill`. */
export function readColor(holder: XmlNode | undefined, theme: Theme): string | undefined {
  const [color] = childrenOf(holder, 'srgbClr', 'schemeClr', 'sysClr', 'prstClr')
  const { val = '', lastClr } = color?.attributes ?? {}
  if (!color) return undefined
  const given = lastClr ?? val
  const base =
    color.name === 'schemeClr' ? (theme[val] ?? theme[ALIASES[val] ?? '']) : (namedColor(given) ?? `#${given}`)
  // Names that neither the theme nor the lists know end here, as they aren't six digits behind a
  // "#".
  if (!base || !/^#[\da-f]{6}$/i.test(base)) return undefined
  const part = (name: string): number | undefined => {
    const value = descend(color, name)?.attributes.val
    return value === undefined ? undefined : Number(value) / 100_000
  }
  const [factor = 1, offset = 0, tint = 1, shade = 1] = ['lumMod', 'lumOff', 'tint', 'shade'].map(part)
  // Factors come first, then the offset, then the way to white; another order gives other colours.
  // A `lumMod` of 75000 turns "#4472c4" into "#335693", and a `tint` of 40000 goes 60% of the way
  // to white.
  const changed = tinted(toColor(toChannels(base).map((one) => one * factor * shade + offset * 255)), 1 - tint)
  const alpha = part('alpha') ?? 1
  return alpha < 1 ? changed + hexOf(alpha * 255) : changed
}
