/*
 * Serves the service's pictures as SVG, drawn for each request, and works out which avatar an
 * account shows. The route reads the kind of drawing and its subject from the file name and hands
 * the subject to the matching entry of `DRAWINGS`. Names that fit no kind end as a plain avatar on
 * a gradient.
 */
import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { PEOPLE, portraitSvg } from '../films/portrait'
import { findAgent } from '../agents/catalogue'
import { drawBadge } from './drawBadge'
import { drawScene } from './drawScene'

const COLOURS = [
  ['#5b8def', '#8fd3f4'],
  ['#f6a26b', '#f7d794'],
  ['#6fc3a0', '#c3e88d'],
  ['#b08be8', '#f3a6d0'],
  ['#4aa3a2', '#a8e6cf'],
  ['#e77f8a', '#ffc3a0'],
] as const

export const avatarAddresses = (origin: string) => COLOURS.map((_, index) => `${origin}/pictures/avatar-${index}.svg`)

/** The chosen picture, or one that stays the same for the account. */
export function avatarOf(call: Call): string {
  const { id, profile } = call.requireAccount()
  // An empty `avatar` means none was chosen. The account number then picks one: 100000007 % 6 = 5
  // gives `avatar-5.svg`.
  return profile.avatar || (avatarAddresses(call.origin)[Number(id) % COLOURS.length] ?? '')
}

/**
 * The keys must match the kinds in the route's pattern; a new drawing needs both.
 */
const DRAWINGS = {
  scene: drawScene,
  /** Agents' are named by their numbers. */
  badge: (name: string) => drawBadge(findAgent(name)?.bot_name ?? name),
  person: (name: string) => portraitSvg(undefined, PEOPLE[Number(name)]),
  stage: (name: string) => portraitSvg(Number(name)),
}

export const pictureRoutes: Route[] = [
  {
    method: 'GET',
    path: 'pictures/:name',
    answer: (call) => {
      const [, kind, name = ''] = /^(scene|badge|person|stage)-(.+)\.svg$/.exec(call.text('name')) ?? []
      const draw = kind && DRAWINGS[kind as keyof typeof DRAWINGS]
      if (draw) return send(call, 'image/svg+xml', draw(name))
      // One digit is read, which limits the avatars to ten; a name without a match, or a number
      // beyond the list, gets the first colours.
      const index = Number(/^avatar-(\d)\.svg$/.exec(call.text('name'))?.[1] ?? 0)
      const [from, to] = COLOURS[index] ?? COLOURS[0]
      send(
        call,
        'image/svg+xml',
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h96v96H0z"/><circle cx="48" cy="39" r="16" fill="#fff" opacity=".92"/><path fill="#fff" opacity=".92" d="M16 96c0-20 14-33 32-33s32 13 32 33z"/></svg>`,
      )
    },
  },
]
