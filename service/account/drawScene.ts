/*
 * Draws a landscape as SVG from the bytes of a name's hash, which choose the sky, the hills and
 * the sun; the same name gives the same picture.
 */
import { createHash } from 'node:crypto'

const SKIES = [
  ['#fbd3a2', '#f7a58b'],
  ['#a8d5f2', '#e6f3fb'],
  ['#c3b8ee', '#f4d9e8'],
  ['#9fd8cb', '#eaf6d9'],
  ['#8fb0e8', '#f8d7b9'],
] as const
const NIGHT = ['#10162f', '#34305a'] as const
const HILLS = ['#5f8f7b', '#4f7f9c', '#8a6f9c', '#7a9160', '#a9775f']

/** A quiet landscape that always looks the same for a name. */
export function drawScene(name: string): string {
  const [a = 0, b = 0, c = 0, d = 0] = createHash('sha256').update(name).digest()
  // `night` has a fixed sky of its own, but its hills and disc still come from the hash.
  const [top, bottom] = name === 'night' ? NIGHT : (SKIES[a % SKIES.length] ?? SKIES[0])
  const hill = HILLS[b % HILLS.length]
  // Between 240 and 299, on a height of 400; both hill lines are measured from it, so they shift
  // together.
  const ridge = 240 + (c % 60)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 400" width="640" height="400"><defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h640v400H0z"/><circle cx="${90 + d * 1.8}" cy="${90 + (a % 50)}" r="${28 + (b % 22)}" fill="#fff" opacity=".85"/><path fill="${hill}" opacity=".45" d="M0 ${ridge}Q160 ${ridge - 110} 320 ${ridge - 20}T640 ${ridge - 50}V400H0z"/><path fill="${hill}" opacity=".9" d="M0 ${ridge + 60}Q200 ${ridge - 10} 380 ${ridge + 50}T640 ${ridge + 20}V400H0z"/></svg>`
}
